#pragma once

namespace Marrowvane {

// How strongly the light from the window reaches a point of the hamster's room, by night as in the morning: 0 to 1, in texels of
// the drawing. On the window itself there is none.
double RoomBeam(double x, double y);

} // namespace Marrowvane

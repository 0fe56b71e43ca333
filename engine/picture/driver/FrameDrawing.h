#pragma once
// The drawing of a whole frame: cameras with their hooks, then the canvases, then captures, then it is shown.

#include "engine/picture/Camera.h"

namespace Engine::FrameDrawing {

void Draw();
void Take();  // captures
void Show();  // the picture gets to the window
void DrawCamera(Camera& camera);

} // namespace Engine::FrameDrawing

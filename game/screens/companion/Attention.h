#pragma once

namespace Marrowvane::Attention {

// One thing speaks at a time: whoever wants to say or point at something asks here whether something else comes first.

bool Banner();  // one shows, waits, or is about to be announced
bool Taken();   // by anything but the hamster, its lessons, and cards that may lie there for a long time

} // namespace Marrowvane::Attention

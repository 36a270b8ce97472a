// The part of a desktop that blends the windows into one picture. GUI thread.
#pragma once

namespace Compositor {

// Whether one is at work: without it, what is transparent in a window is black.
bool isRunning();

} // namespace Compositor

// The way back from other threads.
#pragma once

namespace MainThread {

// From any thread. The work runs at the start of the next frame, in order of posting.
void Post(std::function<void()> work);
void RunPosted();  // the frame calls it

}

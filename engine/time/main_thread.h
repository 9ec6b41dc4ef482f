// Lets other threads run code on the main thread.
#pragma once

namespace MainThread {

// Can be called from any thread. The work runs at the start of the next frame, in the order of the calls.
void Post(std::function<void()> work);
void RunPosted();  // called in every frame

}

// The way back from other threads.
#pragma once

namespace MainThread {

void Post(
    std::function<void()> work);  // from any thread; runs at the start of the next frame, in order of posting
bool IsCurrent();
void RunPosted();  // the frame calls it

}

// Things that a video pays for.
#pragma once

// `watched` runs when he has seen it to the end. When there is none to see, he reads so.
void PayByVideo(std::function<void()> watched);
void TellNoVideo();

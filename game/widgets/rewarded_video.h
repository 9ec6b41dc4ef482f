// Rewards for watching a video.
#pragma once

// Calls `watched` if the player has watched the video to the end. If no video is available, TellNoVideo says
// so.
void PayByVideo(std::function<void()> watched);
void TellNoVideo();

#include "engine/picture/video_player.h"

#include "engine/storage/files.h"
#include "engine/time/time.h"

void VideoPlayer::Play() {
  missing_ = !Files::Exists(Files::ContentFolder() / clip);
  if (missing_) Log::Warning("There is no film " + clip);
  playing_ = true;
  position_ = 0;
}
void VideoPlayer::Stop() {
  playing_ = false;
}

void VideoPlayer::EachFrame() {
  if (!playing_) return;
  position_ += Time::RealFrameTime();
  if (position_ < length && !missing_) return;
  if (loop && length > 0 && !missing_) {
    position_ = std::fmod(position_, length);
    return;
  }
  playing_ = false;
  OnEnded.Raise();
}
void VideoPlayer::WhenDisabled() {
  Stop();
}

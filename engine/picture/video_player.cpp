/*
 * Counts a film's position up by the frame time until its length is reached, then raises OnEnded
 * or starts over.
 */
#include "engine/picture/video_player.h"

#include "engine/storage/files.h"
#include "engine/time/time.h"

// A still picture with the same name can replace a missing film.
bool VideoPlayer::IsThere() const {
  const auto file = Files::ContentFolder() / clip;
  auto still = file;
  return clip.empty() || Files::Exists(file) || Files::Exists(still.replace_extension("png"));
}

void VideoPlayer::Play() {
  missing_ = !IsThere();
  if (missing_) Log::Warning("There is no film " + clip);
  playing_ = true;
  position_ = -1;  // until its first frame
}
void VideoPlayer::Stop() {
  playing_ = false;
}

void VideoPlayer::EachFrame() {
  if (!playing_) return;
  position_ = position_ < 0 ? 0 : position_ + Time::FrameTime();
  if (position_ < length && !missing_) return;
  // Wraps the position: 10.05 seconds of a 10-second film become 0.05. With length 0, fmod would
  // give NaN, so such a film ends instead.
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

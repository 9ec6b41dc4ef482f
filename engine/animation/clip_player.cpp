#include "engine/animation/clip_player.h"

ClipPlayer::Clip& ClipPlayer::operator[](std::string_view name) {
  const auto known = clips_.find(name);
  return known == clips_.end() ? clips_[std::string(name)] : known->second;
}

void ClipPlayer::Play(std::string_view name) {
  Clip& asked = (*this)[name];
  for (auto& [other, clip] : clips_) {
    if (clip.layer == asked.layer) clip.playing = false;
  }
  asked.playing = true;
  playing_ = name;
}
void ClipPlayer::Rewind(std::string_view name) {
  (*this)[name].time = 0;
}

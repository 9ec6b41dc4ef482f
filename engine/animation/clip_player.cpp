/*
 * Finds clips by name; looking up or rewinding an unknown name adds a default clip.
 */
#include "engine/animation/clip_player.h"

ClipPlayer::Clip& ClipPlayer::operator[](std::string_view name) {
  const auto known = clips_.find(name);
  return known == clips_.end() ? clips_[std::string(name)] : known->second;
}

void ClipPlayer::Rewind(std::string_view name) {
  (*this)[name].time = 0;
}

/*
 * Answers every name with no picture and leaves the atlas untouched.
 */
#include "engine/window/named_pictures.h"

std::optional<AtlasPlace> PictureByName(Atlas&, const std::string&) {
  return {};
}

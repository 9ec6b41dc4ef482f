// Groups of sounds whose volume is set together.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

class Mixer;

// A group of sounds that audio sources can belong to.
struct MixerGroup {
  std::string name;
  std::string in;     // the name of the group that contains it, or empty
  std::string level;  // the name of the mixer's level that it follows, or empty
  const Mixer* mixer = nullptr;

  float Gain() const;  // volume factor, including the groups that contain it; 1 is 0 decibels
};

// Loaded as a resource from JSON files:
//
//   { "levels": { "soundsVolume": 0 },
//     "groups": { "Master": {}, "SoundFX": { "in": "Master", "level": "soundsVolume" } } }
class Mixer : public Resource, public std::enable_shared_from_this<Mixer> {
 public:
  static constexpr float kSilence = -80;  // decibels
  static constexpr int kDeepest = 8;      // how deeply groups can be nested

  static std::shared_ptr<Mixer> FromJson(const Json& file, const std::string& path);

  // The mixer's levels, in decibels. SetLevel returns false if there is no level with this name.
  bool SetLevel(std::string_view name, float decibels);
  std::optional<float> Level(std::string_view name) const;

  // Null if there is no such group. The result keeps the mixer alive.
  std::shared_ptr<const MixerGroup> Group(std::string_view name) const;

 private:
  OrderedMap<std::string, float> levels_;
  std::deque<MixerGroup> groups_;  // a deque, so that pointers to groups stay valid
};

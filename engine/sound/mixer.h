// Groups of sounds whose loudness is set together.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

class Mixer;

// Where a sound source may send its sounds.
struct MixerGroup {
  std::string name;
  std::string in;     // the group above it, or none
  std::string level;  // the exposed level that it follows, or none
  const Mixer* mixer = nullptr;

  float Gain() const;  // 1 at 0 decibels, with all groups above it
};

// Resources of this kind are JSON files:
//
//   { "levels": { "soundsVolume": 0 },
//     "groups": { "Master": {}, "SoundFX": { "in": "Master", "level": "soundsVolume" } } }
class Mixer : public Resource, public std::enable_shared_from_this<Mixer> {
 public:
  static constexpr float kSilence = -80;  // decibels
  static constexpr int kDeepest = 8;      // groups above each other

  static std::shared_ptr<Mixer> FromJson(const Json& file, const std::string& path);

  // The levels that the mixer exposes, in decibels. False for a name that it lacks.
  bool SetLevel(std::string_view name, float decibels);
  std::optional<float> Level(std::string_view name) const;

  std::shared_ptr<const MixerGroup> Group(std::string_view name) const;  // or none; keeps the mixer alive

 private:
  OrderedMap<std::string, float> levels_;
  std::deque<MixerGroup> groups_;  // stay in their places
};

// An animation: how objects move over time, and the events that it raises.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

// The difference between an object and its rest pose. It lets one clip fit characters of every size.
struct BoneOffset {
  Vec3 place{0};        // metres, along the parent's axes
  Quat turn = kNoTurn;  // relative to the rest pose
  Vec3 size{1};         // multiplied by the size of the rest pose
};
BoneOffset Lerp(const BoneOffset& from, const BoneOffset& to, float share);

// Loaded as a resource from JSON files. Keys start with their time in seconds. Turns are Euler angles.
//
//   { "length": 1.2, "loop": true, "events": [[0.4, "Shot"]],
//     "keys": { "Spine": { "turn": [[0, 0, 0, 0], [0.6, 10, 0, 0], [1.2, 0, 0, 0]] },
//               "Magazine": { "place": [[0.2, 0, 0, 0], [0.5, 0, -0.3, 0]], "size": [[0, 1, 1, 1]] } } }
class AnimationClip : public Resource {
 public:
  struct TimedEvent {
    float time = 0;  // seconds
    std::string name;
  };
  template <class T>
  struct Key {
    float time = 0;
    T value;
  };
  struct Track {
    std::string object;  // its name
    std::vector<Key<Vec3>> place, size;
    std::vector<Key<Quat>> turn;
    BoneOffset At(float time) const;  // in seconds; the first or last key's value outside their range
  };

  float length = 0;  // seconds
  bool loop = false;
  std::vector<TimedEvent> events;  // sorted by time
  std::vector<Track> tracks;

  static std::shared_ptr<AnimationClip> FromJson(const Json& file, const std::string& path);
};

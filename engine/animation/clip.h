// How objects move over some seconds, and what happens meanwhile.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

// How far an object departs from its rest pose: so one clip fits figures of every size.
struct BoneOffset {
  Vec3 place{0};        // metres, along the parent's axes
  Quat turn = kNoTurn;  // after the rest pose's own
  Vec3 size{1};         // times the rest pose's own
};
BoneOffset Lerp(const BoneOffset& from, const BoneOffset& to, float share);

// Resources of this kind are JSON files. Keys begin with their second; turns are Euler angles.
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
    std::string object;  // by name
    std::vector<Key<Vec3>> place, size;
    std::vector<Key<Quat>> turn;
    BoneOffset At(float time) const;  // seconds; the first or last key outside them
  };

  float length = 0;  // seconds
  bool loop = false;
  std::vector<TimedEvent> events;  // by time
  std::vector<Track> tracks;

  static std::shared_ptr<AnimationClip> FromJson(const Json& file, const std::string& path);
};

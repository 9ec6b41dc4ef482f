/*
 * Reads clips from JSON and samples them at a point in time. FromJson sorts the keys of each
 * track, and ValueAt relies on that order for its binary search when Track::At asks for an offset.
 * AnimatorStep blends such offsets with Lerp during a fade.
 */
#include "engine/animation/clip.h"

namespace {

using Clip = AnimationClip;

Vec3 Between(Vec3 from, Vec3 to, float share) {
  return Lerp(from, to, share);
}
Quat Between(Quat from, Quat to, float share) {
  return Slerp(from, to, share);
}

template <class T>
T ValueAt(const std::vector<Clip::Key<T>>& keys, float time, T without) {
  if (keys.empty()) return without;
  // Finds the first key after the time, so a key exactly at the time counts as the last one. The
  // two times below therefore always differ, and the division is never by zero. With keys at 0.2
  // and 0.6, a time of 0.3 gives a share of 0.25.
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const auto& key) { return t < key.time; });
  if (next == keys.begin()) return next->value;
  const auto& last = *(next - 1);
  if (next == keys.end()) return last.value;
  return Between(last.value, next->value, (time - last.time) / (next->time - last.time));
}

template <class T, class Make>
std::vector<Clip::Key<T>> ReadKeys(const Json& track, const char* part, Make make) {
  std::vector<Clip::Key<T>> keys;
  if (!track.contains(part)) return keys;
  for (const Json& key : track.at(part)) {
    const auto numbers = key.get<std::array<float, 4>>();
    keys.push_back({numbers[0], make(Vec3(numbers[1], numbers[2], numbers[3]))});
  }
  // Keys with the same time stay in the order of the file, which allows a jump: the value moves
  // towards the first of them, then continues from the last.
  std::stable_sort(keys.begin(), keys.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
  return keys;
}

}

BoneOffset Lerp(const BoneOffset& from, const BoneOffset& to, float share) {
  return {Lerp(from.place, to.place, share), Slerp(from.turn, to.turn, share),
          Lerp(from.size, to.size, share)};
}

BoneOffset AnimationClip::Track::At(float time) const {
  // A part without keys gets the value that leaves the rest pose unchanged.
  return {ValueAt(place, time, Vec3(0)), ValueAt(turn, time, kNoTurn), ValueAt(size, time, Vec3(1))};
}

std::shared_ptr<AnimationClip> AnimationClip::FromJson(const Json& file, const std::string&) {
  auto clip = std::make_shared<AnimationClip>();
  clip->length = std::max(file.at("length").get<float>(), 0.0f);
  clip->loop = file.value("loop", false);
  for (const Json& event : file.value("events", Json::array())) {
    clip->events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>()});
  }
  std::stable_sort(clip->events.begin(), clip->events.end(),
                   [](const TimedEvent& a, const TimedEvent& b) { return a.time < b.time; });
  const Json keys = file.value("keys", Json::object());
  const auto same = [](Vec3 value) { return value; };
  const auto turned = [](Vec3 angles) { return Euler(angles); };
  for (const auto& [object, track] : keys.items()) {
    clip->tracks.push_back({object, ReadKeys<Vec3>(track, "place", same), ReadKeys<Vec3>(track, "size", same),
                            ReadKeys<Quat>(track, "turn", turned)});
  }
  return clip;
}

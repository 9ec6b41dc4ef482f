// The states of an animator, the clips that they play and the moves between them.
#pragma once

#include "engine/animation/animator_machine.h"
#include "engine/animation/clip.h"

// Resources of this kind are JSON files:
//
//   { "parameters": { "Reload": "trigger", "Reload_Repeat": false, "MeleeType": 0, "Pace": 1.0 },
//     "layers": [ { "name": "UpBodyLayer", "start": "Idle",
//       "states": { "Idle": { "clip": "idle" },
//                   "Stab": { "clip": "stab", "tag": "melee", "speedBy": "Pace" } },
//       "moves": [ { "from": "*", "when": ["Reload", "MeleeType = 2"], "to": "Stab" },
//                  { "from": "Stab", "after": 1, "to": "Idle", "fade": 0.1 } ] } ] }
//
// "after" counts passes of the clip. Later layers cover earlier ones on the objects that their clips move. A
// clip without a folder lies beside the file.
//
// An override set plays other clips in the same states. It is a controller, too:
//
//   { "controller": "Animators/Shotgun", "clips": { "reloading": "m9_reloading" } }
class AnimatorController : public Resource {
 public:
  using ClipList = std::vector<std::shared_ptr<AnimationClip>>;

  // All clips in the file's order, each with its name and length. A missing one has length 0.
  const ClipList& Clips() const { return clips_; }
  const AnimatorMachine& Machine() const { return *machine_; }

  // The path tells where the clips lie. What can't be used is logged and left out.
  static std::shared_ptr<AnimatorController> FromJson(const Json& file, const std::string& path);

 private:
  static std::shared_ptr<AnimatorController> ReadOverrides(const Json& file, const std::string& path);

  std::shared_ptr<const AnimatorMachine> machine_;
  ClipList clips_;
  std::vector<std::string> clipNames_;  // as the states name them, for override sets
};

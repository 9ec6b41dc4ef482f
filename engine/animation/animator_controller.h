// The states of an animator, the clips that they play, and the transitions between them.
#pragma once

#include "engine/animation/animator_machine.h"
#include "engine/animation/clip.h"

// Loaded as a resource from JSON files:
//
//   { "parameters": { "Reload": "trigger", "Reload_Repeat": false, "MeleeType": 0, "Pace": 1.0 },
//     "layers": [ { "name": "UpBodyLayer", "start": "Idle",
//       "states": { "Idle": { "clip": "idle" },
//                   "Stab": { "clip": "stab", "tag": "melee", "speedBy": "Pace" } },
//       "transitions": [ { "from": "*", "when": ["Reload", "MeleeType = 2"], "to": "Stab" },
//                        { "from": "Stab", "after": 1, "to": "Idle", "fade": 0.1 } ] } ] }
//
// "after" counts passes of the clip. If several layers move the same object, the last one wins. A clip's name
// without a folder refers to a file next to this one.
//
// An override set is a controller that plays other clips in the same states:
//
//   { "controller": "Animators/Shotgun", "clips": { "reloading": "m9_reloading" } }
class AnimatorController : public Resource {
 public:
  using ClipList = std::vector<std::shared_ptr<AnimationClip>>;

  // All clips in the order of the file, each with its name and length. A missing clip has length 0.
  const ClipList& Clips() const { return clips_; }
  const AnimatorMachine& Machine() const { return *machine_; }

  // Clips without a folder are loaded from the folder of `path`. Parts with errors are logged and left out.
  static std::shared_ptr<AnimatorController> FromJson(const Json& file, const std::string& path);

 private:
  static std::shared_ptr<AnimatorController> ReadOverrides(const Json& file, const std::string& path);

  std::shared_ptr<const AnimatorMachine> machine_;
  ClipList clips_;
  std::vector<std::string> clipNames_;  // the names that the states use, for override sets
};

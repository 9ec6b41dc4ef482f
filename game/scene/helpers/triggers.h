// What happens when somebody enters a volume.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

// Operations that others run by name. Whoever offers one adds it: At("Open").Add(&door, &Door::Open).
class NamedOperations : public Component {
 public:
  Event<>& At(const std::string& name) { return operations_[name]; }
  void Run(const std::string& name) const;  // an unknown one is no error

 private:
  std::map<std::string, Event<>> operations_;
};

class TriggerEnter : public Component {
 public:
  // Set by the scene.
  std::string TagEnter = "Player";
  Ref<SceneObject> TargetSendMessage;  // its operation of this name is run; may be none
  std::string Message;
  bool destroy = false;  // this object, after that

 protected:
  void WhenTriggerEntered(Collider& other) override;
};

// Volumes that run an operation when the player enters them.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

// Operations that other components can run by name. To offer one, add a handler:
// At("Open").Add(&door, &Door::Open).
class NamedOperations : public Component {
 public:
  Event<>& At(const std::string& name) { return operations_[name]; }
  void Run(const std::string& name) const;  // ignores unknown names

 private:
  std::map<std::string, Event<>> operations_;
};

class TriggerEnter : public Component {
 public:
  // Set by the scene.
  std::string TagEnter = "Player";
  Ref<SceneObject> TargetSendMessage;  // the object whose operation Message is run; may be null
  std::string Message;
  bool destroy = false;  // destroys this object afterwards

 protected:
  void WhenTriggerEntered(Collider& other) override;
};

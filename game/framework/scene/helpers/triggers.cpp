/*
 * Runs the target's operations called Message when an object with the right tag enters.
 */
#include "game/framework/scene/helpers/triggers.h"

#include "engine/physics/colliders.h"
#include "engine/scene/find.h"

void NamedOperations::Run(const std::string& name) const {
  // Uses find, because operator[] would add an entry for an unknown name.
  if (const auto found = operations_.find(name); found != operations_.end()) found->second.Raise();
}

void TriggerEnter::WhenTriggerEntered(Collider& other) {
  if (other.Owner().tag != TagEnter) return;
  if (TargetSendMessage) {
    for (const NamedOperations* offered : TargetSendMessage->GetAll<NamedOperations>()) offered->Run(Message);
  }
  if (destroy) Destroy(&Owner());
}

/*
 * Gives a unit no tree: BehaviorTree and TakeTree return null, HangIn returns false whatever it is
 * given, and the remaining methods, lifecycle hooks among them, have no effect on the blackboard.
 */
#include "game/ai/unit_behavior_initializer.h"

#include "engine/trees/tree.h"

Tree* UnitBehaviorInitializer::BehaviorTree() const {
  return nullptr;
}
void UnitBehaviorInitializer::SetDataHolder() {}
void UnitBehaviorInitializer::ReleaseTree() {}
void UnitBehaviorInitializer::SetAtackRange() {}
void UnitBehaviorInitializer::SetMorkinSettings() {}
void UnitBehaviorInitializer::WhenCreated() {}
void UnitBehaviorInitializer::WhenEnabled() {}
void UnitBehaviorInitializer::WhenDisabled() {}
void UnitBehaviorInitializer::OnCharacterChanged(std::string) {}
Tree* UnitBehaviorInitializer::TakeTree() {
  return nullptr;
}
bool UnitBehaviorInitializer::HangIn(Tree*) {
  return false;
}

// How many grenades or medikits the player owns, and how many places he has for them.
#pragma once

#include "engine/scene/scene_object.h"

class Text;

enum class ConsumableItemType { MedKit, Grenade };  // the names are keys of the profile

class EquipmentLoadoutConsumableTile : public Component {
 public:
  Ref<Text> amountText;
  std::string amountPrefix = "x";
  ConsumableItemType type = ConsumableItemType::MedKit;
  std::string slotsTextFormat;  // a text's key, the number of places is its {0}; empty: they aren't shown
  Ref<Text> slotsText;          // may be absent
  Ref<SceneObject> warning;     // shown when they have run out; may be absent

  void UpdateView();
  static int GetAmount(ConsumableItemType type);
};

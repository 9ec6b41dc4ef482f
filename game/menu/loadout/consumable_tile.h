// Shows how many grenades or medikits the player owns, and how many they can take into a match.
#pragma once

#include "engine/scene/scene_object.h"

class Text;

enum class ConsumableItemType { MedKit, Grenade };  // the names are also keys in the profile

class EquipmentLoadoutConsumableTile : public Component {
 public:
  Ref<Text> amountText;
  std::string amountPrefix = "x";
  ConsumableItemType type = ConsumableItemType::MedKit;
  std::string slotsTextFormat;  // text key; {0} is the number of slots. If empty, the slots aren't shown
  Ref<Text> slotsText;          // may be null
  Ref<SceneObject> warning;     // shown when the player has none left; may be null

  void UpdateView();
  static int GetAmount(ConsumableItemType type);
};

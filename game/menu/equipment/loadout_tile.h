// What a loadout has in one of its four slots, as the match's pause shows it.
#pragma once

#include "engine/scene/scene_object.h"

class Image;
class RarityView;
class Text;
struct BaseItemState;
struct CustomizationSet;
struct GunInitSettings;

class EquipmentLoadoutTile : public Component {
 public:
  enum class Type { PrimaryWeapon, MeleeWeapon, BodyArmor, LegsArmor };
  struct EquipmentLoadoutTileStatus {
    Ref<SceneObject> statusObject;
    Ref<Text> upgradeLevelText;
    Ref<Text> countdownText;  // of a trial
  };
  using Guns = std::vector<std::shared_ptr<GunInitSettings>>;

  Ref<Text> itemName;
  Ref<Image> previewIcon;
  Type type = Type::PrimaryWeapon;
  EquipmentLoadoutTileStatus defaultStatus, trialStatus;

  // Unknown items leave the last look.
  void UpdateWeapon(const Guns& data, int curLoadout);
  void UpdateArmor(const CustomizationSet& data, int curLoadout);  // the look that the loadout's figure has

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  struct Item {
    std::string name;
    int rarity = 0, levels = 0;
  };
  void Show(const Item& item, const BaseItemState& state, bool onTrial);

  Ref<RarityView> rarityView;
  double trialTimestamp = 0;     // Unix seconds; 0: not on trial
  int lastPrimaryWeaponID = -1;  // during a stab or a throw the loadout names the blade or the grenade
};

// What a loadout has in one of its four slots. The menu's hub and the pause of a match show it.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/backend/records/player_settings_data.h"

class Image;
class Text;
struct CustomizationCharacter;
struct CustomizationSet;

// Whom a loadout dresses; none: nobody whom the catalogue knows.
std::shared_ptr<CustomizationCharacter> CharacterOfLoadout(const PlayerSettingsData::LoadoutData& loadout);

class EquipmentLoadoutTile : public Component {
 public:
  enum class Type { PrimaryWeapon, MeleeWeapon, BodyArmor, LegsArmor };
  struct EquipmentLoadoutTileStatus {
    Ref<SceneObject> statusObject;
    Ref<Text> upgradeLevelText;
    Ref<Text> countdownText;  // of a trial or an upgrade
  };

  Ref<Text> itemName;
  Ref<Image> previewIcon;
  Type type = Type::PrimaryWeapon;
  EquipmentLoadoutTileStatus defaultStatus, trialStatus;
  EquipmentLoadoutTileStatus readyStatus, upgradingStatus;  // of the hub alone, as are the next two
  Ref<SceneObject> notification;                            // things for this slot want his attention
  Ref<Text> notificationCount;

  // How many things for a slot want it, among all that a universe's characters can carry.
  static int CountOfWanted(const std::string& universeName, Type type);

  // During a stab or a throw the loadout names the blade or the grenade: then it is the last one before.
  int MainGunOf(const PlayerSettingsData::LoadoutData& loadout);

  // Unknown items leave the last look.
  void UpdateWeapon(int curLoadout);
  void UpdateArmor(const CustomizationSet& data, int curLoadout);  // the look that the loadout's figure has
  void OnClick() const;

 protected:
  void EachFrame() override;

 private:
  struct Item {
    std::string name;
    int rarity = 0, levels = 0;
    bool isReady = false;  // for the next level
  };
  void Show(const Item& item, const BaseItemState& state, bool onTrial);
  const EquipmentLoadoutTileStatus& StatusOf(const Item& item, const BaseItemState& state,
                                             bool onTrial) const;
  void UpdateNotification(int curLoadout);

  double endsAt = 0;    // of the trial or the upgrade that shows, in Unix seconds; 0: neither
  Ref<Text> countdown;  // of it
  int lastPrimaryWeaponID = -1;
};

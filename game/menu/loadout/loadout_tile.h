// Shows the item in one of a loadout's four slots, in the menu and on the pause screen of a match.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/backend/records/player_settings_data.h"

class Image;
class Text;
struct CustomizationCharacter;
struct CustomizationSet;

// The loadout's character, or null if the catalogue doesn't have it.
std::shared_ptr<CustomizationCharacter> CharacterOfLoadout(const PlayerSettingsData::LoadoutData& loadout);

class EquipmentLoadoutTile : public Component {
 public:
  enum class Type { PrimaryWeapon, MeleeWeapon, BodyArmor, LegsArmor };
  struct EquipmentLoadoutTileStatus {
    Ref<SceneObject> statusObject;
    Ref<Text> upgradeLevelText;
    Ref<Text> countdownText;  // the remaining time of a trial or upgrade
  };

  Ref<Text> itemName;
  Ref<Image> previewIcon;
  Type type = Type::PrimaryWeapon;
  EquipmentLoadoutTileStatus defaultStatus, trialStatus;
  EquipmentLoadoutTileStatus readyStatus, upgradingStatus;  // only set in the menu, like the next two members
  Ref<SceneObject> notification;  // marks a slot with items that are new, can be built or can be upgraded
  Ref<Text> notificationCount;

  // The number of such items for a slot, among all that the universe's characters can use.
  static int CountOfWanted(const std::string& universeName, Type type);

  // During a melee attack or a throw, the loadout's PrimaryWeaponID is the melee weapon or the grenade. In
  // that case, this returns the last gun before it.
  int MainGunOf(const PlayerSettingsData::LoadoutData& loadout);

  // These don't change the tile if the item is unknown.
  void UpdateWeapon(int curLoadout);
  // `data` is the look of the loadout's character.
  void UpdateArmor(const CustomizationSet& data, int curLoadout);
  void OnClick() const;

 protected:
  void EachFrame() override;

 private:
  struct Item {
    std::string name;
    int rarity = 0, levels = 0;
    bool isReady = false;  // true if the player has everything for the next upgrade
  };
  void Show(const Item& item, const BaseItemState& state, bool onTrial);
  const EquipmentLoadoutTileStatus& StatusOf(const Item& item, const BaseItemState& state,
                                             bool onTrial) const;
  void UpdateNotification(int curLoadout);

  double endsAt = 0;    // when the displayed trial or upgrade ends, in Unix seconds; 0 if there is none
  Ref<Text> countdown;  // shows the time until endsAt
  int lastPrimaryWeaponID = -1;
};

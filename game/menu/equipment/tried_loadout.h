// A copy of a loadout, with its look, that the player can try on. The profile only changes when Store is
// called.
//
//   TriedLoadout tried(*Own::Loadout());
//   tried.Wear(character->Hair, hair->Uid);
//   tried.ShowOn(*figure);
#pragma once

#include "game/account/own.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

class Customization;

class TriedLoadout {
 public:
  explicit TriedLoadout(const PlayerSettingsData::LoadoutData& loadout);
  // Creates a loadout for a character the player hasn't chosen before. It contains the first item of each
  // kind, and those weapons from `own` that the character can use. In a tournament, the same goes for armour.
  TriedLoadout(const CustomizationCharacter& character, const PlayerSettingsData::LoadoutData& own);

  // Returns the catalogue's first character if the look is unknown.
  std::shared_ptr<CustomizationCharacter> Character() const;
  bool Wears(const std::string& uid) const;
  // Puts the item on in place of any other from the same part, such as another hairstyle.
  void Wear(const CustomizationCharacter::BodyPart& part, const std::string& uid);
  // Puts the armour on with the skin that the player has chosen for it.
  void WearArmor(const std::string& slot, const std::string& uid);
  void WearSkin(const std::string& slot, const std::string& skinUid);

  void ShowOn(Customization& figure) const;  // shows the loadout on the character, including its weapon
  // Saves this as the player's loadout, without items that were only available for a tournament or a trial.
  void Store() const;

  PlayerSettingsData::LoadoutData loadout;  // use `look` instead of its CustomizationSet
  BaseCustomizationSet look;

 private:
  void WearFirst(const CustomizationCharacter::BodyPart& part);
  PlayerSettingsData::LoadoutData Packed() const;
};

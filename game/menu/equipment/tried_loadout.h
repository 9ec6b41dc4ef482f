// A loadout with its look unpacked, to be tried on. Nothing of it gets into the profile before it is stored.
//
//   TriedLoadout tried(*Own::Loadout());
//   tried.Wear(character->Hair, hair->Uid);
//   tried.ShowOn(*figure);
#pragma once

#include "game/backend/account/own.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

class Customization;

class TriedLoadout {
 public:
  explicit TriedLoadout(const PlayerSettingsData::LoadoutData& loadout);
  // Of a character who has never been dressed: the first of everything, and the weapons of `own` that he can
  // carry. In a cup he wears its armour, too.
  TriedLoadout(const CustomizationCharacter& character, const PlayerSettingsData::LoadoutData& own);

  std::shared_ptr<CustomizationCharacter> Character() const;  // the catalogue's first for an unknown look
  bool Wears(const std::string& uid) const;
  void Wear(const CustomizationCharacter::BodyPart& part, const std::string& uid);  // in place of its others
  void WearArmor(const std::string& slot, const std::string& uid);  // with the skin that it has
  void WearSkin(const std::string& slot, const std::string& skinUid);

  void ShowOn(Customization& figure) const;  // with its gun
  void Store() const;  // as the player's own; without what only a cup or a trial had lent him

  PlayerSettingsData::LoadoutData loadout;  // its look is the next one
  BaseCustomizationSet look;

 private:
  void WearFirst(const CustomizationCharacter::BodyPart& part);
  PlayerSettingsData::LoadoutData Packed() const;
};

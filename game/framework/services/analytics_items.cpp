// What is deployed, and what happens to skins and products.
#include "engine/base/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/customization.h"
#include "game/framework/services/analytics_manager.h"
#include "game/framework/services/localization.h"
#include "game/menu/store/promo_iap_manager.h"

namespace {

constexpr std::string_view kProductPrefix = "com.orvanta.inc.kestrunshooter.";
constexpr int kFirstChainsaw = 25, kLastChainsaw = 27;

// Of a product's whole id; empty for a stranger's.
std::string ShortId(std::string_view productId) {
  // Product tables in this file use the id without the prefix: the prefix followed by goldpack01
  // gives goldpack01.
  return productId.starts_with(kProductPrefix) ? std::string(productId.substr(kProductPrefix.size())) : "";
}

// "Character_13" is 13; 0 for none.
int CharacterNumber(const PlayerSettingsData::LoadoutData& loadout) {
  const auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  if (!look) return 0;
  // The first item with "Character" in its name decides. If no number can be read from it the
  // result is 0, and later items aren't tried.
  for (const std::string& item : look->ActiveItems) {
    if (item.find("Character") != std::string::npos)
      return ToInt(Replace(item, "Character_", "")).value_or(0);
  }
  return 0;
}

bool IsBrannoc(int character) {
  return character == 21 || character == 22;
}

// Guns are counted under these characters alone.
std::string GetCharacterName(const std::string& uid) {
  static const OrderedMap<std::string, std::string> kNames{{"Character_01", "RF"},
                                                           {"Character_03", "Sundral"},
                                                           {"Character_13", "Corran"},
                                                           {"Character_15", "Mirel"}};
  // Characters outside this table have an empty name, which makes the gun search below pass over
  // them.
  return kNames.Get(uid);
}

struct GunOrdinal {
  std::string character;
  int place = 0;  // from 1
};

// Goes through the characters in the catalogue's order and takes the first that has both a name
// and the gun. The place is the gun's index in that character's list plus one, so the third gun
// gives 3. Reordering the catalogue's guns therefore changes the events.
GunOrdinal GetOrdinalNumberPrimaryWeaponAndCharacterName(int gunId) {
  const auto catalogue = Customization::CharacterData();
  if (!catalogue) return {};
  for (const auto& character : catalogue->Characters) {
    const std::string name = GetCharacterName(character->Uid);
    const auto& guns = character->PrimaryWeapon.Items;
    const auto gun =
        std::find_if(guns.begin(), guns.end(), [gunId](const auto& one) { return one.GunID == gunId; });
    // A gun found under a character without a name doesn't end the search, since a later character
    // may have it too.
    if (!name.empty() && gun != guns.end()) return {name, static_cast<int>(gun - guns.begin()) + 1};
  }
  return {};
}

}

// Logs an event for the single look, one for its group and a last one for any deployment. Number 7
// gives "Sundral 5", "Sundral" and "IP Deployed". A number outside the ranges, such as 0, gives
// only the last, and without a loadout nothing is logged.
void AnalyticsManager::TrackIPDeployed() {
  const auto loadout = PlayFabManager::Instance()->CurrentLoadout();
  if (!loadout) return;
  const int number = CharacterNumber(*loadout);
  auto& deployed = LastLaunchCharactersName;
  const auto deploy = [&](const std::string& detail, const std::string& group) {
    LogEventParams(detail);
    LogEventParams(group);
  };
  if (number == 1 || number == 2) {
    deploy("RF " + std::to_string(number), "RF");
    deployed.push_back("RF");
  } else if (number >= 3 && number <= 12) {
    // Numbers 3 to 12 become 1 to 10 in the event.
    deploy("Sundral " + std::to_string(number - 2), "Sundral");
    deployed.push_back("Sundral");
  } else if (number == 13 || number == 14) {
    // Has to be tested before the name is added below. The count rises with the first Corran in
    // the list, and further deployments leave it alone while the name stays there.
    const bool isFirst = std::find(deployed.begin(), deployed.end(), "Corran") == deployed.end();
    if (isFirst) SetLaunchCorranCount(LaunchCorranCount() + 1);
    deploy("QGV Corran", "QGV");
    deployed.push_back("Corran");
  } else if (number == 15 || number == 16) {
    deploy("QGV Mirel", "QGV");
    deployed.push_back("Mirel");
  } else if (IsBrannoc(number)) {
    deploy("QGV Brannoc", "QGV");
  }
  LogEventParams("IP Deployed");
}

void AnalyticsManager::TrackGunDeployed() {
  const auto loadout = PlayFabManager::Instance()->CurrentLoadout();
  if (!loadout) return;
  GunOrdinal gun = GetOrdinalNumberPrimaryWeaponAndCharacterName(loadout->PrimaryWeaponID);
  // Only the name is replaced. The place remains the one found under the character whose list
  // holds the gun.
  if (IsBrannoc(CharacterNumber(*loadout))) gun.character = "Brannoc";
  LogEventParams(Format("{0} {1} Gun", gun.character, gun.place));
  // Independent of the character and the gun: melee 25, 26 and 27 are logged as chainsaws 1, 2 and
  // 3.
  if (loadout->Melee >= kFirstChainsaw && loadout->Melee <= kLastChainsaw) {
    LogEventParams(Format("Corran {0} Chainsaw", loadout->Melee - kFirstChainsaw + 1));
  }
}

// --- skins ---

std::optional<AnalyticsManager::SkinEventData> AnalyticsManager::ConvertSkinIdToSkinEventData(
    const std::string& skinId) const {
  std::vector<std::shared_ptr<SkinDataItem>> skins;
  PlayFabManager::Instance()->TryGetItemInitSettings("Skin", skins);
  const auto skin =
      std::find_if(skins.begin(), skins.end(), [&](const auto& one) { return one->Uid == skinId; });
  // An id that the settings don't know gives no value at all, unlike a known id with too few
  // parts, which gives data that isn't filled in.
  if (skin == skins.end()) return {};
  SkinEventData data;
  // Double colons are reduced first, so that splitting leaves no empty parts between them.
  // "A::WeaponSkin::GunID12::B" becomes four parts and gives the type Gun with the ItemId 12.
  const auto parts = Split(Replace(skinId, "::", ":"), ":");
  if (parts.size() <= 2) return data;
  // Asked for in English, so that an event doesn't change its name with the player's language.
  // Works on code points because a first letter of several bytes would otherwise be cut apart.
  const std::u32string name =
      ToCodePoints(Localization::Instance()->GetValueByKey((*skin)->DisplayName, "", "English", true));
  // Keeps the first letter and lowers the rest: "RED TIGER" becomes "Red tiger".
  if (!name.empty()) data.Name = FromCodePoints(name.substr(0, 1)) + ToLower(FromCodePoints(name.substr(1)));
  const auto has = [](const std::string& text, const char* word) {
    return text.find(word) != std::string::npos;
  };
  if (has(parts[1], "WeaponSkin")) data.Type = SkinType::Gun;
  // Tested second, so armor wins if a part holds words of both kinds.
  if (has(parts[1], "BodySkin") || has(parts[1], "LegsSkin")) data.Type = SkinType::Armor;
  const char* numberWord = data.Type == SkinType::Gun ? "GunID" : "Armor";
  // The number is read only if a fourth part follows it. "A::BodySkin::Armor5" has three, so it
  // gets its type but no ItemId from here.
  if (data.Type != SkinType::None && parts.size() > 3 && has(parts[2], numberWord)) {
    data.ItemId = ToInt(Replace(parts[2], numberWord, "")).value_or(0);
  }
  return data;
}

// Each action except Tab logs one event with the skin's name and one general event; Tab logs just
// the type. A skin that is unknown or has no type logs nothing.
void AnalyticsManager::TrackActionSkin(const std::string& skinId, SkinActionType action, bool isCrate) {
  const auto skin = ConvertSkinIdToSkinEventData(skinId);
  if (!skin || skin->Type == SkinType::None) return;
  const bool isGun = skin->Type == SkinType::Gun;
  const std::string type(EnumName(skin->Type));
  switch (action) {
    case SkinActionType::Unlock:
      if (isCrate) {
        const std::string crate = isGun ? "WCrate " : "DCrate";
        LogEventParams(skin->Name + " Unlock via " + crate);
        return TrackSkinUnlock(crate);
      }
      LogEventParams(skin->Name + " " + type + " Unlock");
      TrackSkinUnlock("");
      // Reached only by gun skins unlocked without a crate, since the crate branch has returned by
      // now.
      if (isGun) PromoIapManager::Instance()->GetPlacementsManager().AddItemPlacementToBlackList(skinId);
      return;
    case SkinActionType::Apply:
      LogEventParams(skin->Name + " " + type + " Apply");
      return LogEventParams("Skin Apply");
    case SkinActionType::Attempt:
      LogEventParams(skin->Name + " " + type + " Attempt");
      return LogEventParams("Skin Unlock Attempt");
    case SkinActionType::Tap:
      LogEventParams(skin->Name + " " + type);
      return LogEventParams("Skin Tap");
    case SkinActionType::Tab:
      return LogEventParams(isGun ? "Weapon Skin" : "Armor Skin");
  }
}

void AnalyticsManager::TrackSkinUnlock(const std::string& crate) {
  // Armor unlocks come through here as well, so they reset this count just like gun skins.
  SetCheckGunSkinCount(0);
  LogEventParams(crate.empty() ? "Skin Unlock" : "Skin Unlock via " + crate);
}

// --- products ---

void AnalyticsManager::TrackBuySkinInPack(const std::string& productId) {
  static const OrderedMap<std::string, std::string> kPacks{
      {"packcustomization01new", "Sundral Pack"},
      {"packquorlpossession01", "Possession pack"},
      {"packquorlluxuryskins01", "Luxury for QUORL"},
      {"packquorlcorranarmor01", "Alternative Corran armor"},
      {"packquorlalternativemelee01", "Alternative Corran weapons"}};
  const std::string product = ShortId(productId);
  const std::string* event = kPacks.Find(product);
  // Products that aren't packs of skins end here without an event, so this can be called for any
  // purchase.
  if (!event) return;
  // These three packs also restart the luxury count; the other two in the table are only logged. A
  // new luxury pack has to be added both here and to the table.
  const bool isLuxury = product == "packquorlpossession01" || product == "packquorlluxuryskins01" ||
                        product == "packquorlcorranarmor01";
  if (isLuxury) SetCheckQGVLuxuryPackCount(0);
  LogEventParams(*event);
}

void AnalyticsManager::TrackInitiateIAP(const std::string& productId) {
  static const OrderedMap<std::string, std::string> kProducts{
      {"goldpack00", "Gold Pack 50 Initiate IAP"},
      {"creditspack00", "Credit Pack 250 Initiate IAP"},
      {"goldpack01", "Gold Pack 200 Initiate IAP"},
      {"creditspack01", "Credit Pack 1000 Initiate IAP"},
      {"goldpack02", "Gold Pack 400 Initiate IAP"},
      {"creditspack02", "Credit Pack 2000 Initiate IAP"},
      {"goldpack03", "Gold Pack 1000 Initiate IAP"},
      {"creditspack03", "Credit Pack 5000 Initiate IAP"},
      {"goldpack04", "Gold Pack 2000 Initiate IAP"},
      {"creditspack04", "Credit Pack 10000 Initiate IAP"},
      {"goldpack05", "Gold Pack 5000 Initiate IAP"},
      {"creditspack05", "Credit Pack 25000 Initiate IAP"},
      {"goldpack06", "Gold Pack 10000 Initiate IAP"},
      {"creditspack06", "Credit Pack 50000 Initiate IAP"},
      {"goldpack07", "Gold Pack 25000 Initiate IAP"},
      {"creditspack07", "Credit Pack 120000 Initiate IAP"},
      {"packcustomization01", "Double Boost Pack 5 Days Initiate"},
      {"doublexp01", "Boost Exp 1 Day Initiate"},
      {"doublexp02", "Boost Exp 3 Day Initiate"},
      {"doublexp03", "Boost Exp 5 Day Initiate"},
      {"doubldmg01", "Boost Dmg 1 Day Initiate"},
      {"doubldmg02", "Boost Dmg 3 Day Initiate"},
      {"doubldmg03", "Boost Dmg 5 Day Initiate"}};
  // Logged for every product, even one that the table doesn't know; the second event needs an
  // entry there.
  LogEventParams("Initiate IAP");
  // The whole short id has to match: packcustomization01 is found here, but
  // packcustomization01new, which the table of skin packs uses, isn't.
  if (const std::string* event = kProducts.Find(ShortId(productId))) LogEventParams(*event);
}

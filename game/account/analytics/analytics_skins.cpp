// Reports what players do with skins, using the skins' English names.
#include "engine/base/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/framework/texts/localization.h"

namespace {

struct SkinEventData {
  std::string Name;
  SkinType Type = SkinType::None;
};

// Reads the type from an ID such as "Kestrun::WeaponSkin::GunID16::Blaze".
SkinType TypeOf(const std::string& skinId) {
  // The example splits into "Kestrun", "WeaponSkin", "GunID16" and "Blaze"; the second part
  // decides the type. IDs with fewer than three parts have none.
  const auto parts = Split(Replace(skinId, "::", ":"), ":");
  const auto isOf = [&](const char* slot) {
    return parts.size() > 2 && parts[1].find(slot) != std::string::npos;
  };
  if (isOf("WeaponSkin")) return SkinType::Gun;
  return isOf("BodySkin") || isOf("LegsSkin") ? SkinType::Armor : SkinType::None;
}

// "Blaze OF Glory" is reported as "Blaze of glory".
std::string EnglishName(const SkinDataItem& skin) {
  // Always asks for English, so a skin has the same event in every language of the game. Working
  // on code points keeps a first letter of several bytes whole.
  const std::u32string name =
      ToCodePoints(Localization::Instance()->GetValueByKey(skin.DisplayName, "", "English"));
  return name.empty() ? "" : FromCodePoints(name.substr(0, 1)) + ToLower(FromCodePoints(name.substr(1)));
}

// Empty if the ID isn't a skin for a gun or armour.
std::optional<SkinEventData> ConvertSkinIdToSkinEventData(const std::string& skinId) {
  const auto skin = FindItem<SkinDataItem>(skinId);
  const SkinType type = TypeOf(skinId);
  // The skin is also missing while the catalogue hasn't loaded, and then nothing is reported.
  if (!skin || type == SkinType::None) return {};
  return SkinEventData{EnglishName(*skin), type};
}

}

void AnalyticsManager::TrackActionSkin(const std::string& skinId, SkinActionType action, bool isCrate) {
  const auto skin = ConvertSkinIdToSkinEventData(skinId);
  if (!skin) return;
  const bool isGun = skin->Type == SkinType::Gun;
  const std::string item = skin->Name + " " + std::string(EnumName(skin->Type));
  // Sends one event for the skin and one for the action in general: "Blaze Gun Apply", then "Skin
  // Apply".
  const auto report = [&](const std::string& event, const char* ofAll) {
    LogEventParams(event);
    LogEventParams(ofAll);
  };
  switch (action) {
    case SkinActionType::Unlock:
      // Unlocks from a crate take their own path, but both end in TrackSkinUnlock, which sends the
      // general event.
      if (isCrate) return TrackSkinFromCrate(skin->Name, isGun ? "WCrate " : "DCrate");
      LogEventParams(item + " Unlock");
      // An empty name means that no crate was involved, which gives plain "Skin Unlock".
      TrackSkinUnlock("");
      return;
    case SkinActionType::Apply:
      return report(item + " Apply", "Skin Apply");
    case SkinActionType::Attempt:
      return report(item + " Attempt", "Skin Unlock Attempt");
    case SkinActionType::Tap:
      return report(item, "Skin Tap");
    case SkinActionType::Tab:
      // Opening the tab isn't about one skin, so only its type counts, although a valid skin ID is
      // still needed to get here.
      return LogEventParams(isGun ? "Weapon Skin" : "Armor Skin");
  }
}

void AnalyticsManager::TrackSkinFromCrate(const std::string& name, const std::string& crate) {
  LogEventParams(name + " Unlock via " + crate);
  TrackSkinUnlock(crate);
}

void AnalyticsManager::TrackSkinUnlock(const std::string& crate) {
  // Every reported unlock passes through here, so the counter starts again whichever way the skin
  // was obtained.
  SetCheckGunSkinCount(0);
  LogEventParams(crate.empty() ? "Skin Unlock" : "Skin Unlock via " + crate);
}

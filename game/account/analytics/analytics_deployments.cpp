// Reports which characters and guns players take into a match.
#include "engine/base/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"

namespace {

// Numbers of melee weapons, both ends included. They are reported from 1, so weapon 26 is "Corran
// 2 Chainsaw".
constexpr int kFirstChainsaw = 25, kLastChainsaw = 27;
constexpr const char* kCharacter = "Character_";

// Characters that are reported together. The catalogue lists their guns under the group's first character.
struct Group {
  int first, last;  // numbers of characters: "Character_13" is 13
  // RememberDeployed compares this name with "Corran", and gun events print it, so renaming a
  // group changes the counter as well as the events.
  const char* name;
  const char* event;  // "{0}" is the character's position in the group, from 1
  const char* universe;
};
constexpr std::array kGroups{
    Group{1, 2, "RF", "RF {0}", "RF"},
    Group{3, 12, "Sundral", "Sundral {0}", "Sundral"},
    Group{13, 14, "Corran", "QGV Corran", "QGV"},
    Group{15, 16, "Mirel", "QGV Mirel", "QGV"},
};
// Kept out of kGroups because it lists no guns of its own. TrackIPDeployed reports it separately
// and doesn't pass it to RememberDeployed.
constexpr Group kBrannoc{21, 22, "Brannoc", "QGV Brannoc", "QGV"};  // uses the guns of the other groups

// Both ends belong to the group. The number 0, which stands for no character, lies in none of them
// because the first group starts at 1.
bool Holds(const Group& group, int character) {
  return character >= group.first && character <= group.last;
}

int NumberOf(const std::string& characterId) {
  // "Character_13" becomes "13" and then 13. Text that doesn't leave a number gives 0.
  return ToInt(Replace(characterId, kCharacter, "")).value_or(0);
}

// The number of the loadout's character, or 0 if there is none.
int CharacterIn(const PlayerSettingsData::LoadoutData& loadout) {
  const auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  if (!look) return 0;
  const auto character =
      std::find_if(look->ActiveItems.begin(), look->ActiveItems.end(),
                   [](const std::string& item) { return item.find("Character") != std::string::npos; });
  return character == look->ActiveItems.end() ? 0 : NumberOf(*character);
}

// Stays empty with place 0 when no group owns the gun or the catalogue is missing.
struct GunOrdinal {
  std::string character;
  int place = 0;  // position among the character's guns, from 1
};

GunOrdinal GetOrdinalNumberPrimaryWeaponAndCharacterName(int gunId) {
  const auto catalogue = Customization::CharacterData();
  if (!catalogue) return {};
  for (const auto& character : catalogue->Characters) {
    // Only the first character of a group can match here, so the guns of "Character_4" are never
    // looked at; those of "Character_3" stand for all of Sundral.
    const auto group = std::find_if(kGroups.begin(), kGroups.end(),
                                    [&](const Group& one) { return one.first == NumberOf(character->Uid); });
    const auto& guns = character->PrimaryWeapon.Items;
    const auto gun =
        std::find_if(guns.begin(), guns.end(), [gunId](const auto& one) { return one.GunID == gunId; });
    // The third gun in the list of "Character_3" gives {"Sundral", 3}. The search stops at the
    // first group that has the gun.
    if (group != kGroups.end() && gun != guns.end())
      return {group->name, static_cast<int>(gun - guns.begin()) + 1};
  }
  return {};
}

}

void AnalyticsManager::TrackIPDeployed() {
  const auto loadout = Own::Loadout();
  if (!loadout) return;
  const int character = CharacterIn(*loadout);
  const auto report = [&](const Group& group) {
    // Character 5 is in the group that starts at 3, so it is reported as "Sundral 3". Corran and
    // Mirel have no "{0}", so both of their characters give the same event.
    LogEventParams(Format(group.event, character - group.first + 1));
    LogEventParams(group.universe);
  };
  for (const Group& group : kGroups) {
    if (!Holds(group, character)) continue;
    report(group);
    RememberDeployed(group.name);
  }
  if (Holds(kBrannoc, character)) report(kBrannoc);
  // Has to stay last: LogEventParams saves the name of the latest event, and the next launch looks
  // for this one to detect a match that was quit.
  LogEventParams("IP Deployed");
}

void AnalyticsManager::RememberDeployed(const std::string& group) {
  auto& deployed = LastLaunchCharactersName;
  // Must be worked out before push_back below, or the group would always be found and the Corran
  // counter would never rise.
  const bool isFirst = std::find(deployed.begin(), deployed.end(), group) == deployed.end();
  if (group == "Corran" && isFirst) SetLaunchCorranCount(LaunchCorranCount() + 1);
  deployed.push_back(group);
}

void AnalyticsManager::TrackGunDeployed() {
  const auto loadout = Own::Loadout();
  if (!loadout) return;
  GunOrdinal gun = GetOrdinalNumberPrimaryWeaponAndCharacterName(loadout->PrimaryWeaponID);
  // The catalogue names the group that owns the gun, so the name is replaced while the place is
  // kept. The second gun of Mirel in the hands of character 21 is "Brannoc 2 Gun".
  if (Holds(kBrannoc, CharacterIn(*loadout))) gun.character = kBrannoc.name;
  LogEventParams(Format("{0} {1} Gun", gun.character, gun.place));
  if (loadout->Melee >= kFirstChainsaw && loadout->Melee <= kLastChainsaw)
    LogEventParams(Format("Corran {0} Chainsaw", loadout->Melee - kFirstChainsaw + 1));
}

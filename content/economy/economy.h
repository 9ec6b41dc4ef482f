// The game's economy: the items that players can own, their prices, and the rewards for playing.
//
// It is read from JSON files: content/Configs/ has the data that the game also reads directly (weapons,
// characters, the profile of new players, bots, monsters), and this folder has the rest. Upgrade levels,
// skins and the table of levels are calculated from a few numbers.
#pragma once

#include "services/backend/economy.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"
#include "services/tournaments/schedule.h"

struct Complaint {
  std::string itemId;  // or the file, if the complaint isn't about an item
  std::string text;
  bool isGrave = false;  // the game can't run without it, so it doesn't start
  std::string Line() const { return itemId + ": " + text; }
  bool operator==(const Complaint&) const = default;
};

// The fields of a weapon that only the game needs. They aren't part of its catalogue item.
struct WeaponMake {
  std::string Type, Template;
  FIELDS(WeaponMake, Type, Template)
};

// The file that defines each item, for error messages.
using ItemFiles = std::unordered_map<std::string, std::string>;

struct EconomyContent {
  Economy backend;  // the catalogue, already indexed
  TournamentTable tournaments;

  // The following isn't part of the catalogue, but the checker needs it.
  PlayerSettingsData newPlayer;
  CustomizationCharacterData characters;  // from Configs/Customize/Character.json, which the game reads, too
  BotSettingsData bots;
  OrderedMap<int, WeaponMake> weapons;  // key: GunID
  std::set<std::string> texts;          // all text keys in content/Localization/
  std::vector<Complaint> unreadable;    // items whose members have the wrong type
  ItemFiles files;
};

// Reads the prices and rewards that aren't tied to an item. Pages display the same numbers. Throws like
// ReadEconomy.
EconomyRules ReadRules();

// Reads all files without checking their content. Throws a std::runtime_error that names the file if one is
// missing or has the wrong structure.
EconomyContent ReadEconomy();

// Reads and checks the economy. This is what the services start with. Items with mistakes are logged and
// removed, including from the weapons and characters that the game reads directly. If something is missing
// that the game can't run without, throws a std::runtime_error that lists it.
EconomyContent LoadEconomy();

// Removes the items named in the complaints, including from packs and containers. If a weapon is removed, its
// skins are removed, too.
void LeaveOut(const std::vector<Complaint>& complaints, Economy& economy);

// The whole economy: what there is to own, what it costs and what the services give for playing.
//
// It stands in JSON files. content/Configs/ holds what the game reads itself (weapons, characters, the new
// player's profile, bots, monsters), this folder all the rest; upgrade levels, skins and the level table are
// reckoned from a few numbers.
#pragma once

#include "services/backend/economy.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"
#include "services/tournaments/schedule.h"

struct Complaint {
  std::string itemId;  // or the file, when it is about no item
  std::string text;
  bool isGrave = false;  // the game can't do without what is concerned
  std::string Line() const { return itemId + ": " + text; }
  bool operator==(const Complaint&) const = default;
};

// What the game alone knows of a weapon; its item doesn't tell it.
struct WeaponMake {
  std::string Type, Template;
  FIELDS(WeaponMake, Type, Template)
};

using ItemFiles = std::unordered_map<std::string, std::string>;  // where each item stands, for complaints

struct EconomyContent {
  Economy backend;  // indexed
  TournamentTable tournaments;

  // Beside the catalogue, for the checker.
  PlayerSettingsData newPlayer;
  CustomizationCharacterData characters;  // those of the text resource
  BotSettingsData bots;
  OrderedMap<int, WeaponMake> weapons;  // by gun id
  std::set<std::string> texts;          // the keys of the language file
  std::vector<Complaint> unreadable;    // items whose members don't fit
  ItemFiles files;
};

// What the services charge and give beside the items: pages show the same figures. Throws as ReadEconomy.
EconomyRules ReadRules();

// What the files say, unchecked. Throws std::runtime_error with the file when one is missing or doesn't fit.
EconomyContent ReadEconomy();

// What the services start with: complaints are logged and the items concerned left out, also for the game,
// which reads weapons and characters by itself. Throws std::runtime_error with the list when something is
// missing that the game can't do without.
EconomyContent LoadEconomy();

// Removes the items that the complaints name, also from the contents of all others. Weapons take their skins
// with them.
void LeaveOut(const std::vector<Complaint>& complaints, Economy& economy);

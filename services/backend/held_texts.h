// What each running game believes to be stored. A game sends whole records as it last knew them; with the
// text that it held, the service finds out what the player changed and keeps what was granted meanwhile.
#pragma once

#include "engine/base/json.h"

class HeldTexts {
 public:
  // The text of a delivered answer counts once a later request says that the game has seen that answer.
  void Delivered(const std::string& process, int answer, const std::string& key, std::string text);
  void Seen(const std::string& process, int answer, double now);
  void Written(const std::string& process, const std::string& key, std::string text);
  const std::string* Find(const std::string& process, const std::string& key) const;  // null: nothing is held

 private:
  struct Delivery {
    int answer;
    std::string key, text;
  };
  struct Game {
    OrderedMap<std::string, std::string> held;
    std::vector<Delivery> onTheirWay;
    double lastSeen = 0;
  };
  Game& Known(const std::string& process);
  void ForgetSilentGames();
  std::unordered_map<std::string, Game> games_;
  double now_ = 0, lastForgetting_ = 0;
};

// The stored text after a write: one-sided changes win, whole numbers add up, and weapons are matched by gun.
Json MergeUserData(std::string_view key, const Json& held, const Json& stored, const Json& written);
bool SameValue(const Json& a, const Json& b);  // whatever the order of members

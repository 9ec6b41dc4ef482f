// What each running game believes to be stored. A game sends whole records as it last knew them; with the
// text that it held, the service finds out what the player changed and keeps what was granted meanwhile.
//
// Of each account only the newest games are known, and of each key only the newest texts: nobody fills the
// memory.
#pragma once

#include "engine/base/json.h"

class HeldTexts {
 public:
  struct Owner {
    const std::string &account, &process;  // the running game; an empty one holds nothing
  };

  // The text of a delivered answer counts once a later request says that the game has seen that answer.
  void Delivered(Owner game, int answer, const std::string& key, const std::string& text);
  void Seen(Owner game, int answer, double now);
  void Written(Owner game, const std::string& key, std::string text);
  const std::string* Find(Owner game, const std::string& key) const;  // null: nothing is held

 private:
  struct Delivery {
    int answer;
    std::string key, text;
  };
  struct Game {
    std::string process;
    OrderedMap<std::string, std::string> held;
    std::vector<Delivery> onTheirWay;
  };
  struct Account {
    std::vector<Game> games;  // the newest last
    double lastSeen = 0;
  };
  const Game* Search(Owner game) const;
  Game& Known(Owner game);
  void ForgetSilentAccounts();
  std::unordered_map<std::string, Account> accounts_;
  double now_ = 0, lastForgetting_ = 0;
};

// The stored text after a write: one-sided changes win, whole numbers add up, and weapons are matched by gun.
Json MergeUserData(std::string_view key, const Json& held, const Json& stored, const Json& written);
bool SameValue(const Json& a, const Json& b);  // whatever the order of members

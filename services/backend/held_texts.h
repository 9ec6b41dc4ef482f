// What each running game believes to be stored. A game sends whole records as it last knew them; with the
// text that it held, the service finds out what the player changed and keeps what was granted meanwhile.
//
// Of each account only the newest games are known, of each key only the newest texts, and of all accounts as
// many as fit: nobody fills the memory.
#pragma once

#include <list>

#include "engine/base/json.h"

class HeldTexts {
 public:
  explicit HeldTexts(std::size_t mostBytes = 64 * 1024 * 1024) : mostBytes_(mostBytes) {}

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
    std::string id;
    std::vector<Game> games;  // the newest last
    double lastSeen = 0;
    std::size_t bytes = 0;
  };
  const Game* Search(Owner game) const;
  Game& Known(Owner game);
  void Count(const std::string& account);  // after each change: others may have to go for it
  void ForgetSilentAccounts();

  const std::size_t mostBytes_;
  std::list<Account> accounts_;  // who has been silent longest comes first
  std::unordered_map<std::string_view, std::list<Account>::iterator> places_;
  std::size_t bytes_ = 0;
  double now_ = 0;
};

// The stored text after a write: one-sided changes win, whole numbers add up, and weapons are matched by gun.
Json MergeUserData(std::string_view key, const Json& held, const Json& stored, const Json& written);
bool SameValue(const Json& a, const Json& b);  // whatever the order of members

// The player's data as this game believes it to be stored: what it has loaded last, or written last.
//
// A game writes whole records as it knows them. Each change names the text that it is based on, so that the
// service can tell what the player has changed, and keeps what was granted meanwhile.
#pragma once

#include "engine/base/ordered_map.h"

class HeldTexts {
 public:
  using Texts = OrderedMap<std::string, std::string>;  // by key
  struct Text {
    std::string text;               // empty: nothing is stored
    std::shared_ptr<Text> instead;  // this one was never stored, and that one still is
  };
  struct Change {
    std::string key;
    std::shared_ptr<Text> base, written;
    const std::string& Base() const;  // to be asked for once all earlier changes are decided
    void Undo() const;                // the base is held again, also for the changes that wait
  };

  void LoadedAll(const Texts& texts);  // nothing else is stored
  void Loaded(const Texts& texts);
  // What differs from the held texts. From now on the new ones are held.
  std::vector<Change> Write(const Texts& texts, const std::vector<std::string>& keysToRemove);
  void Forget() { held_.clear(); }

 private:
  std::map<std::string, std::shared_ptr<Text>> held_;
};

// The user data that this game believes to be stored: the texts that it last loaded or wrote.
//
// Games write complete records. With each change, a game also sends the text on which it is based. So the
// service can tell what the player has changed, and keeps what was granted in the meantime.
#pragma once

#include "engine/base/ordered_map.h"

class HeldTexts {
 public:
  using Texts = OrderedMap<std::string, std::string>;  // by key
  struct Text {
    std::string text;               // empty if nothing is stored
    std::shared_ptr<Text> instead;  // set if this text was refused: the one that is still stored
  };
  struct Change {
    std::string key;
    std::shared_ptr<Text> base, written;
    const std::string& Base() const;  // call it once all earlier changes are decided
    void Undo() const;                // returns to the base, even for later changes in the queue
  };

  void LoadedAll(const Texts& texts);  // the complete user data: other keys have no text
  void Loaded(const Texts& texts);
  // Returns the texts that differ from the held ones, and holds them from now on.
  std::vector<Change> Write(const Texts& texts, const std::vector<std::string>& keysToRemove);
  void Forget() { held_.clear(); }

 private:
  std::map<std::string, std::shared_ptr<Text>> held_;
};

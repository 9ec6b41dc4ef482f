// The contents of the menu's loading screens.
#pragma once

#include "engine/scene/component.h"

class Image;
class LocalizationTextUI;

std::string AnyHint();  // the key of a random hint for loading screens

// Shows the arena of the last or next match, or a random one, and a hint.
class LoadingPicture : public Component {
 public:
  Ref<Image> arena;  // null if something else shows it
  Ref<LocalizationTextUI> hint;

 protected:
  void WhenEnabled() override;
  void EachFrame() override;
};

// Makes the text of the general loading screen say what is happening.
class LoadingStatus : public Component {
 protected:
  void EachFrame() override;
};

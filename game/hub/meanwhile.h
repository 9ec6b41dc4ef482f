// What the menu's loaders show to those who wait.
#pragma once

#include "engine/scene/component.h"

class Image;
class LocalizationTextUI;

// The arena from which the player comes or to which he goes, and a hint.
class Meanwhile : public Component {
 public:
  Ref<Image> arena;  // none: somebody else shows it
  Ref<LocalizationTextUI> hint;

 protected:
  void WhenEnabled() override;

 private:
  void ShowArena();
};

// On the text of the general loader, which stands for several things.
class WhatHappens : public Component {
 protected:
  void EachFrame() override;
};

// Small widgets that show an item's picture, rarity or strength, used in the menu and in matches.
#pragma once

#include "engine/scene/scene_object.h"

class LocalizationTextUI;
class Text;

// Shows an item's picture in the Image component on the same object.
class PreviewIcon : public Component {
 public:
  // If the picture doesn't exist, weapons get an empty image, and other items keep the previous one.
  void UpdateView(const std::string& icon, bool weapon);
};

class RarityView : public Component {
 public:
  std::vector<Ref<SceneObject>> rarityFXes;  // indexed by rarity

  void UpdateView(int current);  // shows only this rarity's
};

// Shows an item's strength, and whether it is better or worse than the equipped one.
class ItemRatioView : public Component {
 public:
  Ref<SceneObject> lockedState, unlockedState;
  Ref<Text> lockedRatioText, unlockedRatioText;
  Ref<SceneObject> moreIndicator, lessIndicator;

  // `indication` is above 0 for better and below 0 for worse.
  void UpdateView(int current, int indication, bool locked);
};

// Writes a text such as "Ranger: Flames". `of` and `name` are text keys.
void NameBoth(LocalizationTextUI& text, const std::string& of, const std::string& name);

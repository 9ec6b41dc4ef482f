// Small widgets that show an item's picture and rarity all over the menu and the match.
#pragma once

#include "engine/scene/scene_object.h"

class LocalizationTextUI;
class Text;

// Draws into the image on its own object.
class PreviewIcon : public Component {
 public:
  // A missing picture of a weapon clears the image, any other leaves the one before.
  void UpdateView(const std::string& icon, bool weapon);
};

class RarityView : public Component {
 public:
  std::vector<Ref<SceneObject>> rarityFXes;  // one for each rarity, from 0

  void UpdateView(int current);  // shows only that one
};

// How strong a thing is, beside what is in use.
class ItemRatioView : public Component {
 public:
  Ref<SceneObject> lockedState, unlockedState;
  Ref<Text> lockedRatioText, unlockedRatioText;
  Ref<SceneObject> moreIndicator, lessIndicator;

  void UpdateView(int current, int indication, bool locked);  // above 0: better, below 0: worse
};

// "Ranger: Flames", of two keys.
void NameBoth(LocalizationTextUI& text, const std::string& of, const std::string& name);

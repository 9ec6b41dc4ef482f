// The gauges of the HUD. They compute nothing about the game: those whose values they show push them in.
#pragma once

#include "engine/base/math.h"
#include "game/framework/core/ui_controller.h"

class Image;
class MedKitButtonController;
class ScrollBar;
class Text;

// The player's health. It also tells the medikit button how urgent things are.
class HPController : public Component {
 public:
  Ref<Text> _lblCount;
  Ref<Image> _progress, _icon;
  float maxProgress = 0.624f;                          // the bar's fill at full health; straight bars set 1
  Color normalColor, zeroColor;                        // the second one from a tenth downwards
  Ref<MedKitButtonController> medKitButtonController;  // may be absent

  void SetHp(float currentHp, float maxHp, float regeneration);  // regeneration: seconds, while a kit heals

 private:
  float CurrentValue = -1;  // what is shown
};

class ArmorController : public Component {
 public:
  Ref<Text> _lblCount;
  Ref<Image> _progress;
  float maxProgress = 0.624f;
  Color normalColor, zeroColor;

  void SetArmor(float current, float max);

 private:
  float CurrentValue = -1;
};

// The rounds of the gun in the player's hands.
class AmmoController : public Component {
 public:
  Ref<Text> _lblCountTotal, _lblCountCurrent;  // the clip's size, and what is left
  Ref<Image> _weaponIcon;
  Ref<Image> _progress;           // may be absent, as
  Ref<ScrollBar> progressScroll;  // this, and
  Ref<SceneObject> rechange;      // this: what shows while reloading
  Ref<Text> pickUpNote;           // and this, on a plate that comes and goes with it

  void SetBulletsLeft(int bulletsLeft, int bulletsPerClip, bool isReloading);
  bool SetWeaponIcon(const std::string& name);  // false, and nothing changes, without such a picture
  void SetRoundsColor(Color color);
  void SetNote(const std::string& note);  // what was picked up; empty: nothing lately

 protected:
  void WhenCreated() override;

 private:
  struct Rounds {
    int left = -1, ofClip = 0;
    bool reloading = false;
    bool operator==(const Rounds&) const = default;
  };
  Rounds shown_;
  std::string note_;
};

class CrossHairView : public UIView {
 public:
  Ref<Image> rhombusActive;  // may be absent: shown instead of the other while reddened
  Ref<Image> rhombus, _loo;  // _loo: the inner ring
  Color redColor{1, 0, 0.23f, 1};

  // Told by the crosshair's logic in each frame.
  float Spread = 0;               // of the rhombus, in units
  float Redness = 0;              // 0 to 1
  float Alpha = 0, LooAlpha = 0;  // of the rhombus and of the ring

 protected:
  void OnStart() override;
  void EachFrame() override;

 private:
  Color originalColor, originalLooColor;
};

class CrossHairController : public UIController<CrossHairView> {
 public:
  // From the middle of the screen, in units. False, and back in the middle, from maxDistance on.
  bool UpdatePosition(float x, float y, float maxDistance);
  void ResetPosition();
};

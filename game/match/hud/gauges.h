// The gauges of the HUD. They only display values that other components set.
#pragma once

#include "engine/base/math.h"
#include "game/framework/core/ui_controller.h"

class Image;
class MedKitButtonController;
class ScrollBar;
class Text;

// The player's health. Also makes the medikit button show when the player needs it.
class HPController : public Component {
 public:
  Ref<Text> _lblCount;
  Ref<Image> _progress, _icon;
  float maxProgress = 0.624f;    // how much of the bar is filled at full health; 1 for straight bars
  Color normalColor, zeroColor;  // zeroColor: used for a tenth of the health or less
  Ref<MedKitButtonController> medKitButtonController;  // may be null

  // `regeneration`: remaining seconds of healing, or 0.
  void SetHp(float currentHp, float maxHp, float regeneration);

 private:
  float CurrentValue = -1;  // the displayed value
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

// The ammunition of the player's current gun.
class AmmoController : public Component {
 public:
  Ref<Text> _lblCountTotal, _lblCountCurrent;  // the size of the clip, and the rounds left in it
  Ref<Image> _weaponIcon;
  Ref<Image> _progress;           // may be null
  Ref<ScrollBar> progressScroll;  // may be null
  Ref<SceneObject> rechange;      // shown while reloading; may be null
  Ref<Text> pickUpNote;           // its parent is shown and hidden with it; may be null

  void SetBulletsLeft(int bulletsLeft, int bulletsPerClip, bool isReloading);
  // Returns false, and changes nothing, if there is no such picture.
  bool SetWeaponIcon(const std::string& name);
  void SetRoundsColor(Color color);
  void SetNote(const std::string& note);  // a short message about ammunition; empty: hides it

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
  Ref<Image> rhombusActive;  // replaces `rhombus` while the crosshair is red; may be null
  Ref<Image> rhombus, _loo;  // `_loo` is the inner ring
  Color redColor{1, 0, 0.23f, 1};

  // Set by kv_Crosshair in each frame.
  float Spread = 0;               // size of the rhombus, in canvas units
  float Redness = 0;              // from 0 to 1
  float Alpha = 0, LooAlpha = 0;  // opacity of the rhombus and of the ring

 protected:
  void OnStart() override;
  void EachFrame() override;

 private:
  Color originalColor, originalLooColor;
};

class CrossHairController : public UIController<CrossHairView> {
 public:
  // Moves the crosshair; the position is relative to the middle of the screen, in canvas units. If it is
  // maxDistance or more away, returns to the middle instead, and returns false.
  bool UpdatePosition(float x, float y, float maxDistance);
  void ResetPosition();
};

// Displays marks around the middle of the screen that point to whoever hits the local player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class PlayerControlsController;
class Template;

class kv_DamageIndicator : public Component {
 public:
  // Set by the template.
  std::shared_ptr<Template> itemPrefab;  // the mark; it must hide itself
  float radius = 80;                     // distance of the marks from the middle, in canvas units
  Ref<SceneObject> target;               // directions are measured from here
  float hasAttackDirectionDuration = 5;  // seconds for which the button for turning to the attacker is shown
  Ref<SceneObject> parent;  // contains the marks; replaced with the crosshair's parent, if there is one

  void AttackFrom(Vec3 attacker);
  Ref<PlayerControlsController> PlayerControls() const { return playerControls; }

 protected:
  void WhenStarted() override;
  void EachFrame() override;
  void WhenDestroyed() override;

 private:
  struct DamageItem {
    Ref<SceneObject> rectTransform;
    Vec3 attackDirection{0};  // the attacker's position
    float correction = 0;     // a random offset, in degrees
  };
  Routine OfferTurn();
  void ShowMark(Vec3 attacker);
  float AngleTo(Vec3 attacker) const;
  void Place(const DamageItem& item) const;

  std::vector<DamageItem> items;
  Ref<SceneObject> gamePlayHUD;
  Ref<PlayerControlsController> playerControls;
};

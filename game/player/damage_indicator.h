// Marks around the middle of the screen that point to who has hit the local player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class PlayerControlsController;
class Template;

class kv_DamageIndicator : public Component {
 public:
  // Set by the template.
  std::shared_ptr<Template> itemPrefab;  // hides itself after a while
  float radius = 80;                     // units
  Ref<SceneObject> target;               // from where directions are taken
  float hasAttackDirectionDuration = 5;  // seconds in which one can turn to the attacker
  Ref<SceneObject> parent;               // of the marks, where there is no crosshair

  void AttackFrom(Vec3 attacker);
  Ref<PlayerControlsController> PlayerControls() const { return playerControls; }

 protected:
  void WhenStarted() override;
  void EachFrame() override;
  void WhenDestroyed() override;

 private:
  struct DamageItem {
    Ref<SceneObject> rectTransform;
    Vec3 attackDirection{0};  // the attacker's place
    float correction = 0;     // degrees
  };
  Routine OfferTurn();
  void ShowMark(Vec3 attacker);
  float AngleTo(Vec3 attacker) const;
  void Place(const DamageItem& item) const;

  std::vector<DamageItem> items;
  Ref<SceneObject> gamePlayHUD;
  Ref<PlayerControlsController> playerControls;
};

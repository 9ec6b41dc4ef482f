/*
 * Keeps a fixed pool of marks and shows one for each attack while any is free. AttackFrom() also
 * offers the button for turning to the attacker for a limited time. Each visible mark stores the
 * attacker's position and is placed anew every frame, so it stays correct while the player turns.
 * A mark returns to the pool when it becomes inactive.
 */
#include "game/match/player/damage_indicator.h"

#include "engine/base/random.h"
#include "engine/picture/camera.h"
#include "engine/scene/template.h"
#include "engine/ui/place.h"
#include "game/framework/core/app_controller.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/crosshair.h"

namespace {
constexpr int kMarks = 10;
// Degrees to each side, so that marks for the same attacker don't cover each other.
constexpr int kScatter = 10;

Vec3 Level(Vec3 direction) {
  // Removes the vertical part, so that only the compass direction counts.
  return Normalize(ProjectOnPlane(direction, kUp));
}
}

void kv_DamageIndicator::WhenStarted() {
  playerControls = kv_UtilityHelper::PlayerControls();
  if (const auto* manager = kv_UtilityHelper::GetGameManager()) {
    const auto* menu = manager->Get<kv_RoomMenu>();
    if (menu && menu->GamePlayHUD) gamePlayHUD = &menu->GamePlayHUD->Owner();
    const auto* crosshair = manager->Get<kv_Crosshair>();
    if (crosshair && crosshair->CrossRoot()) parent = crosshair->CrossRoot()->Owner().Parent();
  }
  if (!parent || !itemPrefab) return;
  for (int i = 0; i < kMarks; ++i) {
    SceneObject& mark = Instantiate(*itemPrefab, parent.Get());
    mark.SetSiblingIndex(0);  // behind the gauges
    items.push_back({.rectTransform = &mark});
  }
}

void kv_DamageIndicator::EachFrame() {
  for (const DamageItem& item : items) {
    if (item.rectTransform && item.rectTransform->ActiveSelf()) Place(item);
  }
}

void kv_DamageIndicator::WhenDestroyed() {
  for (const DamageItem& item : items) {
    // The marks were created below parent, which may outlive this component, so they are removed
    // explicitly.
    if (item.rectTransform) Destroy(item.rectTransform.Get());
  }
}

void kv_DamageIndicator::AttackFrom(Vec3 attacker) {
  if (playerControls) {
    // Stops the countdown of the previous attack. Otherwise it would withdraw the button too early
    // for the new one.
    StopRoutines();
    StartRoutine(OfferTurn());
  }
  ShowMark(attacker);
}

Routine kv_DamageIndicator::OfferTurn() {
  playerControls->SetCanRotateToAttacker(true);
  co_await Seconds(hasAttackDirectionDuration);
  // Checked again, because the controls may have disappeared during the wait.
  if (playerControls) playerControls->SetCanRotateToAttacker(false);
}

void kv_DamageIndicator::ShowMark(Vec3 attacker) {
  if (!gamePlayHUD || !gamePlayHUD->Active()) return;
  const auto isFree = [](const DamageItem& item) {
    return item.rectTransform && !item.rectTransform->ActiveSelf();
  };
  const auto item = std::ranges::find_if(items, isFree);
  // With all marks in use, a further attack gets none.
  if (item == items.end()) return;
  item->rectTransform->SetActive(true);
  item->attackDirection = attacker;
  item->correction = static_cast<float>(Random::Shared().Below(-kScatter, kScatter));
  // Placed at once, so that the mark doesn't appear where its last use left it.
  Place(*item);
}

// Returns 0 if the attacker is ahead, 90 to the right, -90 to the left, and 180 or -180 behind. Ignores how
// far the player looks up or down.
float kv_DamageIndicator::AngleTo(Vec3 attacker) const {
  const Vec3 way = Level(attacker - (target ? *target : Owner()).Position());
  const Camera* camera = AppController::Instance()->PlayerCamera();
  const Vec3 ahead = Level((camera ? camera->Owner() : Owner()).Forward());
  const float side = glm::cross(ahead, way).y > 0 ? 90.0f : -90.0f;
  // Between the main directions the result isn't the true angle: an attacker 60 degrees to the
  // right has a dot product of 0.5 and gives 45.
  return (1 - glm::dot(ahead, way)) * side;
}

void kv_DamageIndicator::Place(const DamageItem& item) const {
  const float angle = AngleTo(item.attackDirection) + item.correction;
  const float radians = glm::radians(angle);
  item.rectTransform->SetLocalRotation(AngleAxis(-angle, kForward));
  // The angle runs clockwise from the top: 90 with a radius of 80 gives (80, 0), to the right of
  // the middle.
  PlaceOf(*item.rectTransform).position = Vec2(std::sin(radians), std::cos(radians)) * radius;
}

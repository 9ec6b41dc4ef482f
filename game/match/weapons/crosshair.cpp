#include "game/match/weapons/crosshair.h"

#include "engine/picture/camera.h"
#include "engine/scene/frame.h"
#include "engine/ui/canvas.h"
#include "game/framework/core/app_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/hud/gauges.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"

namespace {

constexpr float kWiderByPace = 15;    // canvas units per metre per second
constexpr float kWiderBySpread = 30;  // canvas units per unit of spread
// How much opacity the ring loses for each unit by which movement widens the crosshair.
constexpr float kRingFade = 0.01f;

}

void kv_Crosshair::SetTarget(SceneObject* part) {
  target = part;
  targetDamageManager = part ? part->Root().Get<kv_PlayerDamageManager>() : nullptr;
  if (!part) isHumanoid = false;
}

// Returns true for a dead target, and also for one that has already been destroyed.
bool kv_Crosshair::targetIsDead() const {
  return isHumanoid && (!targetDamageManager || targetDamageManager->IsDead());
}

kv_GunManager* kv_Crosshair::GunManager() {
  if (!gunManager && GManager && GManager->OurPlayer)
    gunManager = GManager->OurPlayer->GetBelow<kv_GunManager>(true);
  return gunManager.Get();
}
kv_Gun* kv_Crosshair::CurrentGun() {
  kv_GunManager* const guns = GunManager();
  return guns ? guns->CurrentGun() : nullptr;
}
kv_PlayerMovement* kv_Crosshair::MovementController() const {
  return GManager && GManager->OurPlayer ? GManager->OurPlayer->Root().Get<kv_PlayerMovement>() : nullptr;
}

void kv_Crosshair::HideAim() {
  needToHide = true;
  if (playerNames) playerNames->SetActive(false);
}
void kv_Crosshair::ShowAim() {
  needToHide = false;
  if (playerNames) playerNames->SetActive(true);
}

// AfterFrame would be too early: there, landing dips the view, and figures bend towards their own targets.
void kv_Crosshair::WhenEnabled() {
  static Ref<kv_Crosshair> current = [] {
    Frame::At(Phase::Culling, [] {
      if (current) current->FollowTarget();
    });
    return nullptr;
  }();
  current = this;
}

void kv_Crosshair::WhenStarted() {
  const SceneObject* const above = _crossRoot ? _crossRoot->Owner().Parent() : nullptr;
  const Canvas* const canvas = above ? above->GetAbove<Canvas>() : nullptr;
  canvasTransform = canvas ? &canvas->Owner() : nullptr;
  GManager = Get<kv_GameManager>();
  roomMenu = Get<kv_RoomMenu>();
}

void kv_Crosshair::EachFrame() {
  if (!_crossRoot || !CurrentGun() || !MovementController()) return;
  Active();
  UpdateView();
}

void kv_Crosshair::FollowTarget() {
  if (!_crossRoot || !ActiveAndEnabled()) return;
  const bool follows = AppController::Instance()->Model()->InputSettings().AutoAim();
  follows ? AutoAim() : _crossRoot->ResetPosition();
}

void kv_Crosshair::Active() {
  const bool isPlaying = kv_GameManager::isAlive && !(roomMenu && roomMenu->IsFinish);
  _crossRoot->Owner().SetActive(GunManager()->HoldsGun() && isPlaying && !needToHide &&
                                GunManager()->GunActivated());
}

// Moves the crosshair with the target until the target is too far from the middle of the screen.
void kv_Crosshair::AutoAim() {
  const auto letGo = [this] {
    SetTarget(nullptr);
    _crossRoot->ResetPosition();
  };
  const Camera* const view = AppController::Instance()->PlayerCamera();
  if (!target || !canvasTransform || !view || targetIsDead()) return letGo();
  const kv_AISync* const bot = target->Root().Get<kv_AISync>();
  if (bot && bot->IsTeammate()) return letGo();
  const Vec3 seen = view->ToScreen(target->Position());
  if (seen.z < 0) return letGo();  // the target is behind the player
  const Vec2 place = canvasTransform->Get<Canvas>()->ToUnits(Vec2(seen) - Screen::Size() / 2.0f);
  if (!_crossRoot->UpdatePosition(place.x, place.y, maxDistance)) SetTarget(nullptr);
}

void kv_Crosshair::UpdateView() {
  const kv_Gun& gun = *CurrentGun();
  const kv_PlayerMovement& player = *MovementController();
  CrossHairView& view = _crossRoot->View();
  const float byPace = player.velMagnitude * kWiderByPace, scatter = gun.maxSpread - gun.baseSpread;
  view.Spread = byPace + gun.spread * movementScale * kWiderBySpread;
  view.Redness = scatter > 0 ? Clamp01((gun.spread - gun.baseSpread) / scatter) : 0;
  view.LooAlpha = gun.isFiring || gun.inFrontOfTheWall ? 0 : 1 - Clamp01(byPace * kRingFade);
  view.Alpha = player.sprint || gun.inFrontOfTheWall ? 0 : alpha;
}

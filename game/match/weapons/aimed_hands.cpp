#include "game/match/weapons/aimed_hands.h"

#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"

namespace {

constexpr float kSmoothPace = 3;    // factor of AimSmooth, for guns with useSmooth
constexpr float kSteadied = 0.95f;  // otherwise, the sights wouldn't point to where the shots go

}

void AimedHands::WhenStarted() {
  wide_ = view->fieldOfView;
}

void AimedHands::EachFrame() {
  const kv_Gun* const gun = guns->CurrentGun();
  if (!gun) return;
  Vec3 place{0};
  if (gun->isAmed) place = gun->AimPosition;
  if (guns->IsLeftHanded()) place.x = -place.x;
  const float step = Time::FrameTime() * gun->AimSmooth * (gun->useSmooth ? kSmoothPace : 1);
  raised_ = Lerp(raised_, place, step);
  steadied_ = Lerp(steadied_, gun->isAmed ? kSteadied : 0, step);
  view->fieldOfView = Lerp(view->fieldOfView, gun->isAmed ? gun->AimFog : wide_, step);
}

// Runs after kv_GunBob has swayed the hands in this frame.
void AimedHands::AfterFrame() {
  Owner().SetLocalPosition(raised_ - guns->animatorContainer->LocalPosition() * steadied_);
}

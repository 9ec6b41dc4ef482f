/*
 * Fades a scope image in and out as the gun is aimed and released, hides the listed objects
 * meanwhile, and measures the distance to whatever the main camera faces.
 */
#include "game/match/weapons/sniper_scope.h"

#include "engine/base/text.h"
#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/framework/core/app_controller.h"
#include "game/match/weapons/gun.h"

void kv_SniperScope::WhenCreated() {
  m_gun = Get<kv_Gun>();
  if (!ScopeImage) return;
  ScopeImage->sprite = Scope;
  Alpha = ScopeImage->Get<CanvasGroup>();
  DistanceText = ScopeImage->Owner().GetBelow<Text>(true);
}

void kv_SniperScope::EachFrame() {
  if (!Scope || !ScopeImage || !m_gun) return;
  const bool isAimed = m_gun->isAmed;
  if (isAimed && m_show_distance) GetDistance();
  // Covers a share of the remaining difference: at 60 frames per second and m_SmoothAppear 12,
  // opacity goes from 0 to 0.2, then 0.36.
  m_alpha = Lerp(m_alpha, isAimed ? 1.0f : 0.0f, Time::FrameTime() * m_SmoothAppear);
  for (const Ref<SceneObject>& hidden : OnScopeDisable) {
    if (hidden) hidden->SetActive(!isAimed);
  }
  if (m_show_distance && DistanceText) DistanceText->text = Format("{0:00}<size=10>m</size>", m_dist);
  if (Alpha) Alpha->opacity = m_alpha;
}

void kv_SniperScope::GetDistance() {
  const Camera* const eye = AppController::Instance()->MainCamera();
  if (!eye) return;
  CastFilter others;
  // Otherwise the ray could hit the player's own colliders.
  others.skip = &Owner().Root();
  const auto seen = Physics::Ray(eye->Owner().Position(), eye->Owner().Forward(), Max_Distance, others);
  // With nothing in range the distance becomes 0, but m_point keeps its last value.
  m_dist = seen ? seen->distance : 0;
  if (seen) m_point = seen->point;
}

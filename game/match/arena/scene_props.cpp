/*
 * Props that react to engine callbacks: a deadly trigger, the mini map, animation that pauses
 * while unseen, timed creation and deactivation, picture choice and scattered debris. The
 * components work alone and share nothing but the random source. In the debris tool, EachFrame
 * calls Drop or Sort, and both ask GroundWithin for a point, which may be empty.
 */
#include "game/match/arena/scene_props.h"

#include "engine/base/random.h"
#include "engine/physics/casts.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "game/match/hud/mini_map.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/upper_animations.h"

namespace {

constexpr float kUpright = 45;  // degrees; frames that are turned further show the vertical picture
constexpr float kDropHeight = 1000;
constexpr int kTries = 5000;  // how often to look for a free place for each object

}

void DeathTrigger::WhenTriggerEntered(Collider& other) {
  const std::string& tag = other.Owner().tag;
  // Objects with other tags, or without a damage manager, pass through unharmed.
  auto* health = tag == "Player" || tag == "AI" ? other.Get<kv_PlayerDamageManager>() : nullptr;
  if (health) health->Suicide();
}

void MiniMapMarker::WhenStarted() {
  if (!isConnected()) return;
  kv_MiniMap* map = kv_MiniMap::Current();
  if (map && isMine()) map->SetTarget(&Owner());
}

void MiniMapScene::WhenStarted() {
  if (MiniMapPrefab) Instantiate(*MiniMapPrefab, &Owner());
}

void kv_OnVisible::WhenEnabled() {
  if (auto* renderer = Get<Renderer>()) renderer->OnSeen().Hear(this, &kv_OnVisible::OnSeen);
}

void kv_OnVisible::OnSeen(bool seen) {
  if (Upper) Upper->m_Update = seen;
}

void spawnObj::WhenStarted() {
  weit = Weit;
}

void spawnObj::EachPhysicsStep() {
  weit -= Time::StepLength();
  if (weit >= 0) return;
  // The wait restarts at the full Weit, so the overshoot of the last step isn't carried over. A
  // wait of exactly 0 lasts one more step.
  weit = Weit;
  if (Player) Instantiate(*Player);
}

void HideAfter::WhenEnabled() {
  StartTimer("Hide", seconds, 0, &HideAfter::Hide);
}

void HideAfter::Hide() {
  Owner().SetActive(false);
}

void InactiveAfter::EachFrame() {
  time += Time::FrameTime();
  if (time < inactiveAfter) return;
  // Starts from zero again, so that the object gets the full time after its next activation.
  time = 0;
  Owner().SetActive(false);
}

void PictureFrameSetup::WhenStarted() {
  // The drawn index replaces the -1. A preset index outside the list hides all pictures.
  if (RandomPicture == -1) RandomPicture = Random::Shared().Below(0, static_cast<int>(Pictures.size()));
  for (int i = 0; i < std::ssize(Pictures); ++i) {
    if (!Pictures[i]) continue;
    if (i != RandomPicture) {
      Pictures[i]->SetActive(false);
    } else if (auto* renderer = Pictures[i]->Get<Renderer>()) {
      renderer->SetMaterial(Angle(Owner().Up(), kUp) > kUpright ? Vertical : Horizontal);
    }
  }
}

void DebrisDropRandom::EachFrame() {
  if (DropNow) Drop();
  if (std::exchange(SortingNow, false)) Sort();
}

void DebrisDropRandom::Drop() {
  const auto place = GroundWithin({AreaLevel.x, AreaLevel.z});
  if (!place || DebrisDrop.empty()) return;
  const auto& debris = Random::Shared().Pick(DebrisDrop);
  if (debris) Instantiate(*debris, *place, kNoTurn, &Owner());
}

void DebrisDropRandom::Sort() {
  // An empty entry skips the tries and leaves place empty. An object that finds no place in 5000
  // tries stays where it is. Sort reaches half as far as Drop: with AreaLevel.x = 100, from -50 to
  // 50 instead of -100 to 100.
  for (const auto& thing : DebrisSorting) {
    std::optional<Vec3> place;
    for (int i = 0; i < kTries && thing && !place; ++i)
      place = GroundWithin({AreaLevel.x / 2, AreaLevel.z / 2});
    if (place) thing->SetPosition(*place);
  }
}

// Returns the ground below a random point of the area. Empty if something else is there.
std::optional<Vec3> DebrisDropRandom::GroundWithin(Vec2 reach) const {
  Random& dice = Random::Shared();
  const Vec3 from = Owner().Position() +
                    Vec3{dice.Between(-reach.x, reach.x), AreaLevel.y, dice.Between(-reach.y, reach.y)};
  const auto hit = Physics::Ray(from, -kUp, kDropHeight);
  // The first thing hit must be listed in Ground. A ray that hits nothing within kDropHeight gives
  // no place either.
  if (!hit || std::ranges::find(Ground, hit->object) == Ground.end()) return {};
  return hit->point;
}

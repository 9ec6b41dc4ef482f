/*
 * Puts name tags over the living teammates of the local player. Every half second the list of tags
 * is matched with the avatars in the scene, and in each frame the tags are moved to where their
 * avatars appear on the screen. The search runs before the moving, so a new tag is placed in the
 * same frame that makes it.
 */
#include "game/match_ui/player_names.h"

#include "engine/base/names.h"
#include "engine/physics/casts.h"
#include "engine/physics/layers.h"
#include "engine/picture/camera.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/services/utility_helper.h"
#include "game/match/game_manager.h"
#include "game/match_ui/player_sign.h"
#include "game/player/player_damage_manager.h"
#include "game/player/player_sync.h"

namespace {

constexpr double kBetweenLooks = 0.5;  // seconds
constexpr float kAboveHead = 1.15f;    // metres over an avatar's root

bool IsMate(const kv_PlayerSync& avatar) {
  const std::string side = kv_PhotonHelper::myTeam();
  const auto* health = avatar.Get<kv_PlayerDamageManager>();
  // Where the own side is Team::All nobody is a mate, so no tags appear. An avatar without a
  // damage manager counts as alive.
  return side != EnumName(Team::All) && avatar.RemoteTeam == side && !avatar.isMine() &&
         !(health && health->IsDead());
}

}

void PlayerNames::AfterFrame() {
  if (Time::Now() >= nextLook_) LookForMates();
  for (const Tag& tag : tags_) Follow(tag);
}

void PlayerNames::LookForMates() {
  nextLook_ = Time::Now() + kBetweenLooks;
  const auto* match = kv_UtilityHelper::GetGameManager();
  const bool shown = match && match->CanDrawNames;
  // A mate who dies loses his tag here and gets a new one at the first look after IsMate holds for
  // him again.
  std::erase_if(tags_, [shown](const Tag& tag) {
    const bool ends = !shown || !tag.mate || !IsMate(*tag.mate);
    if (ends && tag.text) Destroy(tag.text->Owner().Parent());
    return ends;
  });
  if (!shown || !playerNamePrefab) return;
  for (kv_PlayerSync* avatar : FindAll<kv_PlayerSync>()) {
    if (!IsMate(*avatar) || std::ranges::find(tags_, Ref(avatar), &Tag::mate) != tags_.end()) continue;
    const Ref<Text> text = Instantiate(*playerNamePrefab, &Owner()).GetBelow<Text>();
    ShowName(text, avatar->Owner().name);
    tags_.push_back({avatar, text});
  }
}

void PlayerNames::Follow(const Tag& tag) const {
  const Camera* view = AppController::Instance()->PlayerCamera();
  if (!tag.mate || !tag.text) return;
  const Vec3 eye = view ? view->Owner().Position() : Vec3(0);
  const Vec3 place = tag.mate->Owner().Position() + kUp * kAboveHead, way = place - eye;
  const Vec3 seen = view ? view->ToScreen(place) : Vec3(0);
  // A point behind the camera has a z of 0 or less. The ray ends at the tag's place, so what
  // stands behind the mate doesn't hide his name.
  const bool isHidden =
      !view || seen.z <= 0 || Physics::Ray(eye, Normalize(way), glm::length(way), {LayerBit(0), false, {}});
  tag.text->SetEnabled(!isHidden);
  if (isHidden) return;
  // Measured from the middle of the screen: at 1920 by 1080, the point (1000, 600) becomes (40,
  // 60) before ToUnits.
  PlaceOf(*tag.text->Owner().Parent()).position =
      Owner().GetAbove<Canvas>()->ToUnits(Vec2(seen) - Screen::Size() / 2.0f);
}

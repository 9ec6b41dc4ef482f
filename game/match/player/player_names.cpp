/*
 * Keeps name labels on the screen above the heads of living teammates. Every half second,
 * LookForMates drops the tags that have ended and adds missing ones for bots and players in the
 * room. In each frame, Follow moves the remaining labels. Both work on tags_, whose avatars and
 * texts may vanish between two looks.
 */
#include "game/match/player/player_names.h"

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
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/write_text.h"
#include "services/rooms/client.h"

namespace {

constexpr double kBetweenLooks = 0.5;  // seconds
// Height above an avatar's root in metres, and how much lower it is when crouching.
constexpr float kAboveHead = 1.15f, kCrouched = 0.5f;

bool IsMate(const kv_PlayerSync& avatar) {
  // An avatar without a damage manager counts as alive.
  const auto* health = avatar.Get<kv_PlayerDamageManager>();
  return kv_PhotonHelper::IsOwnSide(avatar.RemoteTeam) && !avatar.isMine() && !(health && health->IsDead());
}

}

void PlayerNames::AfterFrame() {
  if (Time::Now() >= nextLook_) LookForMates();
  for (const Tag& tag : tags_) Follow(tag);
}

void PlayerNames::LookForMates() {
  nextLook_ = Time::Now() + kBetweenLooks;
  auto* match = kv_UtilityHelper::GetGameManager();
  const bool shown = match && match->CanDrawNames && playerNamePrefab;
  // If names may not be drawn, this removes every tag, so the return below leaves no label behind.
  std::erase_if(tags_, [shown](const Tag& tag) {
    const bool ends = !shown || !tag.mate || !IsMate(*tag.mate);
    if (ends && tag.text) Destroy(tag.text->Owner().Parent());
    return ends;
  });
  if (!shown) return;
  for (const Ref<SceneObject>& bot : match->Bots()) {
    if (bot && !HasTag(bot->name)) AddTag(*bot);
  }
  for (const PlayerPtr& player : Rooms::Players()) {
    const bool isMate = !player->isLocal && kv_PhotonHelper::IsOwnSide(kv_PhotonHelper::GetTeam(player));
    if (!isMate || HasTag(player->nickname)) continue;
    if (const SceneObject* avatar = kv_PhotonHelper::FindPhotonPlayer(player)) AddTag(*avatar);
  }
}

bool PlayerNames::HasTag(const std::string& name) const {
  // Reads the mate without a check, so call this only after LookForMates has erased the tags whose
  // avatar is gone.
  return std::ranges::any_of(tags_, [&name](const Tag& tag) { return tag.mate->Owner().name == name; });
}

void PlayerNames::AddTag(const SceneObject& avatar) {
  auto* mate = avatar.Get<kv_PlayerSync>();
  // For bots, this is the only check of the side. It also keeps dead players from getting a tag.
  if (!mate || !IsMate(*mate)) return;
  const Ref<Text> text = Instantiate(*playerNamePrefab, &Owner()).GetBelow<Text>();
  WriteText(text, avatar.name);
  tags_.push_back({mate, text});
}

void PlayerNames::Follow(const Tag& tag) const {
  const Camera* view = AppController::Instance()->PlayerCamera();
  if (!tag.mate || !tag.text) return;
  const Vec3 eye = view ? view->Owner().Position() : Vec3(0);
  const float crouch = tag.mate->m_PlayerAnimation ? tag.mate->m_PlayerAnimation->crouch : 0;
  // A full crouch (1) puts the name at 1.15 - 0.5 = 0.65 m above the root, half a crouch at 0.9 m.
  const Vec3 place = tag.mate->Owner().Position() + kUp * (kAboveHead - kCrouched * crouch);
  const Vec3 way = place - eye;
  const Vec3 seen = view ? view->ToScreen(place) : Vec3(0);
  // Hidden when behind the camera or when something on layer 0 is in between. The ray ends at the
  // name, so objects beyond it don't matter.
  const bool isHidden =
      !view || seen.z <= 0 || Physics::Ray(eye, Normalize(way), glm::length(way), {LayerBit(0), false, {}});
  tag.text->SetEnabled(!isHidden);
  if (isHidden) return;
  // Measures from the middle of the screen: at 1920 x 1080, a point at (1200, 540) becomes (240,
  // 0) before the conversion to canvas units.
  PlaceOf(*tag.text->Owner().Parent()).position =
      Owner().GetAbove<Canvas>()->ToUnits(Vec2(seen) - Screen::Size() / 2.0f);
}

/*
 * Deals an explosion's damage once, then keeps the object for DisappearIn seconds to show the
 * effect. Range queries collect props and possible victims, and each victim that isn't on the
 * thrower's side gets a damage record through its kv_PlayerDamageManager. Damage falls linearly
 * with distance, and a flash also scales it by where the victim looks. A copy with isNetwork set
 * skips damage and shake, and just runs the display. If the local player hurts someone else, the
 * weapon's GoodShotsNumber rises by one.
 */
#include "game/match/weapons/blast.h"

#include "engine/physics/casts.h"
#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/destructible_object.h"
#include "services/backend/records/player_settings_data.h"
#include "services/rooms/client.h"

namespace {

constexpr int kShake = 3;
constexpr float kHalfTurn = 180;  // degrees

// Returns 1 for a victim that looks straight at the flash, and 0 for one that looks away.
float ShareOfFlash(const SceneObject& victim, Vec3 offset) {
  if (Length(offset) <= 0) return 1;
  // The offset runs from the blast to the victim, so a victim facing the blast has an angle of 180
  // degrees. Squaring weakens the flash quickly to the sides: at 90 degrees, 0.5 becomes 0.25.
  const float angle = Angle(victim.Forward(), offset) / kHalfTurn;
  return angle * angle;
}

}

void kv_Blast::WhenStarted() {
  // Must come before ApplyDamage, because the list of victims and the team check both read GM.
  GM = kv_UtilityHelper::GetGameManager();
  if (!isNetwork) {
    ApplyDamage();
    ApplyShake();
  }
  StartRoutine(Init());
}

int kv_Blast::CalculatePlayerDamage(const SceneObject& target) const {
  const float distance = Distance(Owner().Position(), target.Position());
  const int most = static_cast<int>(explosionDamage);
  // Avoids a division by zero: without a radius, a target is damaged only if it is exactly at the
  // centre.
  if (!(explosionRadius > 0)) return distance > 0 ? 0 : most;
  // With damage 50 and radius 50, a target 20 metres away has a share of 0.6 and gets 30. Beyond
  // the radius the share is negative, which gives 0.
  const float share = (explosionRadius - distance) / explosionRadius;
  return share > 0 ? std::min(static_cast<int>(explosionDamage * share), most) : 0;
}

void kv_Blast::ApplyDamage() {
  for (const Ref<SceneObject>& object : GetObjectsInRange()) {
    DestructibleObject* const prop = object ? object->Get<DestructibleObject>() : nullptr;
    if (prop) prop->GetDamage(static_cast<float>(CalculatePlayerDamage(*object)), Vec3{0}, ownerName);
  }
  bool hasHit = false;
  for (const Ref<SceneObject>& victim : GetPlayersInRange()) {
    if (victim && !IsOnThrowersSide(*victim) && Hurt(*victim)) hasHit = true;
  }
  // One shot is one hit, however many players it hurts.
  const auto weapon = hasHit ? kv_PlayerDamageManager::GetPlayerWeaponState(WeaponID) : nullptr;
  if (weapon) ++weapon->GoodShotsNumber;
}

// Also returns objects far ahead, but the damage calculated for them is 0.
std::vector<Ref<SceneObject>> kv_Blast::GetObjectsInRange() const {
  std::vector<CastHit> hits;
  Physics::AllOnSphere(Owner().Position(), explosionRadius, kForward, std::numeric_limits<float>::infinity(),
                       hits);
  std::vector<Ref<SceneObject>> found;
  for (const CastHit& hit : hits) {
    if (hit.collider->Owner().tag == "DestructibleObject") found.emplace_back(&hit.collider->Owner());
  }
  return found;
}

std::vector<Ref<SceneObject>> kv_Blast::GetPlayersInRange() const {
  std::vector<Ref<SceneObject>> found;
  for (const PlayerPtr& player : AllPlayerList()) {
    SceneObject* const avatar = FindPhotonPlayer(player);
    if (!avatar || Distance(avatar->Position(), Owner().Position()) > explosionRadius) continue;
    if (!isFlash || IsSeenFromHere(*avatar)) found.emplace_back(avatar);
  }
  if (!GM) return found;
  for (const Ref<SceneObject>& bot : GM->Bots()) {
    // Bots are added whatever their distance. Beyond the radius, their damage comes out as 0.
    if (bot) found.push_back(bot);
  }
  return found;
}

bool kv_Blast::IsSeenFromHere(const SceneObject& avatar) const {
  const Vec3 way = avatar.Position() - Owner().Position();
  // The ray ends at the avatar, so a wall behind it doesn't matter.
  const auto hit = Physics::Ray(Owner().Position(), way, Length(way));
  if (!hit) return true;
  const std::string& tag = hit->collider->Owner().tag;
  // Bodies give no cover: a body part counts as a clear view even if it belongs to someone
  // standing in between.
  return tag == "BodyPart" || tag == "LocalPlayer";
}

// Like its shots, a bot's grenade doesn't hurt its own team. For players' grenades, the victim's
// kv_PlayerDamageManager decides.
bool kv_Blast::IsOnThrowersSide(const SceneObject& victim) const {
  if (!GM || GetGameMode() == GameMode::FFA) return false;
  const auto& bots = GM->Bots();
  const auto thrower = std::ranges::find_if(
      bots, [this](const Ref<SceneObject>& bot) { return bot && bot->name == ownerName; });
  const kv_AISync* const bot = thrower == bots.end() ? nullptr : (*thrower)->Get<kv_AISync>();
  // If no bot has the thrower's name, the grenade is treated as a player's.
  if (!bot) return false;
  if (const kv_AISync* const other = victim.Get<kv_AISync>()) return other->Team() == bot->Team();
  return std::ranges::any_of(AllPlayerList(), [&](const PlayerPtr& player) {
    return player->nickname == victim.name && GetTeamEnum(player) == bot->Team();
  });
}

bool kv_Blast::Hurt(SceneObject& victim) {
  kv_PlayerDamageManager* const health = victim.Root().Get<kv_PlayerDamageManager>();
  if (!health) return false;
  direction = victim.Position() - Owner().Position();
  const bool isOwn = ownerName.empty() || ownerName == LocalName();
  kv_OnDamageInfo info;
  info.mDamage = static_cast<float>(CalculatePlayerDamage(victim));
  if (isFlash) info.mDamage *= ShareOfFlash(victim, direction);
  info.mDirection = Owner().Position();
  info.mHitPoint = Vec3{1};
  info.mFrom = isOwn ? LocalName() : ownerName;
  info.mWeapon = WeaponName;
  info.mWeaponType = WeaponType;
  info.mWeaponID = WeaponID;
  info.mWeaponRarity = WeaponRarity;
  info.mWeaponLevel = WeaponLevel;
  if (isOwn) info.mActor = Rooms::LocalPlayer();
  info.mFlash = isFlash;
  const bool isOther = isOwn && !health->isMine();
  // GetDamage stands first so that it runs for every victim. The conditions after it merely decide
  // whether this counts as a hit, which damage to oneself or a damage of 0 doesn't.
  return health->GetDamage(info) && isOther && info.mDamage > 0;
}

void kv_Blast::ApplyShake() {
  if (!isMyInRange()) return;
  // The avatar can be used without a null check, because isMyInRange has just found it.
  if (auto* const own = FindPhotonPlayer(Rooms::LocalPlayer())->Get<kv_PlayerDamageManager>())
    own->SendShake(kShake);
}

bool kv_Blast::isMyInRange() const {
  const SceneObject* const own = FindPhotonPlayer(Rooms::LocalPlayer());
  return own && Distance(own->Position(), Owner().Position()) <= explosionRadius;
}

Routine kv_Blast::Init() {
  Ref<SceneObject> shown;
  if (effect) shown = &Instantiate(*effect, Owner().Position(), Owner().Rotation());
  // With DisappearIn at 3, the emitters stop after 1.5 seconds, and particles already in the air
  // get another 1.5 seconds.
  co_await Seconds(DisappearIn / 2);
  for (const Ref<Particles>& emitter : mParticles) {
    if (emitter) emitter->StopEmitting();
  }
  co_await Seconds(DisappearIn / 2);
  Destroy(shown.Get());
  Destroy(&Owner());
}

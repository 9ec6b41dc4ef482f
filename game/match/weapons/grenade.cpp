#include "game/match/weapons/grenade.h"

#include "engine/base/text.h"
#include "engine/net/rate_limit.h"
#include "engine/physics/colliders.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/scatter.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kFirstTick = 1, kTick = 0.1f;  // seconds
constexpr float kSpin = 12;  // how much faster it spins after each second of flight, in radians per second
// The spin at the start, in radians per second. It isn't random, because it decides how a grenade bounces
// off, which must be the same in all games.
const Vec3 kThrowSpin{8, 3, 5};
// Maximum differences between two games for the same grenade.
constexpr float kSameGrenade = 5;    // metres
constexpr double kSameMoment = 0.5;  // seconds; launchers fire less often

// Limits how many grenades other games can create here: hundreds per second would block this one. The limit
// is well above what happens in 10 seconds of normal play. A launcher fires at most 13. All bots are counted
// together, and throw at most 28, because each has two per life.
bool MayShow(SceneObject& gun) {
  static RateLimit grenades(40, 10);
  const auto* const view = gun.Root().Get<NetworkView>();
  return grenades.Take(ToText(view ? view->OwnerId() : 0), Time::RealNow());
}

bool HasJustExploded(Vec3 place) {
  return std::ranges::any_of(FindAll<kv_Blast>(), [&](const kv_Blast* blast) {
    return blast->Age() < kSameMoment && Distance(blast->Owner().Position(), place) < kSameGrenade;
  });
}

}

void ShowGrenade(const Template& grenade, SceneObject& gun, Vec3 place, Quat turn,
                 kv_BulletInitSettings settings) {
  kv_Grenade* const shown = MayShow(gun) ? Instantiate(grenade, place, turn).Get<kv_Grenade>() : nullptr;
  if (!shown) return;
  settings.m_ownername = gun.Root().name;
  shown->SetUp(settings);
  // The thrower's figure may already be further ahead than in its own game.
  for (Collider* const part : gun.Root().GetAllBelow<Collider>()) {
    for (Collider* const own : shown->Owner().GetAllBelow<Collider>()) Physics::Ignore(*own, *part);
  }
}

void ExplodeShownGrenade(const std::string& thrower, Vec3 place) {
  kv_Grenade* nearest = nullptr;
  float distance = kSameGrenade;
  for (kv_Grenade* const one : FindAll<kv_Grenade>()) {
    const float off = Distance(one->Owner().Position(), place);
    if (off < distance && one->IsShownFor(thrower)) nearest = one, distance = off;
  }
  // Usually, the grenade has already exploded here by itself, and the nearest one is the thrower's next. Each
  // victim is reported separately, and those of barrels count as victims of grenades.
  if (!nearest || HasJustExploded(place)) return;
  nearest->Owner().SetPosition(place);
  nearest->Detonation();
}

bool kv_Grenade::IsShownFor(const std::string& thrower) const {
  return settings.isNetwork && settings.m_ownername == thrower;
}

void kv_Grenade::SetUp(const kv_BulletInitSettings& s) {
  settings = s;
  if (RigidBody* const body = Get<RigidBody>()) {
    body->SetVelocity(StartVelocity(Owner(), s));
    body->SetAngularVelocity(Owner().DirectionToWorld(kThrowSpin));
  }
  StartTimer("Counter", kFirstTick, kTick, &kv_Grenade::Counter);
}

void kv_Grenade::WhenStarted() {
  AudioSource* const source = Get<AudioSource>();
  if (!source || !BeepAudio) return;
  source->clip = BeepAudio;
  if (source->playsAtStart) source->Play();
}

// Changes the velocity directly: a torque would make such a light body turn thousands of times per second.
void kv_Grenade::EachPhysicsStep() {
  RigidBody* const body = isTimerEnabled ? nullptr : Get<RigidBody>();
  if (body) body->SetAngularVelocity(body->AngularVelocity() + kUp * (kSpin * Frame::kPhysicsStep));
}

void kv_Grenade::WhenTouched(const Contact& contact) {
  if (!OnHit || hasExploded || !contact.collider) return;
  const SceneObject& other = contact.collider->Owner();
  if (other.tag == "Projectile") return;
  Log::Write(other.name + " " + other.tag);
  if (other.tag == "Enemy" || other.tag == "Player") return;
  if (other.tag != "BodyPart" && other.tag != "LocalPlayer") {
    isTimerEnabled = true;
    return;
  }
  Explode(contact.point, Owner().Rotation());
  if (contact.body) contact.body->AddImpulse(Owner().Forward() * settings.m_ImpactForce);
}

void kv_Grenade::Counter() {
  if (!isTimerEnabled) return;
  TimeToExploit -= kTick;
  if (TimeToExploit <= kTick / 2) Detonation();  // adding up tenths isn't exact
}

void kv_Grenade::Detonation() {
  Explode(Owner().Position(), kNoTurn);
}

void kv_Grenade::Explode(Vec3 place, Quat rotation) {
  if (hasExploded) return;
  hasExploded = true;
  StopTimer("Counter");
  if (explosion) ConfigureBlast(Instantiate(*explosion, place, rotation));
  Destroy(&Owner());
}

void kv_Grenade::ConfigureBlast(SceneObject& blast) const {
  kv_Blast* const made = blast.Get<kv_Blast>();
  if (!made) return;
  made->isNetwork = settings.isNetwork;
  made->ownerName = settings.m_ownername;
  made->WeaponID = settings.m_weapinID;
  made->WeaponName = settings.m_weaponname;
  made->WeaponType = settings.m_weapontype;
  made->WeaponRarity = settings.rarity;
  made->WeaponLevel = settings.upgradeLevel;
  made->explosionDamage = settings.m_damage;
  made->explosionRadius = settings.m_range;
  made->isFlash = flash;
  made->direction = settings.m_position;
}

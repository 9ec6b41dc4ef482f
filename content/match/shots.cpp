// Everything that weapons fire, throw and leave behind.
#include "content/content_file.h"
#include "content/match/avatars.h"
#include "content/match/weapons.h"
#include "content/models/guns.h"
#include "content/models/model_book.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/effects.h"
#include "engine/picture/light.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/grenade.h"

namespace {

constexpr float kStreakWidth = 0.06f;
// Strong friction: thrown objects stop near the place where they land.
constexpr float kGrip = 4, kRollingGrip = 0.3f;
constexpr float kShellMass = 0.02f;  // kilograms
constexpr Vec3 kShellSize{0.015f, 0.015f, 0.04f};
constexpr float kBlastFullUpTo = 12;                     // full volume up to this distance, in metres
constexpr float kBarrelDamage = 120, kBarrelRadius = 5;  // damage at the middle of the explosion; metres
constexpr int kFragGrenade = 3;                          // its GunID in the catalogue

std::shared_ptr<Template> Effect(const std::string& name) {
  return Resources::Load<Template>("Effects/" + name);
}
std::shared_ptr<AudioClip> Sound(const std::string& path) {
  return Resources::Load<AudioClip>("Sounds/" + path);
}

// Copies the common values of all bullets. They are parsed only once, because hundreds of bullets are created
// per minute.
void ReadShared(kv_Bullet& bullet) {
  bullet.WithFields([&bullet](auto&... field) {
    static std::optional<std::tuple<std::remove_reference_t<decltype(field)>...>> shared;
    if (shared) {
      std::tie(field...) = *shared;
    } else {
      ModelBook::Shared().Find("bullets", "All")->get_to(bullet);
      shared.emplace(field...);
    }
  });
}

kv_Bullet& AddBullet(SceneObject& root) {
  auto& bullet = root.Add<kv_Bullet>();
  ReadShared(bullet);
  // Bodies of the dead don't stop bullets.
  bullet.layerMask = kCastLayers & ~LayerBit(Physics::Layer("Fallen"));
  return bullet;
}

// Reads and checks the common values of bullets, so that mistakes in them stop the game at startup and not
// during a match.
void ReadFirst() {
  SceneObject& first = Create("First bullet");
  first.SetActive(false);
  const Json& record = ModelBook::Shared().At("bullets", "All");
  CheckPaths(record);
  json_binding::DemandKnown(record, AddBullet(first));
  DestroyNow(&first);
}

// Builds a bullet. It is so fast that only a streak of light is visible.
void BuildBullet(SceneObject& root, Color light) {
  AddBullet(root);
  auto& streak = root.Add<Line>();
  streak.width = kStreakWidth;
  streak.color = light;
  streak.glows = true;
}

void BuildShell(SceneObject& root, const std::string& look) {
  Instantiate(*Effect(look), &root);
  root.layer = Physics::Layer("Fallen");
  root.Add<RigidBody>().mass = kShellMass;
  root.Add<BoxCollider>().size = kShellSize;
}

kv_Grenade& AddExplosive(SceneObject& root, float radius, float mass) {
  root.tag = "Projectile";
  root.layer = Physics::Layer("Projectile");
  root.Add<SphereCollider>().radius = radius;
  auto& body = root.Add<RigidBody>();
  body.mass = mass;
  body.friction = kGrip;
  body.rollingFriction = kRollingGrip;
  AddSource(root);
  return root.Add<kv_Grenade>();
}

void BuildGrenade(SceneObject& root) {
  BuildGun(root, "Grenade");
  kv_Grenade& grenade = AddExplosive(root, 0.06f, 0.4f);
  grenade.TimeToExploit = 2;
  grenade.explosion = Resources::Load<Template>("Explosions/Grenade");
  grenade.BeepAudio = Sound("Weapons/fuse_loop");
  AudioSource& source = *root.Get<AudioSource>();
  source.loop = source.playsAtStart = true;
}

// Builds a ball of light with a tail. After landing, it glows until the first tick of its fuse.
void BuildBolt(SceneObject& root) {
  Instantiate(*Effect("Bolt"), &root);
  kv_Grenade& bolt = AddExplosive(root, 0.05f, 0.1f);
  bolt.TimeToExploit = 0;
  bolt.explosion = Resources::Load<Template>("Explosions/Bolt");
}

kv_Blast& AddExplosion(SceneObject& root, const char* effect, const char* clip = "Explosions/grenade") {
  auto& sound = AddSource(root);
  sound.fullUpTo = kBlastFullUpTo;
  sound.clip = Sound(clip);
  sound.playsAtStart = true;
  auto& blast = root.Add<kv_Blast>();
  blast.effect = Effect(effect);
  return blast;
}

// The explosion counts as a grenade thrown by the player who shot the barrel, so that they get the credit for
// its victims.
void BuildBarrelExplosion(SceneObject& root) {
  kv_Blast& blast = AddExplosion(root, "Explosion", "Explosions/barrel");
  blast.explosionDamage = kBarrelDamage;
  blast.explosionRadius = kBarrelRadius;
  blast.WeaponID = kFragGrenade;
  blast.WeaponName = "image_grenade";
  blast.WeaponType = "Launcher";
}

}

void RegisterShots() {
  const ModelBook& book = ModelBook::Shared();
  Within(book.PlaceOf("bullets", "All"), ReadFirst);
  for (const auto& [name, universe] : book.All("universes").items()) {
    const Color light = ColorOf(universe.at("light").get<std::string>());
    Template::Register("Bullets/" + name, [light](SceneObject& root) { BuildBullet(root, light); });
  }
  Template::Register("Bullets/Blade", [](SceneObject& root) { AddBullet(root).isKnifeBullet = true; });
  for (const char* name : {"Pistol", "Rifle", "Shotgun"}) {
    const std::string look = std::string("Shell") + name;
    Template::Register(std::string("Shells/") + name, [look](SceneObject& root) { BuildShell(root, look); });
  }
  Template::Register("Explosions/Grenade", [](SceneObject& root) { AddExplosion(root, "Explosion"); });
  Template::Register("Explosions/Bolt", [](SceneObject& root) { AddExplosion(root, "BoltBurst"); });
  Template::Register("Explosions/Barrel", BuildBarrelExplosion);
  Template::Register("Launched/Grenade", BuildGrenade);
  Template::Register("Launched/Bolt", BuildBolt);
  Template::Register("Sounds/Impact", [](SceneObject& root) { AddSource(root, "Impacts"); });
}

/*
 * Builds the kits that players pick up, the flare that calls for one, and the crate and landing
 * effect that go with it. RegisterKits ties each builder to a template path. AddKits runs once per
 * match, after the level is built: it lists and numbers the kits already in the scene, then sets
 * up the object in the sky that holds the "Kits/Drop" template. A drop in turn holds the templates
 * of the dropped kits and of the landing effect.
 */
#include "content/match/kits.h"

#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "content/match/view_ids.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/framework/scene/helpers/destroy_after.h"
#include "game/match/weapons/kits.h"
#include "game/match/weapons/supply_drops.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kHealth = 50;
constexpr int kClips = 2;
constexpr float kReach = 0.8f;  // radius in which players pick up a kit, in metres
constexpr Vec3 kKitSize{0.44f, 0.28f, 0.3f};
constexpr float kKitMass = 3;
constexpr float kFlareMass = 1, kFlareRadius = 0.05f;
constexpr Vec3 kSky{0, 30, 0};  // called kits start at this height
constexpr float kFall = 2;      // makes kits land within 1.5 seconds
constexpr float kDustTime = 2;  // seconds

std::shared_ptr<AudioClip> Sound(const std::string& name) {
  return Resources::Load<AudioClip>("Sounds/Kits/" + name);
}

// Adds a kit that falls to the ground, stays there and doesn't block anyone.
template <class K>
K& AddKit(SceneObject& root, const char* look, Kit::Kind kind) {
  Instantiate(TemplateAt(std::string("Props/") + look), &root);
  Instantiate(TemplateAt("Effects/KitGlow"), &root).SetLocalEulerAngles({-90, 0, 0});
  root.layer = Physics::Layer("Fallen");
  root.Add<RigidBody>().mass = kKitMass;
  auto& box = root.Add<BoxCollider>();
  box.size = kKitSize;
  // Lifts the box by half its height, 0.14 m, so that it spans 0 to 0.28 m and the kit's origin is
  // level with its underside.
  box.centre = {0, kKitSize.y / 2, 0};
  // The pick-up zone is a separate trigger because it is much wider than the solid box, which
  // extends at most 0.22 m to each side.
  auto& reach = root.AddChild("Reach").Add<SphereCollider>();
  reach.trigger = true;
  reach.radius = kReach;
  K& kit = root.Add<K>();
  kit.typekit = kind;
  return kit;
}

// The unit of m_amount depends on the kit: health here, clips in BuildAmmo.
void BuildMedKit(SceneObject& root, Kit::Kind kind) {
  AddKit<kv_MedicalKit>(root, "MedKit", kind).m_amount = kHealth;
}
void BuildAmmo(SceneObject& root, Kit::Kind kind) {
  auto& kit = AddKit<kv_AmmoKit>(root, "AmmoBox", kind);
  kit.m_amount = kClips;
  kit.PickSound = Sound("taken");
}

// Builds the flare that players throw to where they want a kit.
void BuildCall(SceneObject& root) {
  Instantiate(TemplateAt("Props/Flare"), &root);
  Instantiate(TemplateAt("Effects/FlareSmoke"), &root);
  root.layer = Physics::Layer("Fallen");
  root.Add<SphereCollider>().radius = kFlareRadius;
  auto& body = root.Add<RigidBody>();
  body.mass = kFlareMass;
  // Friction slows sliding, and rolling friction slows the spin. Without the latter, the round
  // flare could roll far from where it was thrown.
  body.friction = 2;
  body.rollingFriction = 0.3f;
  root.Add<kv_CallEventKit>();
}

void BuildLanding(SceneObject& root) {
  Instantiate(TemplateAt("Effects/Landing"), &root).SetLocalEulerAngles({-90, 0, 0});
  root.Add<DestroyAfter>().destroyAfter = kDustTime;
}

void BuildDrop(SceneObject& root) {
  Instantiate(TemplateAt("Props/Crate"), &root).SetLocalScale(Vec3(0.6f));
  Instantiate(TemplateAt("Effects/Drop"), &root).SetLocalEulerAngles({-90, 0, 0});
  auto& drop = root.Add<kv_AirInstance>();
  drop.MedKit = Resources::Load<Template>("Kits/DroppedMedKit");
  drop.AmmoKit = Resources::Load<Template>("Kits/DroppedAmmo");
  drop.ImpactEffect = Resources::Load<Template>("Kits/Landing");
  drop.ImpactSound = Sound("landing");
}

}

void RegisterKits() {
  // Placed and dropped kits share their builders and differ only in the kind, so a change to a
  // builder affects both.
  Template::Register("Kits/MedKit", [](SceneObject& root) { BuildMedKit(root, Kit::OfLevel); });
  Template::Register("Kits/Ammo", [](SceneObject& root) { BuildAmmo(root, Kit::OfLevel); });
  Template::Register("Kits/DroppedMedKit", [](SceneObject& root) { BuildMedKit(root, Kit::Dropped); });
  Template::Register("Kits/DroppedAmmo", [](SceneObject& root) { BuildAmmo(root, Kit::Dropped); });
  Template::Register("Kits/Landing", BuildLanding);
  Template::Register("Kits/Drop", BuildDrop);
  Template::Register("Kits/Call", BuildCall);
}

// Numbers the kits that the level's file places. They are in the same order in every player's game.
void AddKits(const MatchScene&) {
  SceneObject& keeper = Create("Kits");
  keeper.Add<NetworkView>().SetId(ViewIds::kKits);
  auto& manager = keeper.Add<kv_ItemManager>();
  for (const SceneObject* root : SceneRoots()) {
    for (Kit* const kit : root->GetAllBelow<Kit>(true)) {
      // The size is read before the kit is appended, so the number equals the kit's index in
      // levelKits: the first kit gets 0, the second 1. Reordering the list later would break this.
      kit->m_id = static_cast<int>(manager.levelKits.size());
      kit->m_manager = &manager;
      manager.levelKits.emplace_back(&kit->Owner());
    }
  }

  SceneObject& sky = Create("SupplyDrops");
  sky.SetPosition(kSky);
  sky.Add<NetworkView>().SetId(ViewIds::kSupplyDrops);
  auto& drops = sky.Add<kv_AirInstantiator>();
  drops.m_Instance = Resources::Load<Template>("Kits/Drop");
  drops.m_SpeedIntance = kFall;
  auto& source = AddSource(sky, "Signals");
  source.clip = Sound("coming");
  // Not spatial, so the signal is equally loud wherever the player stands, although its object is
  // 30 m up.
  source.spatial = false;
}

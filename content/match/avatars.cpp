#include "content/match/avatars.h"

#include "content/match/screen/screen.h"
#include "content/models/figures.h"
#include "engine/input/input.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/ui/look.h"
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/framework/scene/helpers/destroy_after.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/framework/texts/localization.h"
#include "game/match/arena/ladders.h"
#include "game/match/arena/scene_props.h"
#include "game/match/hud/mini_map.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/damage_indicator.h"
#include "game/match/player/delay_smooth.h"
#include "game/match/player/foot_steps.h"
#include "game/match/player/kill_cam.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"
#include "game/match/player/player_sync.h"
#include "game/match/player/ragdoll.h"
#include "game/match/player/slots.h"
#include "game/match/weapons/aimed_hands.h"
#include "game/match/weapons/gun_bob.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/supply_drops.h"
#include "game/match/weapons/trajectory_path.h"
#include "game/match/weapons/weapons_ui.h"
#include "services/rooms/network_view.h"

namespace {

// The pivot of a figure is 0.95 m above the ground, but the root of a standing player only 0.90 m.
constexpr float kBodyHeight = 0.05f;
constexpr float kEyes = 1.66f;  // height of a standing player's eyes above the ground
constexpr float kPush = 0.19f;  // moves a dead body by about two metres

// How far a landing moves the view and the aim, in degrees. Small enough to keep a target in the crosshair.
constexpr float kLandingDip = 1.2f, kLandingTwist = 0.4f;

constexpr float kHandsReach = 4;  // how far the camera for the player's own hands sees, in metres

constexpr Vec3 kThrowPoint{-0.2f, -0.15f, 0.7f};  // relative to the eyes
constexpr Vec3 kHitPoint{0, -0.22f, 0.9f};  // where dust appears when the player is hit; it is transparent
// Relative to the eyes, too: at the hand, so that no wall can be in between.
constexpr Vec3 kCallPoint{0.25f, -0.45f, 0.15f};
// It widens with distance, so that its end looks as wide as its beginning.
constexpr float kArcWidth = 0.015f, kArcWidening = 0.15f;
constexpr Color kArcColor{0.95f, 0.25f, 0.1f, 0.85f};  // visible in front of sand and snow

using Sounds = std::vector<std::shared_ptr<AudioClip>>;

Sounds LoadSounds(const std::string& name, int count) {
  Sounds sounds;
  for (int i = 1; i <= count; ++i)
    sounds.push_back(Resources::Load<AudioClip>("Sounds/" + name + "_" + std::to_string(i)));
  return sounds;
}

// Distributes the vertical aim over the figure: half of it bends the back, the rest the arms.
std::vector<kv_PlayerAnimator::BendingSegment> AimingChains() {
  std::vector<kv_PlayerAnimator::BendingSegment> chains(4);
  const auto set = [&](int index, const char* first, const char* last, float share) {
    chains[index].firstTransformName = first;
    chains[index].lastTransformName = last;
    chains[index].bendingMultiplier = share;
  };
  set(0, "Spine", "Chest", 0.5f);
  set(1, "Head", "Head", 0.6f);
  set(2, "RightUpperArm", "RightUpperArm", 1);
  set(3, "LeftUpperArm", "LeftUpperArm", 1);
  return chains;
}

// The view is turned, swayed and dipped by one object each, nested in this order. The camera is on the
// innermost one.
struct View {
  SceneObject& eyes;
  SceneObject& look;
  SceneObject& bob;
};

// Copies the field of view of the main camera, so that the player's hands disappear when looking through a
// scope.
class SameView : public Component {
 public:
  Ref<Camera> world;

 private:
  void AfterFrame() override { Get<Camera>()->fieldOfView = world->fieldOfView; }
};

// Renders the player's own hands last, so that they don't vanish inside nearby walls.
void AddWeaponCamera(SceneObject& bob, Camera& world) {
  const int layer = Physics::Layer("OwnHands");
  auto& hands = bob.AddChild("WeaponCamera").Add<Camera>();
  hands.nearDistance = world.nearDistance;
  hands.farDistance = kHandsReach;
  hands.order = world.order + 1;
  hands.layers = LayerBit(layer);
  world.layers &= ~hands.layers;
  hands.Owner().Add<SameView>().world = &world;
}

View AddView(SceneObject& avatar, kv_PlayerMovement& movement) {
  SceneObject& eyes = avatar.AddChild("Eyes");
  eyes.SetLocalPosition({0, movement.normalHeight, 0});
  SceneObject& look = eyes.AddChild("Look");
  SceneObject& sway = look.AddChild("Sway");
  auto& dip = sway.Add<kv_DelaySmooth>();
  dip.DownAmount = kLandingDip;
  dip.SliderAmount = kLandingTwist;
  SceneObject& bob = sway.AddChild("Bob");
  bob.tag = "MainCamera";
  auto& camera = bob.Add<Camera>();
  camera.nearDistance = 0.05f;
  bob.Add<RegistrationPlayerCamera>().MeinCamera = &camera;
  AddWeaponCamera(bob, camera);

  for (auto* part : {&avatar, &look}) {
    auto& turn = part->Add<kv_MouseLook>();
    turn.player = &movement;
    turn.axes = part == &avatar ? kv_MouseLook::RotationAxes::MouseX : kv_MouseLook::RotationAxes::MouseY;
  }
  movement.SuperJumpSound = Resources::Load<AudioClip>("Sounds/Bodies/second_jump");
  movement.BoostSource = &AddSource(eyes);
  movement.BoostSource->spatial = false;
  movement.BoostSource->loop = true;
  movement.cameraHolder = &eyes;
  movement.BobObject = &bob;
  // A fifth of a head's real movement. More causes motion sickness.
  movement.m_HeadBob.HorizontalBobRange = movement.m_HeadBob.VerticalBobRange = 0.066f;
  return {eyes, look, bob};
}

// Adds the curve that shows where a grenade will land. It begins next to the eyes, because the curve can't be
// seen from its own start.
TrajectoryPath& AddArc(SceneObject& bob) {
  SceneObject& arc = bob.AddChild("Trajectory");
  arc.SetLocalPosition(kThrowPoint);
  auto& line = arc.Add<Line>();
  line.width = kArcWidth;
  line.widening = kArcWidening;
  line.color = kArcColor;
  return arc.Add<TrajectoryPath>();
}

// Adds the hands and guns that players see of themselves.
kv_GunManager& AddHands(SceneObject& bob, kv_PlayerMovement& movement) {
  SceneObject& raised = bob.AddChild("Raised");
  SceneObject& holder = raised.AddChild("Holder");
  holder.layer = Physics::Layer("OwnHands");
  auto& sway = holder.Add<kv_GunBob>();
  sway.walkBobbingSpeed = 0.025f;  // matches the pace of the steps
  movement.GunBob = &sway;

  auto& guns = bob.Add<kv_GunManager>();
  guns.animatorContainer = &holder;
  auto& aimed = raised.Add<AimedHands>();
  aimed.guns = &guns;
  aimed.view = bob.Get<Camera>();
  guns.trajectoryPath = &AddArc(bob);
  auto& figures = bob.Add<kv_WeaponsUI>();
  figures.AmmoNormal = Look::kText;

  auto& calls = bob.Add<kv_InstanceEventKit>();
  calls.MedKitKey = Key::K;  // the H key is taken: it uses a medikit
  calls.MedKitMsn = Localization::GetValue("gp_med_kit", {});
  calls.AmmoKitMsn = Localization::GetValue("gp_ammo", {});
  calls.Kit = Resources::Load<Template>("Kits/Call");
  calls.InstancePoint = &bob.AddChild("CallPoint");
  calls.InstancePoint->SetLocalPosition(kCallPoint);
  calls.SpawnSound = Resources::Load<AudioClip>("Sounds/Weapons/throw");
  return guns;
}

void BuildPlayer(SceneObject& avatar) {
  avatar.layer = Physics::Layer("Movers");
  // First, because it decides which of the other components are enabled.
  auto& settings = avatar.Add<kv_PlayerSettings>();
  auto& view = avatar.Add<NetworkView>();
  auto& mover = avatar.Add<CharacterMover>();
  auto& movement = avatar.Add<kv_PlayerMovement>();
  auto& damage = avatar.Add<kv_PlayerDamageManager>();
  auto& sync = avatar.Add<kv_PlayerSync>();
  auto& storage = avatar.Add<PlayerSettingsStorage>();
  storage.loginNeeded = false;  // players in a match are already signed in
  auto& slots = avatar.Add<Slots>();
  auto& armor = avatar.Add<Armor>();
  auto& indicator = avatar.Add<kv_DamageIndicator>();
  indicator.target = &avatar;
  indicator.itemPrefab = Resources::Load<Template>("DamageMark");
  avatar.Add<MiniMapMarker>();
  AddSource(avatar);
  AddSteps(avatar);

  const View eyes = AddView(avatar, movement);
  avatar.Add<kv_LadderPlayer>().m_maincamera = &eyes.bob;
  kv_GunManager& guns = AddHands(eyes.bob, movement);
  const AvatarBody body = AddAvatarBody(avatar);
  body.look.localModelContainer = guns.animatorContainer;

  slots.playerSettingsStorage = armor.playerSettingsStorage = body.look.playerSettingsStorage = &storage;
  settings.body = &body.hitBoxes;
  settings.ownObjects = {&eyes.eyes};
  settings.ownComponents = {&storage, &slots, &armor};

  view.observed = &sync;
  sync.HeatTarget = &eyes.bob.AddChild("HeatTarget");
  sync.HeatTarget->SetLocalPosition({0, 0, kv_PlayerSync::kAimDistance});
  sync.customization = &body.look;
  sync.m_PlayerAnimation = &body.animator;
  sync.gunManager = &guns;
  body.animator.mTarget = sync.HeatTarget;

  guns.settingsStorage = &storage;
  guns.slots = &slots;
  guns.playerSync = &sync;
  guns.customization = &body.look;

  damage.mBodyManager = &body.hitBoxes;
  damage.slots = &slots;
  damage.armor = &armor;
  damage.DecalScript = &body.marks;
  damage.m_charactercontroller = &mover;
  damage.m_Ragdoll = Resources::Load<Template>("Ragdoll");
  damage.MedKitSound = Resources::Load<AudioClip>("Sounds/Bodies/heal");
  damage.m_damageEffect = Resources::Load<Template>("Effects/HitOnSelf");
  damage.damageEffectTransform = &eyes.bob.AddChild("HitPoint");
  damage.damageEffectTransform->SetLocalPosition(kHitPoint);
  damage.HitsSound = LoadSounds("Bodies/hurt", 3);
}

}

AudioSource& AddSource(SceneObject& object, const std::string& group) {
  auto& source = object.Add<AudioSource>();
  source.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group(group);
  return source;
}

AvatarBody AddAvatarBody(SceneObject& avatar) {
  SceneObject& object = avatar.AddChild("Body");
  object.SetLocalPosition({0, kBodyHeight, 0});
  auto& look = object.Add<Customization>();
  auto& hitBoxes = object.Add<kv_BodyPartManager>();
  auto& animator = object.Add<kv_PlayerAnimator>();
  auto& marks = object.Add<SkinnedMeshManager>();
  object.Add<kv_MiniMapItem>();

  look.networkModelContainer = animator.networkTransform = &object;
  look.hairGradient = look.beardGradient = HairTones();
  look.skinnedMeshManager = &marks;
  marks.transformObj = &avatar;
  marks.BoneLayer = static_cast<int>(LayerBit(Physics::Layer("HitBox")));
  hitBoxes.playerAnimator = &animator;
  hitBoxes.customization = animator.customization = &look;
  hitBoxes.m_ForceFactor = kPush;
  animator.segments = AimingChains();
  return {look, hitBoxes, animator, marks};
}

void AddSteps(SceneObject& avatar) {
  auto& steps = avatar.Add<kv_FootSteps>();
  steps.FootStepPosition = &avatar.AddChild("Feet");
  steps.FootStepPosition->SetLocalPosition({0, -kv_PlayerMovement::kRootHeight, 0});
  steps.m_dirtSounds = LoadSounds("Steps/ground", 3);
  steps.m_concreteSounds = LoadSounds("Steps/concrete", 3);
  steps.m_WoodSounds = LoadSounds("Steps/wood", 3);
  steps.m_MetalSounds = LoadSounds("Steps/metal", 3);
  steps.m_WaterSounds = LoadSounds("Steps/water", 3);
}

// The dead body is moved to this object without its manager of burn effects. This adds its parts to the
// manager here, and starts the effect.
class Remains : public Component {
 private:
  void WhenStarted() override {
    auto& manager = *Get<SkinnedMeshManager>();
    for (PerRendererData* data : Owner().GetAllBelow<PerRendererData>())
      manager.AddSkinnedMeshes(*data->Get<SkinnedRenderer>(), data, 0);
    manager.SetIsDead(true);
  }
};

// Builds the object that replaces the player after death. The player's body is moved here.
void BuildRagdoll(SceneObject& root) {
  auto& ragdoll = root.Add<kv_Ragdoll>();
  ragdoll.m_ForceFactor = kPush;
  root.Add<DestroyAfter>().destroyAfter = 7;
  root.Add<SkinnedMeshManager>();
  root.Add<Remains>();
  SceneObject& camera = root.AddChild("KillCamera");
  camera.tag = "MainCamera";
  camera.SetLocalPosition({0, kEyes, 0});
  camera.Add<Camera>().nearDistance = 0.05f;
  auto& view = camera.Add<kv_KillCam>();
  view.SetEnabled(false);
  ragdoll.KillCamera = &camera;
  ragdoll.KillCamScript = &view;
}

void RegisterAvatars() {
  Template::Register("Ragdoll", BuildRagdoll);  // first, because the avatars load it
  Template::Register("DamageMark", BuildDamageMark);
  Template::Register("Player_Team_1", BuildPlayer);
  Template::Register("Player_Team_2", BuildPlayer);
}

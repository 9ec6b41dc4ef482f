#include "content/match/weapons.h"

#include "content/content_file.h"
#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "content/models/gun_moves.h"
#include "content/models/guns.h"
#include "content/models/model_book.h"
#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/effects.h"
#include "engine/picture/light.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/look.h"
#include "engine/ui/widgets.h"
#include "game/match/hud/gauges.h"
#include "game/match/player/player_names.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/network_gun.h"
#include "game/match/weapons/sniper_scope.h"
#include "game/match/weapons/sync_weapon.h"

namespace {

using Hand = DoubleGunHelper::Hand;
using Type = kv_Gun::weaponType;

constexpr float kFlashRange = 6, kFlashBrightness = 0.6f;  // metres; share of full brightness
constexpr Vec3 kEjectPoint{0.03f, 0.05f, 0.02f};           // next to the breechblock
constexpr Vec3 kEjectTurn{-25, 80, 0};                     // to the right and slightly upwards, in degrees
constexpr float kSnapTime = 0.14f, kSnapAngle = 14, kSlideWay = 0.045f;  // seconds, degrees, metres
constexpr float kPartMass = 0.5f;                                        // kilograms
constexpr float kThinnest = 0.03f;  // smallest size of a fallen gun part in any direction, in metres
// In units of the scope's canvas, which is 540 high.
constexpr float kScopeSide = 540, kCrossLength = 480, kCrossWidth = 1;
constexpr float kScopeRim = 8;   // the picture's outermost units are black
constexpr float kAround = 4000;  // width of the black areas around it: enough for windows of any shape
constexpr int kBelowScreen = -1;
// Distance between a gun's highest point and the line of sight, in metres.
constexpr float kClearance = 0.01f;
// Shots and steps are at full volume up to these distances, in metres: they tell players where others are.
constexpr float kShotsFullUpTo = 8, kStepsFullUpTo = 6;

// A weapon from the catalogue, with the values of its kind.
struct Weapon {
  std::string model, universe;
  Type type = Type::Machinegun;
  int gunId = 0;
  float fireRate = 1;
  Json values;  // the fields of its kv_Gun, and how it is held

  std::string Hold() const { return values.at("hold"); }
  std::string BotHold() const { return values.value("botHold", Hold()); }
  // How figures in menus hold the weapon: long ones are held low, so that the chest stays visible.
  std::string ShownHold() const {
    const std::string hold = Hold();
    if (hold == "Staff") return "StaffShown";
    return hold == "Pair" || hold == "Blade" || hold == "Grenade" ? hold : "RifleShown";
  }
  bool FitsTheLeftHand() const { return Hold() == "Staff"; }  // no other weapon is held in the left hand
  bool Flashes() const { return type != Type::Knife && Hold() != "Grenade"; }
  bool HasSights() const { return Flashes() && type != Type::Sniper; }  // snipers use their scope instead
  // The bullet or grenade that other players see. Strikes with a blade have none: their invisible bullets
  // would leave marks on the far side of the level.
  std::shared_ptr<Template> Shown() const {
    if (type == Type::Knife) return nullptr;
    return Resources::Load<Template>(values.at(type == Type::Launcher ? "grenade" : "bullet"));
  }
  Color LightColor() const {
    return ColorOf(ModelBook::Shared().Find("universes", universe)->at("light").get<std::string>());
  }
};

// Makes a gun snap up when it fires. Pairs of guns need this, because their hands fire in turn, and a clip
// always moves both arms.
class Snap : public Component {
 public:
  Ref<SceneObject> breechblock;
  void Begin() {
    age_ = 0;
    SetEnabled(true);
  }

 protected:
  void AfterFrame() override {
    age_ += Time::FrameTime();
    const float left = 1 - Clamp01(age_ / kSnapTime), share = left * left;
    Owner().SetLocalRotation(Euler(-kSnapAngle * share, 0, 0));
    if (breechblock) breechblock->SetLocalPosition({0, 0, -kSlideWay * share});
    if (left <= 0) SetEnabled(false);
  }

 private:
  float age_ = kSnapTime;
};

// Starts the effects of a shot whenever the muzzle flash is activated. The smoke continues after the flash.
class Shot : public Component {
 public:
  Ref<Particles> smoke;
  Ref<Snap> snap;

 protected:
  void WhenEnabled() override {
    smoke->Play();
    if (snap) snap->Begin();
  }
};

// Firing a launcher doesn't animate the player's arms. This plays the animations of the staff.
class StaffMoves : public Component {
 protected:
  void EachFrame() override {
    const kv_Gun& gun = *Get<kv_Gun>();
    Follow(gun, gun.grenadeFired, launches_, "Fire");
    Follow(gun, gun.isReloading, reloads_, "Reload");
  }

 private:
  static void Follow(const kv_Gun& gun, bool now, bool& before, const char* move) {
    const bool begins = !std::exchange(before, now) && now;
    if (begins && gun.Animat) gun.Animat->Play(move, gun.Animat->Layer("UpBodyLayer"), 0);
  }

  bool launches_ = false, reloads_ = false;
};

struct Flash {
  Ref<Renderer> star;
  Ref<Light> light;
};

// Adds the flash at the muzzle. Its light shines whenever it is shown, except that of the player's own gun,
// which depends on the picture quality.
Flash AddFlash(SceneObject& piece, const Weapon& weapon, bool isOwn) {
  if (!weapon.Flashes()) return {};
  SceneObject& muzzle = *piece.FindChild("muzzle");
  SceneObject& smoke = Instantiate(TemplateAt("Effects/MuzzleSmoke"), &muzzle);
  SceneObject& flash = Instantiate(TemplateAt("Effects/MuzzleFlash"), &muzzle);
  flash.name = "flash";
  flash.SetActive(false);
  auto& shot = flash.Add<Shot>();
  shot.smoke = smoke.GetBelow<Particles>(true);
  if (weapon.type == Type::Pistol) {
    shot.snap = &piece.Add<Snap>();
    shot.snap->breechblock = piece.FindChild("breechblock");
  }
  auto& star = *flash.Get<Renderer>();
  star.values.SetColor("_Color", weapon.LightColor());
  auto& light = flash.Add<Light>();
  light.color = weapon.LightColor();
  light.range = kFlashRange;
  light.intensity = kFlashBrightness;
  light.SetEnabled(!isOwn);
  return {&star, &light};
}

SceneObject& AddEjectPoint(SceneObject& piece) {
  SceneObject& point = piece.AddChild("eject");
  point.SetLocalPose(kEjectPoint, Euler(kEjectTurn));
  return point;
}

// The black areas around the scope's picture. Once it is opaque, they overlap its black rim: otherwise, lines
// of light could be seen between them where an edge is in the middle of a pixel. While it fades, an overlap
// would be visible as a dark line.
class ScopeSurroundings : public Component {
 public:
  void Add(const char* name, Vec2 inwards, const Place& place) {
    auto& area = Get<Image>()->Child<Image>(name);
    area.tint = Color::Black;
    area.place = place;
    area.catchesPointer = false;
    areas_.emplace_back(&area, inwards);
  }

 private:
  static constexpr float kOpaque = 0.97f;
  void AfterFrame() override {
    const float overlap = Get<CanvasGroup>()->opacity > kOpaque ? kScopeRim : 0;
    for (const auto& [area, inwards] : areas_) area->place.position = inwards * overlap;
  }
  std::vector<std::pair<Ref<Image>, Vec2>> areas_;
};

// Adds the view through the scope: a round picture, with black around it. It is part of the gun, because the
// match's screen isn't available to templates.
void AddScope(kv_Gun& gun) {
  auto& canvas = gun.Owner().AddChild("Scope").Add<Canvas>();
  canvas.SetReference({kScopeSide * 16 / 9, kScopeSide});
  canvas.order = kBelowScreen;
  auto& picture = canvas.Child<Image>("Picture");
  picture.place = {Anchor::Center, {0, 0}, {kScopeSide, kScopeSide}};
  picture.catchesPointer = false;
  picture.With<CanvasGroup>().opacity = 0;
  auto& around = picture.With<ScopeSurroundings>();
  around.Add("Left", {1, 0}, {{0, 0}, {0, 1}, {1, 0.5f}, {0, 0}, {kAround, 2 * kAround}});
  around.Add("Right", {-1, 0}, {{1, 0}, {1, 1}, {0, 0.5f}, {0, 0}, {kAround, 2 * kAround}});
  around.Add("Above", {0, -1}, {{0, 1}, {1, 1}, {0.5f, 0}, {0, 0}, {0, kAround}});
  around.Add("Below", {0, 1}, {{0, 0}, {1, 0}, {0.5f, 1}, {0, 0}, {0, kAround}});
  for (const auto& [name, size] :
       {std::pair("Across", Vec2(kCrossLength, kCrossWidth)), {"Upright", Vec2(kCrossWidth, kCrossLength)}}) {
    auto& line = picture.Child<Image>(name);
    line.tint = Color::Black;
    line.place = {Anchor::Center, {0, 0}, size};
    line.catchesPointer = false;
  }
  auto& range = picture.Child<Text>("Range");
  range.place = {Anchor::Center, {80, -60}, {48, 20}};
  range.size = 17;
  range.color = Look::kText;
  // The distance has a shadow instead of a plate, which would hide players behind it.
  range.shadow = Color::Black.WithAlpha(0.8f);

  auto& scope = gun.Owner().Add<kv_SniperScope>();
  scope.Scope = Resources::Load<Sprite>("Textures/GUI/Sprites/scope");
  scope.ScopeImage = &picture;
  // OnScopeDisable stays empty: zooming in already moves both the gun and the hands out of view.
}

// Adds one of the two guns of a pair. They fire in turn.
void AddHand(kv_Gun& gun, SceneObject& piece, Hand hand, const Weapon& weapon) {
  auto& helper = piece.Add<DoubleGunHelper>();
  const Flash flash = AddFlash(piece, weapon, !gun.isAIGun);
  helper.hand = hand;
  helper.muzzleFlash = flash.star;
  helper.lightFlash = flash.light;
  helper.muzzlePoint = helper.mountPoint = piece.FindChild("muzzle");
  helper.ejectPoint = &AddEjectPoint(piece);
  gun.doubleGunHelpers[hand == Hand::Right ? 0 : 1] = &helper;
}

void AddParts(kv_Gun& gun, const Weapon& weapon) {
  SceneObject& root = gun.Owner();
  if (const GunHalves halves = HalvesOf(root)) {
    AddHand(gun, *halves.right, Hand::Right, weapon);
    AddHand(gun, *halves.left, Hand::Left, weapon);
    gun.R_GunBody = halves.right;
    gun.L_GunBody = halves.left;
    gun.L_GunBreechblock = halves.left->FindChild("breechblock");
    gun.L_GunMagazine = halves.left->FindChild("magazine");
    return gun.CheckGun();
  }
  const Flash flash = AddFlash(root, weapon, !gun.isAIGun);
  gun.muzzleFlash = flash.star;
  gun.lightFlash = flash.light;
  gun.muzzlePoint = gun.mountPoint = root.FindChild("muzzle");
  gun.ejectPoint = &AddEjectPoint(root);
  gun.R_GunBody = root.FindChild("body");
}

// Returns how far the line of sight is above the hand: at the height of the gun's sight, or just above the
// gun if it has none.
float SightOf(const std::string& model, const SceneObject& gun) {
  float top = 0;
  for (const MeshRenderer* part : gun.GetAllBelow<MeshRenderer>(true))
    top = std::max(top, part->mesh->Extent().Max().y);
  return ModelBook::Shared().Find("guns", model)->value("sight", top + kClearance);
}

void BuildWeapon(SceneObject& root, const Weapon& weapon, bool ofBot) {
  BuildGun(root, weapon.model);
  AddSource(root).fullUpTo = kShotsFullUpTo;
  root.Add<kv_SyncWeapon>();
  auto& gun = root.Add<kv_Gun>();
  gun.GunID = weapon.gunId;
  gun.isAIGun = ofBot;
  gun.localPlayer = !ofBot;
  weapon.values.get_to(gun);
  if (weapon.HasSights()) gun.AimPosition.y -= SightOf(weapon.model, root);
  gun.FireMSound = gun.FireFSound = gun.FireMonserSound = gun.FireSound;
  if (ofBot) gun.bullet = weapon.Shown();
  AddParts(gun, weapon);
  const SceneObject& first = gun.L_GunBody ? *gun.R_GunBody : root;
  gun.R_GunBreechblock = first.FindChild("breechblock");
  gun.R_GunMagazine = first.FindChild("magazine");

  if (weapon.Hold() == "Staff") {
    gun.OnAmmoLauncher = {gun.R_GunMagazine};  // the crystal
    if (!ofBot) root.Add<StaffMoves>();
  }
  if (gun.Is(Type::Sniper) && !ofBot) AddScope(gun);

  // Monsters' weapons only need the sounds of a strike: the figures have their own animations.
  if (ofBot && weapon.values.contains("ofMonsters")) {
    weapon.values["ofMonsters"].get_to(gun);
    gun.TakeSound = {};
    return;
  }
  gun.animControllerPreviewUI = GunMoves(weapon.ShownHold(), false, weapon.fireRate);
  gun.animController = GunMoves(ofBot ? weapon.BotHold() : weapon.Hold(), !ofBot, weapon.fireRate);
  gun.animControllerFemale = gun.animController;
  gun.animControllerPreviewUIFemale = gun.animControllerPreviewUI;
  if (!weapon.FitsTheLeftHand()) return;
  const auto played = GunMoves(weapon.Hold(), !ofBot, weapon.fireRate, true);
  const auto shown = GunMoves(weapon.ShownHold(), false, weapon.fireRate, true);
  gun.animControllers = {{played, shown, played, shown}};
}

// A part of the gun in a figure's hand. It falls to the ground when the figure dies.
void AddFallingPart(SceneObject& part, const MeshRenderer& shape, Hand hand) {
  auto& piece = part.Add<NetworkGunPart>();
  piece.hand = hand;
  if (shape.mesh->VertexCount() == 0) return;
  part.tag = "GunPart";
  part.layer = Physics::Layer("Fallen");
  auto& box = part.Add<BoxCollider>();
  box.centre = shape.mesh->Extent().centre;
  box.size = glm::max(shape.mesh->Extent().reach * 2.0f, Vec3(kThinnest));
  box.SetEnabled(false);
  auto& body = part.Add<RigidBody>();
  body.kinematic = true;
  body.mass = kPartMass;
  piece._bodyGun = &body;
  piece._bodyGunColl = &box;
}

Ref<SceneObject> AddPieces(SceneObject& piece, SceneObject& body, Hand hand, const Weapon& weapon) {
  AddFallingPart(body, *piece.FindChild("body")->Get<MeshRenderer>(), hand);
  for (const char* name : {"breechblock", "magazine"}) {
    SceneObject& part = *piece.FindChild(name);
    AddFallingPart(part, *part.Get<MeshRenderer>(), hand);
  }
  const Flash flash = AddFlash(piece, weapon, false);
  return flash.star ? &flash.star->Owner() : nullptr;
}

void BuildReplica(SceneObject& root, const Weapon& weapon) {
  BuildGun(root, weapon.model);
  AddSource(root).fullUpTo = kShotsFullUpTo;
  auto& replica = root.Add<kv_NetworkGun>();
  replica.WeaponID = weapon.gunId;
  replica.m_weaponType = weapon.type;
  replica.m_bullet = weapon.Shown();
  if (const GunHalves halves = HalvesOf(root)) {
    replica.m_muzzleFlash = AddPieces(*halves.right, *halves.right, Hand::Right, weapon);
    replica.m_secondMuzzleFlash = AddPieces(*halves.left, *halves.left, Hand::Left, weapon);
  } else {
    const Hand hand = weapon.Flashes() ? Hand::Right : Hand::Left;
    replica.m_muzzleFlash = AddPieces(root, *root.FindChild("body"), hand, weapon);
  }
  if (weapon.Hold() == "Staff") replica.DesactiveOnOffAmmo = root.FindChild("magazine")->Get<Renderer>();
  // Blades and grenades don't replace the gun, which continues to define the figure's posture.
  if (!weapon.Flashes()) return;
  replica.animController = replica.animControllerFemale = GunMoves(weapon.Hold(), false, weapon.fireRate);
  if (!weapon.FitsTheLeftHand()) return;
  const auto leftHanded = GunMoves(weapon.Hold(), false, weapon.fireRate, true);
  replica.animControllers = {{leftHanded, leftHanded}};
}

// Returns the values for a gun: those of all guns, then those of its kind, then its own exceptions. A star in
// a path is replaced with the universe.
Json ValuesOf(const std::string& model, const std::string& type, const std::string& universe) {
  const ModelBook& book = ModelBook::Shared();
  Json values = book.At("gunKinds", "All");
  values.update(book.At("gunKinds", type));
  if (const Json* exception = book.Find("gunExceptions", model)) values.update(*exception);
  return Json::parse(Replace(values.dump(), "/*", "/" + universe));
}

// Checks the values that a gun gets from its kind and its exceptions.
void CheckValues(Json values) {
  for (const char* name : {"hold", values["typeOfGun"] == "Launcher" ? "grenade" : "bullet"}) {
    if (!values.contains(name)) throw std::runtime_error("lacks the member " + std::string(name));
  }
  if (values.contains("ofMonsters")) ReadStrictly<GunTraits>(values["ofMonsters"]);
  for (const char* name : {"hold", "botHold"}) {
    if (values.contains(name)) ModelBook::Shared().At("holds", values[name]);
  }
  CheckPaths(values);
  for (const char* other : {"hold", "botHold", "ofMonsters"}) values.erase(other);
  ReadStrictly<GunTraits>(values);
}

void RegisterWeapon(const Json& record) {
  Weapon weapon;
  weapon.gunId = record.at("GunID");
  weapon.fireRate = record.at("FireRate");
  weapon.model = record.at("Template");
  const std::string start = Split(weapon.model, "_").front();
  weapon.universe = ModelBook::Shared().Find("universes", start) ? start : "KS";
  const auto typeName = record.at("Type").get<std::string>();
  weapon.values = ValuesOf(weapon.model, typeName, weapon.universe);
  weapon.values["typeOfGun"] = typeName;
  weapon.type = EnumFrom<Type>(typeName).value();
  Within(ModelBook::Shared().PlaceOf("gunKinds", typeName) + " for " + weapon.model,
         [&] { CheckValues(weapon.values); });
  Template::Register("Prefabs/Weapons/" + weapon.model,
                     [weapon](SceneObject& root) { BuildWeapon(root, weapon, false); });
  Template::Register("Prefabs/Weapons/AI/" + weapon.model,
                     [weapon](SceneObject& root) { BuildWeapon(root, weapon, true); });
  Template::Register("Prefabs/Weapons/Network/" + weapon.model,
                     [weapon](SceneObject& root) { BuildReplica(root, weapon); });
}

}

// Registers all weapons. The economy has already removed invalid ones from the file.
void RegisterWeapons() {
  RegisterShots();
  for (const Json& record : ReadContentFile("Configs/Weapons")) RegisterWeapon(record);
}

void AddWeapons(const MatchScene& match) {
  auto& crosshair = *match.root.Get<kv_Crosshair>();
  crosshair._crossRoot = match.screen.GetBelow<CrossHairController>(true);
  crosshair.playerNames = &match.screen.GetBelow<PlayerNames>(true)->Owner();
  auto& manager = *match.root.Get<kv_GameManager>();
  manager.FootStepSounds = std::make_shared<Template>(
      [](SceneObject& sound) { AddSource(sound, "Steps").fullUpTo = kStepsFullUpTo; });
  manager.BulletSounds = Resources::Load<Template>("Sounds/Impact");
}

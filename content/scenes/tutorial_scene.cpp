#include "content/match/match_scene.h"
#include "content/match/screen/guide.h"
#include "content/pieces.h"
#include "content/scenes/instructor.h"
#include "content/scenes/opening_film.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/deliberate.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/rules/afk_detect.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/match/tutorial/tutorial_pointers.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/destructible_object.h"

namespace {

constexpr float kTargetHeight = 1.3f;  // height of the target's middle above the ground, in metres
constexpr int kBelowScreen = -1;
constexpr Vec3 kClothPlace{-3.6f, 1.4f, 15.74f}, kClothSize{2.2f, 1.8f, 0.04f};
constexpr glm::ivec2 kThreads{22, 18};  // bullet holes can't be finer than these threads
constexpr float kMarkRadius = 0.09f;    // radius of bullet holes, in metres

std::string HowToShoot() {
  if (CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch)
    return "tutor_shoot_touch";
  return Input::WithGamepad() ? "tutor_shoot_pad" : "tutor_shoot_keys";
}

// Reports the player's input to the tutorial's director, regardless of the device. When the player hasn't
// moved or looked around for a while, the help appears again.
class PlayersHands : public Component {
 public:
  Ref<CutScene_Tutor> director;

 protected:
  void WhenEnabled() override { CrossPlatformInputManager::updateTouchPad.Hear(this, &PlayersHands::Look); }

  void EachFrame() override {
    Continue();
    director->Part2_Source.CurTopHint = HowToShoot();
    const bool walks = CrossPlatformInputManager::GetAxisRaw("Horizontal") != 0 ||
                       CrossPlatformInputManager::GetAxisRaw("Vertical") != 0;
    if (walks) Use(walking_, &CutScene_Tutor::MoveHelp);
    Rest(walking_, &CutScene_Tutor::MoveHelp);
    Rest(looking_, &CutScene_Tutor::RotationHelp);
  }

 private:
  static constexpr float kPatience = 5;  // seconds without input until the help appears
  using Report = void (CutScene_Tutor::*)(bool shown);

  // Any key, button or touch ends the film. The next one closes the first page, unless it follows so soon
  // that it was also meant for the film. Alt doesn't count: Alt+Tab switches to another window.
  void Continue() {
    const bool isFilm = director->KSZone->Owner().ActiveSelf();
    if (isFilm) presses_.Begin();  // it may also end by itself
    const bool isAlt = Input::Held(Key::LeftAlt) || Input::Held(Key::RightAlt);
    const bool wasHeld = std::exchange(isHeld_, Input::AnyHeld() && !isAlt);
    if (wasHeld || !isHeld_) return;
    if (isFilm) return director->OnFinishIntro();
    presses_.HasEnded() ? director->HideDivice() : presses_.Prolong();
  }
  void Look() { Use(looking_, &CutScene_Tutor::RotationHelp); }
  void Use(float& left, Report report) {
    if (std::exchange(left, kPatience) <= 0) (director.Get()->*report)(false);
  }
  void Rest(float& left, Report report) {
    if (left <= 0) return;
    left -= Time::FrameTime();
    if (left <= 0) (director.Get()->*report)(true);
  }

  bool isHeld_ = true;               // at first, the player may still hold what has opened the scene
  PressSeries presses_;              // meant for the film
  float walking_ = 0, looking_ = 0;  // seconds until this input counts as finished
};

// Sets up a match without opponents. The player enters it when the film has ended.
void SetUpMatch(const MatchScene& match) {
  match.root.Get<kv_GameManager>()->IsTutor = true;
  match.root.Get<kv_AFKDectect>()->SetEnabled(false);
  auto& menu = *match.root.Get<kv_RoomMenu>();
  menu.loadingMatch = nullptr;
  menu.deployAfter = 0;
  menu.AllowSpawnPlayer = false;
  menu.RotateCamera = false;  // the film moves it
  if (const auto& button = menu.GamePlayHUD->View().PauseButton) button->Name = "Settings";
  // New players have no equipment to choose yet. The pause menu only has buttons for continuing, the settings
  // and leaving.
  const SceneObject& pause = *match.screen.FindChild("Pause");
  pause.FindChild("Title")->SetActive(false);
  DestroyNow(pause.FindChild("Loadouts"));
  // Put "Leave" below "Options". Next to it, it would cover the end of the hint.
  const Place& options = PlaceOf(*pause.FindChild("btnSettings"));
  PlaceOf(*pause.FindChild("btnLeave")).position = options.position - Vec2(0, options.size.y + Look::kGap);
  // There is nothing to lose by leaving.
  const SceneObject& card = *match.screen.GetBelow<PopupConfirmView>(true)->Owner().FindChild("Card");
  card.FindChild("Title")->Get<LocalizationTextUI>()->SetLocalizationKey("tutor_leave_title");
  card.FindChild("pause_leave_text")->Get<LocalizationTextUI>()->SetLocalizationKey("tutor_leave_text");
}

// Puts the controls on a separate canvas, so that they can be hidden on their own.
void AddControls(const MatchScene& match, CutScene_Tutor::part_Base_Source& source) {
  SceneObject& screen = Pieces::NewScreen("ControlsScreen");
  source.PlayerControlCamera = screen.Get<Canvas>();
  source.PlayerControlCamera->order = kBelowScreen;
  source.PlayerControlPanel = match.screen.FindChild("Controls");
  source.PlayerControlPanel->SetParent(&screen, Keep::LocalPose);
  source.PlayerControlJoystick_Left = source.PlayerControlPanel->GetBelow<TouchStick>(true);
  source.PlayerControlJoystick_Right = source.PlayerControlPanel->GetBelow<TouchPad>(true);
}

// Sets which parts of the match's interface appear together with the gun. Scores are never shown.
void LinkHud(const MatchScene& match, CutScene_Tutor::part_Base_Source& source) {
  SceneObject& crossHair = match.screen.GetBelow<CrossHairController>(true)->Owner();
  SceneObject& aim = crossHair.Parent()->AddChild("Aim");
  crossHair.SetParent(&aim, Keep::LocalPose);
  source.GameAIM = &aim;
  source.GameHUD_Weapons = match.screen.GetBelow<AmmoController>(true)->Owner().Parent();
  Ref<ResultsController>& results = match.root.Get<kv_RoomMenu>()->ResultsPanel;
  source.ResultPanel = &results->Owner();
  results = nullptr;
  source.Crosshair = match.root.Get<kv_Crosshair>();
}

SceneObject& AddTarget(const SceneObject& place) {
  const Vec3 middle = place.Position() + kUp * kTargetHeight;
  return Instantiate(TemplateAt("Props/ShootingTarget"), middle, place.Rotation());
}

void AddCourse(const PlacedLevel& level, CutScene_Tutor& director) {
  director.Part0_Source = {level.Path("Marker")->Children().front(), "tutor_look"};
  director.Part1_Source = {"tutor_walk"};
  const auto& targets = level.Path("Targets")->Children();
  director.Part2_Source = {HowToShoot(), &AddTarget(*targets[0]), &AddTarget(*targets[1])};
  SceneObject& ring = Instantiate(TemplateAt("Props/GuideRing"));
  Instantiate(TemplateAt("Effects/GuideGlow"), &ring).SetLocalEulerAngles({-90, 0, 0});
  director.Part_Source.BaseTargetGlow = &ring;
}

std::shared_ptr<Mesh> WeaveCloth() {
  const Vec2 thread = Vec2(kClothSize) / Vec2(kThreads);
  auto cloth = std::make_shared<Mesh>();
  for (int x = 0; x < kThreads.x; ++x) {
    for (int y = 0; y < kThreads.y; ++y) {
      const Vec2 middle = thread * (Vec2(x, y) + 0.5f) - Vec2(kClothSize) / 2.0f;
      cloth->AddBox(Vec3(middle, 0), {thread, kClothSize.z});
    }
  }
  return cloth;
}

// Adds a cloth behind the first target. Bullets that miss the target leave holes in it.
void AddCloth(CutScene_Tutor::part_Base_Source& source) {
  SceneObject& cloth = Create("Cloth");
  cloth.SetPosition(kClothPlace);
  cloth.tag = "DestructibleObjectUnAutoTarget";
  cloth.layer = Physics::Layer("HitBox");
  cloth.Add<BoxCollider>().size = kClothSize;
  auto& marks = cloth.Add<SkinnedMeshManager>();
  marks.transformObj = &cloth;
  marks.BoneLayer = static_cast<int>(LayerBit(cloth.layer));
  marks.DecalDist = kMarkRadius;
  auto& banner = cloth.Add<DestructibleBanner>();
  banner.HitType = DestructibleObject::HitsType::Generic;
  banner.Target = &marks;

  SceneObject& picture = cloth.AddChild("Picture");
  auto& renderer = picture.Add<SkinnedRenderer>();
  renderer.SetMesh(WeaveCloth());
  renderer.SetMaterial(Resources::Load<Material>("Market/Carpet"));
  picture.Add<CharacterParts>().BonePartSource = {{&renderer, {&cloth}}};
  source.BannetDecal = &marks;
  source.BannetMesh = &renderer;
  source.BannetTatoo = &picture.Add<PerRendererData>();
}

}

void BuildTutorial() {
  const MatchScene match = BuildMatch("course");
  SetUpMatch(match);
  SceneObject& object = Create("Director");
  auto& director = object.Add<CutScene_Tutor>();
  director.gameManager = match.root.Get<kv_GameManager>();
  director.GUICamera = match.screen.Get<Canvas>();
  director.KSZone = &AddOpeningFilm(*director.gameManager->m_RoomCamera);
  director.EndTimeIntroClip = director.KSZone->length;
  director.MusicSource = &AddMusic("Sounds/Music/match", 0.25f);
  AddControls(match, director.Part_Source);
  LinkHud(match, director.Part_Source);
  AddGuide(match.screen, director.Part_Source);
  AddCourse(match.level, director);
  AddCloth(director.Part_Source);
  AddInstructor(match.level, director);
  object.Add<PlayersHands>().director = &director;
}

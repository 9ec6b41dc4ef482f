/*
 * Builds a practice yard from the "levels/yard" level, with test panels, a low beam, props, a jump
 * track and strolling figures added to it. BuildRange sets up the objects of a normal match and
 * then switches off what would disturb a lone player. From then on RangeVisit takes over: it opens
 * an offline room, and once the profile and the room are there, it turns on the room menu and
 * resumes play. The menu and the score display have to stay off until that moment.
 */
#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "content/match/place.h"
#include "content/match/screen/screen.h"
#include "content/match/view_ids.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "content/visit.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/level/path_follower.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/account/own.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/arena/movers.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_animator.h"
#include "game/match/rules/afk_detect.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/kill_feed.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/weapon_factory.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr Vec3 kEntrance{-13, 0.95f, -12};
constexpr float kYard = 17;  // half the width of the area in which figures walk, in metres

// A panel of each material stands next to the western wall, for testing how shots look and sound.
constexpr Vec3 kFirstPanel{-19, 1.1f, -8}, kPanelSize{0.2f, 2.2f, 1.8f};
// Measured between centres. The panels are 1.8 m wide along the wall, so 1.2 m stay free between
// them. The six centres run from z = -8 to z = 7.
constexpr float kBetweenPanels = 3;
constexpr std::array<std::pair<const char*, const char*>, 6> kSurfaces{{{"Wood", "Level/Planks"},
                                                                        {"Concrete", "Level/Concrete"},
                                                                        {"Metal", "Level/Steel"},
                                                                        {"oldMetal", "Level/Rust"},
                                                                        {"Glass", "Level/Glass"},
                                                                        {"", "Level/Grass"}}};
constexpr Key kNextWeapon = Key::N;

// Puts the next weapon of the catalogue into the loadout. Blades replace the current blade, and guns the
// current gun.
void TakeNextWeapon(kv_GunManager& guns) {
  // Keeps its value between calls, so repeated presses go through the whole catalogue and then
  // start again. A call without a loadout returns before the increment and skips no weapon.
  static std::size_t next = 0;
  const auto loadout = guns.CurrentLoadout();
  if (!loadout) return Log::Warning("There is no loadout to put a weapon into.");
  const auto catalogue = *WeaponFactory::GetGunSettings();
  // A MeleeTypeID of 0 or more marks a blade; guns have a negative one. That decides which slot of
  // the loadout gets the ID below.
  const GunInitSettings& weapon = *catalogue[next++ % catalogue.size()];
  (weapon.MeleeTypeID >= 0 ? loadout->Melee : loadout->PrimaryWeaponID) = weapon.GunID;
  Log::Write("In hand: " + weapon.GunName);
  // The loadout has to hold the new ID before this call. TakeCurrentWeapon comes last, once the
  // guns are loaded.
  guns.LoadGuns();
  guns.SetGunActivated(false);
  guns.TakeCurrentWeapon();
}

// Lets a single player enter the range.
class RangeVisit : public Visit {
 public:
  bool HasArrived() const override { return Get<kv_GameManager>()->OurPlayer != nullptr; }

 protected:
  void WhenStarted() override {
    PlayAlone(GameMode::FFA);
    Get<kv_GameManager>()->SetBotCanSpawn(false);
  }

  // Waits until both the profile and the room exist. The menu's own enabled state serves as the
  // flag: AddRoot leaves it off, and turning it on here keeps this block from running again in
  // later frames.
  void EachFrame() override {
    auto& menu = *Get<kv_RoomMenu>();
    if (!menu.Enabled() && Own::Profile() && Rooms::InRoom()) {
      menu.ResultsPanel->Owner().SetActive(true);  // activating it sets up the display for the room's mode
      menu.SetEnabled(true);
      // Stands in for the player's own tap on the button, so that play begins without one.
      CrossPlatformInputManager::Touch().Tap("resume");
    }
    const auto avatar = Get<kv_GameManager>()->OurPlayer;
    // There is no avatar before the player has spawned, so it is checked before the key.
    if (avatar && Input::InPlay::Pressed(kNextWeapon)) TakeNextWeapon(*avatar->GetBelow<kv_GunManager>());
  }
};

// Makes a figure walk from one random place to the next.
class Stroller : public Component {
 public:
  Ref<kv_PlayerAnimator> figure;

 protected:
  void EachFrame() override {
    auto& agent = *Get<NavAgent>();
    // A new target is chosen when the agent has no path, which includes the first frame. Both
    // coordinates lie between -17 and 17, whatever the figure's current place.
    if (!agent.HasPath()) {
      Random& dice = Random::Shared();
      agent.SetDestination({dice.Between(-kYard, kYard), 0, dice.Between(-kYard, kYard)});
    }
    // Passes on the agent's actual velocity, so that the animation fits the movement.
    figure->velocity = agent.Velocity();
  }
};

void AddStroller(const std::string& character, Vec3 place) {
  SceneObject& stroller = Create(character);
  stroller.SetPosition(place);
  auto& agent = stroller.Add<NavAgent>();
  // The agent moves along the ground, while the figure's pivot is above it. The height of `place`
  // therefore becomes the offset, such as 0.9 m.
  agent.baseOffset = place.y;
  const AvatarBody body = AddAvatarBody(stroller);
  const auto figure =
      Resources::Load<Template>("Prefabs/Character/" + character + "/p_" + character + "_Network");
  Instantiate(*figure, &body.animator.Owner());
  stroller.Add<Stroller>().figure = &body.animator;
}

// Adds a beam that players can only pass below while crouching.
void AddLowBeam(Level& level) {
  LevelBlock beam;
  beam.name = "Beam";
  beam.tag = "Wood";
  beam.material = "Level/Planks";
  beam.area = -1;
  // The beam is 0.3 m thick, so its underside is at 1.75 - 0.15 = 1.6 m. This height decides who
  // has to crouch.
  beam.at = {-17, 1.75f, -13};
  beam.size = {4, 0.3f, 2};
  level.blocks.push_back(beam);
  // Reuses the same block, so the posts keep the beam's tag, material and area. They are 1.6 m
  // high and end exactly at its underside. With centres 1.9 m from the middle, their outer sides
  // are flush with the beam's ends, and 3.6 m stay free between them.
  for (const float side : {-1.9f, 1.9f}) {
    beam.name = "Post";
    beam.at = {-17 + side, 0.8f, -13};
    beam.size = {0.2f, 1.6f, 2};
    level.blocks.push_back(beam);
  }
}

// Things that can be destroyed are behind the entrance. The moving platform is in the south-eastern corner.
const std::array<LevelObject, 7> kProps{{{{}, "Props/BreakableCrate", "", {-9, 0, -15}, 15},
                                         {{}, "Props/BreakableCrate", "", {-8, 0, -15.2f}, -20},
                                         {{}, "Props/BreakableCrate", "", {-8.5f, 0.7f, -15.1f}, 5},
                                         {{}, "Props/ExplodingBarrel", "", {-5, 0, -16}, 0},
                                         {{}, "Props/ExplodingBarrel", "", {-3, 0, -15}, 0},
                                         {{}, "Props/BreakablePane", "", {-12, 0, -17}, 0},
                                         {{}, "Props/Platform", "", {15, 0, -14}, 0}}};

// Adds a track that carries players from its start to its end.
void AddJumpTrack(SceneObject& path) {
  SceneObject& start = Create("JumpTrack");
  // Stays inactive until the follower and the ride know each other and the path, so that nothing
  // on it runs half set up.
  start.SetActive(false);
  // The path's first child marks the start, so a path needs at least one.
  start.SetPosition(path.Children().front()->Position());
  auto& zone = start.Add<BoxCollider>();
  // The zone notices players without blocking them.
  zone.trigger = true;
  zone.size = Vec3{1.5f};
  auto& follower = start.AddChild("Follower").Add<PathFollower>();
  follower.path = &path;
  auto& ride = start.Add<JumpMovements>();
  ride.trackRoot = &follower;
  ride.PointDrag = &follower.Owner();
  start.SetActive(true);
}

Level RangeLevel() {
  Level yard = ReadLevel(Resources::Load<TextResource>("levels/yard")->text, "levels/yard");
  // Leaves exactly one spawn, even if the level file has several or none. Its team, place and
  // direction are then overwritten.
  yard.spawns.resize(1);
  yard.spawns[0].team = "All";
  yard.spawns[0].at = kEntrance;
  yard.spawns[0].yaw = 40;
  Vec3 at = kFirstPanel;
  for (const auto& [tag, material] : kSurfaces) {
    LevelBlock& panel = yard.blocks.emplace_back();
    panel.name = "Panel";
    panel.tag = tag;
    panel.material = material;
    panel.at = at;
    panel.size = kPanelSize;
    panel.area = -1;
    at.z += kBetweenPanels;
  }
  AddLowBeam(yard);
  yard.objects.insert(yard.objects.end(), kProps.begin(), kProps.end());
  return yard;
}

// Adds the same root object as in matches, but without the clock, so that the time doesn't run out.
SceneObject& AddRoot() {
  SceneObject& root = Create("GameManager");
  root.Add<NetworkView>().SetId(ViewIds::kRoot);
  root.Add<kv_GameManager>();
  root.Add<kv_RoomMenu>().SetEnabled(false);  // until there is a room
  root.Add<kv_Crosshair>();
  root.Add<kv_KillFeed>();
  return root;
}

}

void BuildRange() {
  PlacedLevel level = BuildLevel(Create("Level"), RangeLevel(), "levels/yard");
  AddPlace(level);
  // Needs the built level, and has to come before the level is moved into `match` below.
  AddJumpTrack(*level.Path("JumpTrack"));
  const MatchScene match{AddRoot(), BuildMatchScreen(), std::move(level)};
  AddMatchFlow(match);
  auto& menu = *match.root.Get<kv_RoomMenu>();
  menu.loadingMatch = {};
  SceneObject& score = menu.ResultsPanel->Owner();
  // Without a match clock the countdowns have nothing to count, so they are hidden together with
  // their parents.
  for (const auto* clock : score.GetAllBelow<CountdownUpdater>(true))
    clock->Owner().Parent()->SetActive(false);
  // Activating this display sets it up for the room's mode, and there is no room yet. RangeVisit
  // activates it later.
  score.SetActive(false);
  // AddRoot doesn't add this component, so the line has to follow AddMatchFlow.
  match.root.Get<kv_AFKDectect>()->SetEnabled(false);
  AddWeapons(match);
  AddKits(match);
  // Belongs on the root, because it looks for the game manager and the room menu on its own
  // object.
  match.root.Add<RangeVisit>();
  AddStroller("Character_03", {-6, 0.9f, -10});
  AddStroller("Character_15", {-12, 0.9f, 4});
  AddStroller("Character_20", {5, 0.9f, 12});
}

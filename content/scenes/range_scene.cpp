#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "content/match/view_ids.h"
#include "content/match_ui/screen.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/backend/account/playfab_manager.h"
#include "game/match/event_handler.h"
#include "game/match/game_manager.h"
#include "game/match/player_properties.h"
#include "game/match/room_menu.h"
#include "game/match_ui/hud.h"
#include "game/match_ui/kill_feed.h"
#include "game/player/player_animator.h"
#include "game/scene/scene_controller.h"
#include "game/weapons/crosshair.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr Vec3 kEntrance{-13, 0.9f, -12};
constexpr float kYard = 17;  // metres from its middle to where people walk

// Signs in, opens a room without others, and puts the player into play, again after each death.
class RangeVisit : public Component {
 public:
  Ref<Camera> overview;  // until he is in play

 protected:
  void WhenStarted() override {
    Rooms::SetOffline(true);
    Rooms::Create(
        "Range",
        {.maximum = 1, .properties = {{PropiertiesKeys::GameModeKey, std::string("FFA")}}, .lobbyKeys = {}});
    PlayFabManager::Instance()->PlayFabLogin();  // without it LogIn does nothing
    PlayFabManager::Instance()->LogIn();
  }

  void EachFrame() override {
    const auto profile = PlayFabManager::Instance()->PlayerSettings();
    overview->Owner().SetActive(!avatar_);
    if (avatar_ || !profile || !Rooms::InRoom()) return;
    avatar_ = Rooms::Instantiate("Player_Team_1", kEntrance, Euler(0, 40, 0));
    Get<kv_GameManager>()->OurPlayer = avatar_;
    profile->updateNeeded = true;  // gives the avatar its look and its guns
    kv_EventHandler::PlayerLocalSpawnEvent("All");
  }

 private:
  Ref<SceneObject> avatar_;
};

// Walks about, from one place to the next.
class Stroller : public Component {
 public:
  Ref<kv_PlayerAnimator> figure;

 protected:
  void EachFrame() override {
    auto& agent = *Get<NavAgent>();
    if (!agent.HasPath()) {
      Random& dice = Random::Shared();
      agent.SetDestination({dice.Between(-kYard, kYard), 0, dice.Between(-kYard, kYard)});
    }
    figure->velocity = agent.Velocity();
  }
};

void AddStroller(const std::string& character, Vec3 place) {
  SceneObject& stroller = Create(character);
  stroller.SetPosition(place);
  auto& agent = stroller.Add<NavAgent>();
  agent.baseOffset = place.y;
  const AvatarBody body = AddAvatarBody(stroller);
  const auto figure =
      Resources::Load<Template>("Prefabs/Character/" + character + "/p_" + character + "_Network");
  Instantiate(*figure, &body.animator.Owner());
  stroller.Add<Stroller>().figure = &body.animator;
}

// As in every match, but without the round's clock, which ends rooms without others.
SceneObject& AddRoot() {
  SceneObject& root = Create("GameManager");
  root.Add<NetworkView>().SetId(ViewIds::kRoot);
  root.Add<kv_GameManager>();
  root.Add<kv_RoomMenu>().SetEnabled(false);
  root.Add<kv_Crosshair>();
  root.Add<kv_KillFeed>();
  return root;
}

}

void BuildRange() {
  Create("SceneController").Add<SceneController>();
  PlacedLevel level = BuildLevel(Create("Level"), "yard");
  const MatchScene match{AddRoot(), BuildMatchScreen(), std::move(level)};
  auto& menu = *match.root.Get<kv_RoomMenu>();
  menu.GamePlayHUD = match.screen.GetBelow<GamePlayHUDController>(true);
  menu.PlayerControls = match.screen.FindChild("Controls");
  for (SceneObject* page : match.screen.Children())
    page->SetActive(page->name == "Controls" || page->name == "HUD" || page->name == "FullscreenFX");
  AddWeapons(match);
  AddKits(match);

  match.root.Add<RangeVisit>().overview = &AddMainCamera({0, 14, -24}, {0, 0, 0});
  AddStroller("Character_03", {-6, 0.9f, -10});
  AddStroller("Character_15", {-12, 0.9f, 4});
  AddStroller("Character_20", {5, 0.9f, 12});
}

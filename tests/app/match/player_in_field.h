// A single player on open ground, with the complete screen of a match.
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "content/match/screen/screen.h"
#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/input_settings.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "services/rooms/client.h"
#include "tests/support/blocks.h"
#include "tests/support/world_test.h"

// Enters an offline room, logs in and loads a scene built in code, a block of ground with the
// complete match screen, then spawns one local player there. The constructor runs all of this, so
// a derived test starts with avatar and guns ready. BuildField fills the references of kv_RoomMenu
// and ComeToLife reads them, which is why the scene must be loaded first. Derived tests may call
// ComeToLife again after a death.
class PlayerInField : public WorldTest {
 protected:
  using Controls = CrossPlatformInputManager;

  explicit PlayerInField(Controls::Source source = Controls::Source::Hardware) {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Controls::SwitchTo(source);
    // With Hardware the argument is false, so assists are proposed for touch input only.
    InputSettings::ProposeAssists(source == Controls::Source::Touch);
    Rooms::SetOffline(true);
    Rooms::Create("field", {});
    Own::Login();  // creates the login object
    PlayFabManager::Instance()->LogIn();
    Scenes::Register("Field", BuildField);
    Scenes::Load("Field");
    Play(0.5f);
    ComeToLife();
  }

  void ComeToLife() {
    const auto& menu = *Find<kv_RoomMenu>();
    menu.PlayerControls->SetActive(true);
    menu.GamePlayHUD->Owner().SetActive(true);
    menu.PausePanel->Owner().SetActive(false);  // it opens a few seconds after a death
    // A second call replaces both avatar and guns, so references taken from the earlier player
    // must not be kept.
    avatar = Rooms::Instantiate("Player_Team_1", {0, 0.9f, 0}, kNoTurn);
    guns = avatar->GetBelow<kv_GunManager>();
    kv_EventHandler::PlayerLocalSpawnEvent("All");
    Own::Profile()->updateNeeded = true;
    Play(0.5f);
  }
  Ref<SceneObject> avatar;
  Ref<kv_GunManager> guns;

 private:
  static void BuildField() {
    // Centred at -0.5 with a height of 1, the block has its top at y = 0, 0.9 below the point
    // where the player is spawned.
    AddBlock({0, -0.5f, 0}, {200, 1, 200});
    SceneObject& root = Create("GameManager");
    root.Add<kv_GameManager>();
    auto& menu = root.Add<kv_RoomMenu>();
    menu.SetEnabled(false);  // it would lead from match to match
    SceneObject& screen = BuildMatchScreen();
    root.Add<kv_Crosshair>()._crossRoot = screen.GetBelow<CrossHairController>(true);
    menu.GamePlayHUD = screen.GetBelow<GamePlayHUDController>(true);
    menu.PlayerControls = screen.FindChild("Controls");
    menu.PausePanel = screen.GetBelow<PauseController>(true);
    for (SceneObject* page : screen.Children())
      page->SetActive(page->name == "Controls" || page->name == "HUD" || page->name == "FullscreenFX");
  }
};

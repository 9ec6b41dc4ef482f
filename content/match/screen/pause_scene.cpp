/*
 * Builds a scene for looking at the pause menu: a level with a fighter and a camera, and above it
 * the menu with its popups. A component on the screen starts a match for one player, waits for
 * profile and room, and then opens the menu.
 */
#include "content/match/screen/pause_scene.h"

#include "content/match/screen/pause.h"
#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "game/account/own.h"
#include "game/match/hud/pause_screen.h"
#include "services/rooms/client.h"

namespace {

// Opens the pause menu as soon as there are a player and a room.
class PauseVisit : public Component {
 public:
  Ref<PauseController> pause;

 protected:
  void WhenStarted() override { PlayAlone(GameMode::TDM); }
  void EachFrame() override {
    // An open menu is left alone; one that was closed opens again in the next frame.
    if (pause->Owner().ActiveSelf() || !Own::Profile() || !Rooms::InRoom()) return;
    pause->View().ToggleResumeButton(PauseView::BottomButton::Deploy);
    pause->Owner().SetActive(true);
    pause->View().SetDeployCountdown("17");
  }
};

}

void BuildPauseScene() {
  BuildLevel(Create("Level"), "yard");
  AddFighter("Character_02", "KS_Rifle_001", {-9, 0, -9}, 200);
  AddMainCamera({-16, 1.9f, -17.6f}, {-9, 1.2f, -7});
  SceneObject& screen = Pieces::NewScreen("UI");
  screen.Add<PauseVisit>().pause = &AddPause(screen);
  AddMatchPopups(screen);
}

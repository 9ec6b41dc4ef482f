// A match of the player's own: he chooses map and mode.
#pragma once

#include "game/match/game_modes.h"
#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"

class Image;
class LocalizationTextUI;
class MainSceneConnection;
class MapItem;
class NavButton;
class ScrollView;

// What the chosen mode is about. It changes in the middle of a motion, "Left" or "Right".
class OwnGameGameMode : public Component {
 public:
  Ref<SceneObject> GameModeInfoDM, GameModeInfoTDM;
  GameMode CurrentMode = GameMode::FFA;

  void OnUpdate();  // called by the motion

 protected:
  void WhenEnabled() override { OnUpdate(); }
};

class OwnGameView : public MenuPageView {
 public:
  Event<> OnBtnStartClickEvent, OnBtnPreviosClickEvent, OnBtnNextClickEvent;

  Ref<ScrollView> scrollRect;
  Ref<OwnGameGameMode> gameMode;
  Ref<NavButton> btnPrevios, btnNext;
  std::array<Ref<Image>, 2> paginator;          // a dot for each mode
  Ref<SceneObject> UnlockedState, LockedState;  // the way into the match, or from which level on it opens
  Ref<LocalizationTextUI> RequiredText, lobbyButtonLocTextUI;

  void UpdateGameModeView(GameMode mode);
  void Unlock(bool unlocked, int levelNeeded);

  void OnBtnStartClick() { OnBtnStartClickEvent.Raise(); }
  void OnBtnPreviosClick();
  void OnBtnNextClick();
};

class OwnGameController : public MenuPageController<OwnGameView> {
 public:
  // Set when the page is put together.
  Ref<MainSceneConnection> mainSceneConnection;
  int levelToUnlock = 2;
  Rows<MapItem> maps;

  void ApplyChanges();  // starts the match

 protected:
  void _OnEnable() override;

 private:
  void ShowMaps();
  Routine ScrollTo(Ref<SceneObject> tile);
  void OnItemClick(int map) { readyMapId = map; }
  void UpdateGameMode(GameMode mode);
  void OnPreviosGameModeBtn();
  void OnNextGameModeBtn() { UpdateGameMode(GameMode::TDM); }

  // Kept as long as the menu lives.
  int readyMapId = 0;
  GameMode currentMode = GameMode::FFA;
};

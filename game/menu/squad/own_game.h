// A match for which the player chooses the map and the mode.
#pragma once

#include "game/framework/rooms/game_modes.h"
#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"

class Image;
class LocalizationTextUI;
class MainSceneConnection;
class MapItem;
class NavButton;
class ScrollView;

// Describes the chosen mode. The "Left" and "Right" animations call OnUpdate halfway, when the text has to
// change.
class OwnGameGameMode : public Component {
 public:
  Ref<SceneObject> GameModeInfoDM, GameModeInfoTDM;
  GameMode CurrentMode = GameMode::FFA;

  void OnUpdate();

 protected:
  void WhenEnabled() override { OnUpdate(); }
};

class OwnGameView : public MenuPageView {
 public:
  Event<> OnBtnStartClickEvent, OnBtnPreviosClickEvent, OnBtnNextClickEvent;

  Ref<ScrollView> scrollRect;
  Ref<OwnGameGameMode> gameMode;
  Ref<NavButton> btnPrevios, btnNext;
  std::array<Ref<Image>, 2> paginator;          // one dot for each mode
  Ref<SceneObject> UnlockedState, LockedState;  // the start button, or the level that it requires
  Ref<LocalizationTextUI> RequiredText, lobbyButtonLocTextUI;

  void UpdateGameModeView(GameMode mode);
  void Unlock(bool unlocked, int levelNeeded);

  void OnBtnStartClick() { OnBtnStartClickEvent.Raise(); }
  void OnBtnPreviosClick();
  void OnBtnNextClick();
};

class OwnGameController : public MenuPageController<OwnGameView> {
 public:
  // Set when the menu is built.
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

  // Kept until the menu is destroyed.
  int readyMapId = 0;
  GameMode currentMode = GameMode::FFA;
};

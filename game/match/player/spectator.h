// The screen for dead players. Shows who killed them and how long they must wait. In matches against
// monsters, shows who they are watching.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class Button;
class GameplayTimer;
class Image;
class LocalizationTextUI;
class RarityView;
class Text;
class Texture;
class Widget;
class kv_RoomMenu;

class SpectatorView : public UIView {
 public:
  Event<> OnBtnSwitchClickEvent, OnBtnContinueClickEvent;
  Ref<Widget> Panels;  // the parent of everything that this screen displays
  Ref<Text> Score;     // the score of the displayed player
  // The buttons for switching and leaving; only in matches against monsters.
  Ref<SceneObject> bottomMenuButtons;
  Ref<SceneObject> leftPanelMenuButtonGO;  // shown in all other matches
  Ref<Image> greyscaleFX;                  // its material has the value "_Saturate"
  Ref<SceneObject> eliminatedGO, watchingGO;
  Ref<Button> switchButton;
  Ref<Text> KillerName, KillerLevel;
  Ref<Image> KillerIcon, fbImage;
  Ref<SceneObject> fbMask;
  Ref<LocalizationTextUI> LeagueName;
  Ref<Image> LeagueIcon, WeaponIcon;
  Ref<RarityView> WeaponRarity;
  Ref<Text> WeaponLevel;
  Ref<SceneObject> replayKitIndicator, careerGO, tournamentGO, suicideGO, playerGO;

  void OnBtnSwitchClick() { OnBtnSwitchClickEvent.Raise(); }
  void OnBtnContinueClick() { OnBtnContinueClickEvent.Raise(); }
};

class SpectatorController : public UIController<SpectatorView> {
 public:
  Ref<GameplayTimer> timer;  // counts down to the respawn; its parent is the frame around it

  void Show(float time, bool suicide);
  void Show(const std::string& killer, const std::string& weapon, int weaponRarity, int weaponLevel,
            float time, std::int64_t killerRating, int killerLevel, const std::string& killSign,
            const std::string& killSignColor, const std::string& avatarUrl);
  void UpdatePlayerInfo(const std::string& killer, const std::string& weapon, int weaponRarity,
                        int weaponLevel, std::int64_t killerRating, int killerLevel,
                        const std::string& killSign, const std::string& killSignColor,
                        const std::string& avatarUrl);
  void ChangeFollowInfo(const std::string& follow);  // shows the data of the player with this name
  void ShowSwitchButton(bool show);
  void Hide();
  void OnBtnContinueClick();
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& pic);

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void EachFrame() override;

 private:
  bool IsWatching() const;  // true in matches against monsters
  bool IsCovered() const;
  void SetSaturation(float value);
  void ShowPicture(const std::shared_ptr<Texture>& picture);
  void ShowScore();

  Ref<kv_RoomMenu> m_roomMenu;
  bool isTournament = false;
  std::string shownPlayer_, AvatarUrl;  // name, and address of the profile picture
  float saturate = 1;                   // colour saturation of the scene
  int shownScore_ = 0;
};

// What the dead see: who killed them and how long they wait; against the monsters, whom they watch.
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
  Ref<Widget> Panels;                      // all of it
  Ref<Text> Score;                         // of the one shown
  Ref<SceneObject> bottomMenuButtons;      // switch and continue, against the monsters only
  Ref<SceneObject> leftPanelMenuButtonGO;  // otherwise
  Ref<Image> greyscaleFX;                  // its material has "_Saturate"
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
  Ref<GameplayTimer> timer;  // until the respawn; its parent is the frame around it

  void Show(float time, bool suicide);
  void Show(const std::string& killer, const std::string& weapon, int weaponRarity, int weaponLevel,
            float time, std::int64_t killerRating, int killerLevel, const std::string& killSign,
            const std::string& killSignColor, const std::string& avatarUrl);
  void UpdatePlayerInfo(const std::string& killer, const std::string& weapon, int weaponRarity,
                        int weaponLevel, std::int64_t killerRating, int killerLevel,
                        const std::string& killSign, const std::string& killSignColor,
                        const std::string& avatarUrl);
  void ChangeFollowInfo(const std::string& follow);  // the card of the player of this name
  void ShowSwitchButton(bool show);
  void Hide();
  void OnBtnContinueClick();
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& pic);

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void EachFrame() override;

 private:
  bool IsWatching() const;  // against the monsters
  bool IsCovered() const;
  void SetSaturation(float value);
  void ShowPicture(const std::shared_ptr<Texture>& picture);
  void ShowScore();

  Ref<kv_RoomMenu> m_roomMenu;
  bool isTournament = false;
  std::string shownPlayer_, AvatarUrl;  // his name, the address of his picture
  float saturate = 1;                   // of what lies behind the screen
  int shownScore_ = 0;
};

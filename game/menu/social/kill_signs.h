// The kill signs, which represent a player wherever others see them. The player chooses one and its colour.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"
#include "services/backend/records/item_settings.h"

class Image;
class PlayerProfileController;
class PreviewIcon;
class Slider;
class Text;
class Texture;
class ToggleButton;

class KillsignItem : public Component {
 public:
  std::shared_ptr<KillsignInitSettings> DataItem;
  Ref<SceneObject> readyTick, lock;
  Ref<PreviewIcon> icon;
  Ref<Text> price;  // in Golds; hidden if the sign is owned or has no price
  Event<Ref<KillsignItem>> OnItemClick;

  void UpdateView(std::shared_ptr<KillsignInitSettings> sign, const std::string& chosen, int level);
  void ShowMarks(const std::string& chosen);  // shows whether the sign is owned, locked or chosen
  bool Ready() const { return readyTick->ActiveSelf(); }
  bool Locked() const { return lockedItem; }  // the player's level is too low

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnItemClick.Raise(this); }
  bool lockedItem = false;
};

class KillsignView : public UIView {
 public:
  Ref<Image> currentSign;  // the sign on the profile page, which shows the selected one immediately
  Ref<::Slider> Slider;    // chooses the colour
  Rows<KillsignItem> items;
};

class KillsignController : public UIController<KillsignView> {
 public:
  std::shared_ptr<Texture> gradient;  // its first row contains the colours to choose from
  Ref<PlayerProfileController> playerProfileController;
  Ref<ToggleButton> facebookAvatarButton;  // shows the player's profile picture instead of the sign

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void FillContentWithItems();
  Routine ShowOwnSoon();
  void OnKillsignItemClick(const Ref<KillsignItem>& item);
  void OnToneValueChanged();
  Color GetColorFromGradient(float factor) const;
  void OnChooseBtn();
  void OnPremiumUnlockBtn();
  void OnGetInPackBtn();
  void ShowAvatarButton();
  void OnToggleFBButtonClick(bool isOn, const Ref<SceneObject>& state);
  void OnAvatarUpdated(bool wanted);

  Ref<KillsignItem> activeItem;
};

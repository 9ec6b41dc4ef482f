// Tells the player that they have reached a new league, and gives them its welcome crate.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "services/backend/records/item_settings.h"

class Image;
class LocalizationTextUI;
class PreviewIcon;
class Text;

class PopupNewLeagueView : public HidingPopupView {
 public:
  Ref<LocalizationTextUI> bigTitle;
  Ref<Image> progressImage;  // a ring
  std::vector<Ref<Image>> coloredImages;
  Ref<Text> ratingText;
  Ref<PreviewIcon> WelcomeRewardImage;

  void OnTapToOpen() { Close(); }
  void Close() override;  // opens the crate, no matter how the player leaves the popup

 protected:
  void WhenEnabled() override;

 private:
  void ShowLeague(const LeagueData& league);
  void AddCrateItems();

  std::string leagueName;
  std::shared_ptr<CrateInitSettings> crate;
};

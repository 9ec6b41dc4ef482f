// Shows one of the running tournament's prizes on the menu's first page, and another one at a press.
#pragma once

#include "engine/scene/scene_object.h"

class HomeController;
class Image;
class LocalizationTextUI;
class Text;
struct TournamentRewardData;

class TournamentRewardsSwitch : public Component {
 public:
  Ref<HomeController> home;
  Ref<Image> image;
  Ref<LocalizationTextUI> title;
  Ref<Text> rank;

  void NextItem();

 protected:
  void WhenEnabled() override;

 private:
  void OnUpdateItem(const TournamentRewardData& item);
};

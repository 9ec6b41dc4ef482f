// Shows one of the current tournament's prizes on the menu's first page. A press shows the next one.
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

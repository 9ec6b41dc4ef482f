// Shows the player's league, and their progress towards the next one.
#pragma once

#include "engine/scene/scene_object.h"

class Image;
class LocalizationTextUI;
class Text;
struct PlayerSettingsData;

// Shows any player's league in its colour. `name` may be null.
void ShowLeague(std::int64_t rating, const Ref<Image>& icon, const Ref<LocalizationTextUI>& name,
                const Ref<Text>& number);

class CurrentLeagueView : public Component {
 public:
  Ref<Image> iconImage;
  Ref<LocalizationTextUI> leagueName;
  Ref<Text> ratingText;
  Ref<Image> progress;  // a bar or a ring
  float whole = 1;      // the fill that stands for 100 %

  void UpdateView(const std::shared_ptr<PlayerSettingsData>& settings);

 protected:
  void WhenEnabled() override;
};

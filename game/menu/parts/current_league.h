// The league that the player stands in, and how far it is to the next one.
#pragma once

#include "engine/scene/scene_object.h"

class Image;
class LocalizationTextUI;
class Text;
struct PlayerSettingsData;

// Any player's, in its colour; the name may be none.
void ShowLeague(std::int64_t rating, const Ref<Image>& icon, const Ref<LocalizationTextUI>& name,
                const Ref<Text>& number);

class CurrentLeagueView : public Component {
 public:
  Ref<Image> iconImage;
  Ref<LocalizationTextUI> leagueName;
  Ref<Text> ratingText;
  Ref<Image> progress;  // a bar, or a ring
  float whole = 1;      // its fill once the league is passed

  void UpdateView(const std::shared_ptr<PlayerSettingsData>& settings);

 protected:
  void WhenEnabled() override;
};

/*
 * Fills in a map's entry and answers its toggle: the number stored by UpdateView is what a later
 * click passes on.
 */
#include "game/menu/squad/map_item.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/toggle_button.h"

void MapItem::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &MapItem::OnToggleButtonClick);
}

void MapItem::UpdateView(const MainSceneConnection::AllScenes& map, int number, bool ready) {
  mapId = number;
  titleText->With<LocalizationTextUI>().SetLocalizationKey(map.m_name);
  previewIcon->sprite = map.m_Preview;
  auto& button = *Get<ToggleButton>();
  // Both are set, so the initial and current states agree.
  button.initialValue = ready;
  button.SetIsOn(ready);
}

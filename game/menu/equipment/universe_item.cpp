/*
 * A toggle for one loadout. UpdateView sets its id and whether it is selected, and a click passes
 * the id and universeName to OnClickEvent.
 */
#include "game/menu/equipment/universe_item.h"

#include "game/framework/screens/toggle_button.h"

void UniverseItem::WhenCreated() {
  toggleButton = Get<ToggleButton>();
  ToggleSelected();
}

void UniverseItem::WhenEnabled() {
  if (toggleButton) toggleButton->OnToggleButtonClick.Hear(this, &UniverseItem::OnToggleButtonClick);
}

void UniverseItem::UpdateView(int id, bool ready) {
  loadoutID = id;
  selectedItem = ready;
  ToggleSelected();
}

void UniverseItem::ToggleSelected() {
  if (!toggleButton) return;
  // Toggle flips the state, so it has to start from off to end up on.
  toggleButton->SetIsOn(false);
  if (selectedItem) toggleButton->Toggle();
}

void UniverseItem::OnToggleButtonClick(bool isOn, Ref<SceneObject>) {
  selectedItem = isOn;
  if (OnClickEvent) OnClickEvent(loadoutID, universeName);
}

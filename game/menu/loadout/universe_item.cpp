/*
 * Keeps the button of one universe in step with its loadout: whether it is selected, and how many
 * wanted items its badge counts. UpdateView stores the index and the selection, then refreshes the
 * badge and the toggle. A click returns through OnToggleButtonClick, which passes the loadout on
 * to OnClickEvent. A badge that is shown, and a click while it is visible, are reported to
 * analytics.
 */
#include "game/menu/loadout/universe_item.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/widgets/toggle_button.h"

namespace {

struct Signals {
  const char* universe;
  void (AnalyticsManager::*shown)();
  void (AnalyticsManager::*tapped)();
};
constexpr Signals kSignals[] = {
    {"KESTRUN", &AnalyticsManager::TrackNewSignalIPKestrun, &AnalyticsManager::TrackTapNewSignalIPKestrun},
    {"SUNDRAL", &AnalyticsManager::TrackNewSignalIPSundral, &AnalyticsManager::TrackTapNewSignalIPSundral},
    {"CORRAN_VS_GRAVEMOOR", &AnalyticsManager::TrackNewSignalIPCorran,
     &AnalyticsManager::TrackTapNewSignalIPCorran}};

// `signal` picks one of the two method pointers in a table row, so one loop serves both kinds of
// report. A universe without a row sends nothing.
void Send(const std::string& universe, void (AnalyticsManager::* Signals::*signal)()) {
  for (const Signals& one : kSignals) {
    if (universe == one.universe) (AnalyticsManager::Instance()->*(one.*signal))();
  }
}

}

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
  UpdateNotification();
  ToggleSelected();
}

void UniverseItem::ToggleSelected() {
  if (!toggleButton) return;
  // Starting from off, Toggle ends at on and raises the click, even if the button was already
  // selected.
  toggleButton->SetIsOn(false);
  if (selectedItem) toggleButton->Toggle();
}

void UniverseItem::OnToggleButtonClick(bool isOn, Ref<SceneObject>) {
  selectedItem = isOn;
  if (OnClickEvent) OnClickEvent(loadoutID, universeName);
  if (notification && notification->Active()) Send(universeName, &Signals::tapped);
}

void UniverseItem::UpdateNotification() {
  const auto profile = Own::Profile();
  if (!notification || !profile) return;
  if (profile->Tournament.TournamentMode()) return notification->SetActive(false);
  // at() throws for an index without a loadout, such as the initial -1, so UpdateView must store
  // the ID before it comes here.
  const auto character = CharacterOfLoadout(*profile->Loadouts.at(loadoutID));
  if (!character) return;
  using enum EquipmentLoadoutTile::Type;
  int count = 0;
  // Two wanted primary weapons and one body armor give 3. A sum of 0 hides the badge and reports
  // nothing.
  for (const auto slot : {PrimaryWeapon, MeleeWeapon, BodyArmor, LegsArmor})
    count += EquipmentLoadoutTile::CountOfWanted(character->UniverseName, slot);
  notification->SetActive(count > 0);
  notificationCount->text = ToText(count);
  if (count > 0) Send(universeName, &Signals::shown);
}

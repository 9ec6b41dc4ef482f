/*
 * Fills the universe buttons from the profile's loadouts, narrows them to what a tournament
 * allows, and names the selected loadout's character. The controller holds no selection of its
 * own: it reads it with the view's `shown` and changes it with `choose`, which a button's click
 * calls. Filling starts a frame after enabling and ends with the tournament check. In the menu,
 * that check runs again when the tournament's data is updated.
 */
#include "game/menu/loadout/universe_selector.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/loadout/universe_item.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/tournament/mode_switch.h"
#include "game/widgets/item_widgets.h"

void EquipmentUniverseController::_OnEnable() {
  StartRoutine(FillItems());
  if (auto* manager = Owner().Root().Get<GameOnManager>())  // exists only in the menu
    manager->OnTournamentInfoUpdated.Hear(this, &EquipmentUniverseController::CheckForTournament);
}

Routine EquipmentUniverseController::FillItems() {
  co_await NextFrame();
  const auto profile = Own::Profile();
  if (!profile) co_return;
  // The smaller number keeps both lists in range: 3 buttons and 5 loadouts fill 3 buttons.
  const int count = std::min(AvailableUniversesNumber(), static_cast<int>(profile->Loadouts.size()));
  for (int i = 0; i < count; ++i) {
    // Must be set before UpdateView, because selecting the shown loadout's button calls it at
    // once.
    items[i]->OnClickEvent = [this](int id, const std::string&) { View().choose(id); };
    if (profile->Loadouts[i]->Unlocked) items[i]->UpdateView(i, i == View().shown());
  }
  View().multiUniverses->SetActive(true);
  View().singleUniverse->SetActive(false);
  CheckForTournament();
}

// A tournament may allow only some universes. If it allows just one, its picture replaces the buttons.
void EquipmentUniverseController::CheckForTournament() {
  const auto tournament = GameOnManager::CurrentTournamentInfo;
  if (!Own::IsInTournament() || !tournament || !tournament->metadata) return;
  const std::vector<int>& allowed = tournament->metadata->unlockedUniverses;
  // The player may have chosen another universe before the tournament was known.
  const int chosen = View().shown();
  const int loadout = ModeSwitch::AllowedLoadout(chosen, allowed, AvailableUniversesNumber());
  // Selecting the button is enough to change the loadout too, since its OnClickEvent calls
  // `choose`.
  if (loadout != chosen) items[loadout]->UpdateView(loadout, true);
  if (allowed.size() > 1) {
    for (int i = 0; i < AvailableUniversesNumber(); ++i) {
      // With 3 buttons and {0, 2} allowed, this hides button 1.
      if (std::ranges::count(allowed, i) == 0) items[i]->Owner().SetActive(false);
    }
    return;
  }
  View().multiUniverses->SetActive(false);
  View().singleUniverse->SetActive(true);
  // An empty list or an index without a button, such as 5 among 3 buttons, leaves the picture as
  // it is.
  if (allowed.empty() || allowed[0] < 0 || allowed[0] >= AvailableUniversesNumber()) return;
  const auto* entry = items[allowed[0]]->Owner().GetBelow<PreviewIcon>(true);
  const auto* badge = View().singleUniverse->GetBelow<PreviewIcon>();
  if (entry && badge) badge->Get<Image>()->sprite = entry->Get<Image>()->sprite;
}

std::string EquipmentUniverseController::GetUniverseName(int loadoutID) const {
  return loadoutID >= 0 && loadoutID < AvailableUniversesNumber() ? items[loadoutID]->universeName
                                                                  : std::string();
}

// A look without a character, or a character without a preview icon, leaves the old texts in
// place. The title's key comes from the button's universe, so "KESTRUN" gives "ip_title_kestrun".
// The name and the title are set independently, as either widget may be absent.
void EquipmentLoadoutCharacterTile::UpdateView(const BaseCustomizationSet& look, int loadoutID) {
  const auto character = Customization::CharacterOf(look);
  if (!character || character->PreviewIcon.empty()) return;
  if (characterName) characterName->SetLocalizationKey(character->DisplayName);
  if (universeTitle && universeController)
    universeTitle->SetLocalizationKey("ip_title_" + ToLower(universeController->GetUniverseName(loadoutID)));
}

#include "game/menu/loadout/universe_selector.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "game/backend/account/own.h"
#include "game/backend/character/customization.h"
#include "game/framework/services/localization_text.h"
#include "game/menu/loadout/universe_item.h"
#include "game/menu/parts/item_widgets.h"
#include "game/tournament/game_on_manager.h"

void EquipmentUniverseController::_OnEnable() {
  StartRoutine(FillItems());
}

Routine EquipmentUniverseController::FillItems() {
  co_await NextFrame();
  const auto profile = Own::Profile();
  if (!profile) co_return;
  const int count = std::min(AvailableUniversesNumber(), static_cast<int>(profile->Loadouts.size()));
  for (int i = 0; i < count; ++i) {
    items[i]->OnClickEvent = [this](int id, const std::string&) { View().choose(id); };
    if (profile->Loadouts[i]->Unlocked) items[i]->UpdateView(i, i == View().shown());
  }
  View().multiUniverses->SetActive(true);
  View().singleUniverse->SetActive(false);
  CheckForTournament(profile->Tournament.TournamentMode());
}

// A tournament may allow only some universes. If it allows just one, its picture replaces the buttons.
void EquipmentUniverseController::CheckForTournament(bool tournamentMode) {
  const auto tournament = GameOnManager::CurrentTournamentInfo;
  if (!tournamentMode || !tournament || !tournament->metadata) return;
  const std::vector<int>& allowed = tournament->metadata->unlockedUniverses;
  const auto isAllowed = [&](int i) { return std::ranges::find(allowed, i) != allowed.end(); };
  const int first = allowed.empty() ? -1 : allowed[0];
  const bool isKnown = first >= 0 && first < AvailableUniversesNumber();
  // The player may have chosen another universe before the tournament was known.
  if (isKnown && !isAllowed(View().shown())) items[first]->UpdateView(first, true);
  if (allowed.size() > 1) {
    for (int i = 0; i < AvailableUniversesNumber(); ++i) {
      if (!isAllowed(i)) items[i]->Owner().SetActive(false);
    }
    return;
  }
  View().multiUniverses->SetActive(false);
  View().singleUniverse->SetActive(true);
  if (!isKnown) return;
  const auto* entry = items[first]->Owner().GetBelow<PreviewIcon>(true);
  const auto* badge = View().singleUniverse->GetBelow<PreviewIcon>();
  if (entry && badge) badge->Get<Image>()->sprite = entry->Get<Image>()->sprite;
}

std::string EquipmentUniverseController::GetUniverseName(int loadoutID) const {
  return loadoutID >= 0 && loadoutID < AvailableUniversesNumber() ? items[loadoutID]->universeName
                                                                  : std::string();
}

void EquipmentLoadoutCharacterTile::UpdateView(const BaseCustomizationSet& look, int loadoutID) {
  const auto character = Customization::CharacterOf(look);
  if (!character || character->PreviewIcon.empty()) return;
  if (characterName) characterName->SetLocalizationKey(character->DisplayName);
  if (universeTitle && universeController)
    universeTitle->SetLocalizationKey("ip_title_" + ToLower(universeController->GetUniverseName(loadoutID)));
}

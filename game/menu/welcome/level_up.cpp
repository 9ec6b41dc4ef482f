/*
 * Shows one gained level and reveals its reward card by card. Enabling the popup fills the level
 * texts and the bar from the profile, then builds the cards from vc and the profile and starts the
 * routine that uncovers them. Both vc and NewExperienceLevelCounter are read at that moment, so
 * they have to be set before the popup is enabled. Closing it counts down and calls LevelUpReward
 * while levels remain, which leads to the next showing.
 */
#include "game/menu/welcome/level_up.h"

#include "engine/base/text.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/levels.h"
#include "game/account/own.h"

namespace {

using Card = ItemCardUnlock::Card;
using Type = ItemCardUnlock::Type;

constexpr float kCardPause = 1;  // seconds
constexpr int kVisibleCards = 4;

void AddMoney(const OrderedMap<std::string, int>& reward, std::vector<Card>& cards) {
  for (const auto& [code, amount] : reward) {
    // A card with a count of 0 is drawn as a new item, so an empty amount must not become one.
    if (amount < 1) continue;
    if (code == PlayerCurrencyType::Golds) cards.push_back({Type::CurrencyGolds, amount, "GOLD"});
    if (code == PlayerCurrencyType::Credits) cards.push_back({Type::CurrencyCredits, amount, "CREDITS"});
  }
}

void AddCharacters(std::vector<Card>& cards) {
  for (const auto& one : AllItems<CustomizationCharacter>()) {
    const auto state = Own::Profile()->Items.Get(one->ItemId);
    if (state && state->JustUnlocked)
      cards.push_back(
          {Type::Customization, 0, one->DisplayName, one->PreviewIcon, one->UniverseName, one->Rarity});
  }
}

void AddWeapons(std::vector<Card>& cards) {
  for (const auto& state : Own::Profile()->Weapons) {
    // The catalogue is searched only for guns just unlocked; one that it doesn't hold gets no
    // card.
    const auto gun = state->JustUnlocked ? FindItem<GunInitSettings>(state->GunID) : nullptr;
    if (gun)
      cards.push_back({Type::Weapon, 0, gun->GunName, gun->PreviewIcon, gun->UniverseName, gun->Rarity});
  }
}

void AddArmor(std::vector<Card>& cards) {
  for (const auto& [id, state] : Own::Profile()->Items) {
    // Items is keyed by id for more than armor, so an id without a BodyPartItem is passed over.
    const auto piece = state->JustUnlocked ? FindItem<BodyPartItem>(id) : nullptr;
    if (!piece) continue;
    const Type type = state->Type == "BodyArmor"   ? Type::BodyArmor
                      : state->Type == "LegsArmor" ? Type::LegsArmor
                                                   : Type::Customization;
    cards.push_back({type, 0, piece->Name, piece->PreviewIcon, piece->UniverseName, piece->Rarity});
  }
}

}

void PopupNewExperienceLevelView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  if (Own::Profile()) UpdateLevel();
  ShowCards();
}

void PopupNewExperienceLevelView::UpdateLevel() {
  const auto& progress = Own::Profile()->Progress;
  // The counter tells how many levels follow this one. At CurrentLevel 7 with a counter of 2, the
  // popup shows level 5, then 6, then 7. A negative counter counts as 0.
  const int level = progress.CurrentLevel - std::max(NewExperienceLevelCounter, 0), next = NextLevel(level);
  CurLevelText->text = Format("{0:00}", level);
  NextLevelText->text = Format("{0:00}", next);
  CurTotalProgressText->text = ToText(progress.Experience);
  std::vector<std::int64_t> scores;
  // Without the scores, the needed total and the bar stay as they were.
  if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({level, next}, scores)) return;
  NeededTotalProgressText->text = ToText(scores[1]);
  // Other levels follow, so show this one as complete.
  if (NewExperienceLevelCounter > 0) CurTotalProgressText->text = ToText(scores[1]);
  progressBar->SetSize(ShareOfWay(progress.Experience, scores[0], scores[1]));
}

// --- the cards ---

std::vector<Card> PopupNewExperienceLevelView::Cards() const {
  std::vector<Card> all;
  AddMoney(vc, all);
  if (!Own::Profile() || NewExperienceLevelCounter > 0) return all;
  AddWeapons(all);
  AddArmor(all);
  AddCharacters(all);
  return all;
}

void PopupNewExperienceLevelView::ShowCards() {
  cards.Fit(Cards(), [](ItemCardUnlock& card, const Card& one) { card.UpdateView(one); });
  const auto shown = cards.Shown();
  const int count = static_cast<int>(shown.size());
  // The row grows with its cards up to four: at a pitch of 200, two cards make it 400 wide and six
  // make it 800, with the rest reached by scrolling.
  scroll->place.size.x = cardPitch * static_cast<float>(std::min(count, kVisibleCards));
  maskGradients->SetActive(count > kVisibleCards);
  // The cards are filled and counted first, then hidden, so that the routine can uncover them one
  // at a time.
  for (const auto& card : shown) card->Owner().SetActive(false);
  if (!shown.empty()) StartRoutine(ShowItemsAnimation());
}

// Shows one more card each second, and scrolls to it.
Routine PopupNewExperienceLevelView::ShowItemsAnimation() {
  scroll->SetEnabled(false);
  for (std::size_t i = 0; i < cards.Shown().size(); ++i) {
    co_await Seconds(kCardPause);
    cards.Shown()[i]->Owner().SetActive(true);
    // The row needs a frame to take in the new card; scrolling at once would go to the end of the
    // shorter row.
    co_await NextFrame();
    scroll->SetHorizontalPosition(1);
  }
  scroll->SetEnabled(true);
}

// --- the next level ---

void PopupNewExperienceLevelView::Close() {
  // A call on an inactive popup stops here, so it can't use up a level.
  if (!Owner().Active()) return;
  HidingPopupView::Close();
  if (NewExperienceLevelCounter < 1 || !LevelUpReward) return;
  // Lowered before the request, so that the next showing already works out the following level.
  --NewExperienceLevelCounter;
  LevelUpReward();
}

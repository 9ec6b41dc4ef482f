/*
 * Fills the widget's image, title and rank whenever the home page's controller announces a prize.
 */
#include "game/menu/home/tournament_rewards_switch.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/home.h"

void TournamentRewardsSwitch::WhenEnabled() {
  // Must come before ShowPrize, or its event would find no listener here.
  home->OnUpdateTournamentRewardsItem.Hear(this, &TournamentRewardsSwitch::OnUpdateItem);
  home->ShowPrize(0);
}

void TournamentRewardsSwitch::NextItem() {
  home->ShowNextTournamentItem();
}

void TournamentRewardsSwitch::OnUpdateItem(const TournamentRewardData& item) {
  image->sprite = item.itemSprite;
  title->SetLocalizationKey(item.itemName);
  rank->text = item.Ranks();
}

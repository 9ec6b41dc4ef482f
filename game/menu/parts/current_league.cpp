/*
 * Shows a league's name and color with a rating, either the player's own or a given one. The
 * player's own view refreshes when enabled and when settings are loaded. Without a league, the
 * widgets keep what they show.
 */
#include "game/menu/parts/current_league.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/leagues.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/texts/localization_text.h"

void CurrentLeagueView::WhenEnabled() {
  Owner().Root().Get<PlayerSettingsStorage>()->OnDataLoaded.Hear(this, &CurrentLeagueView::UpdateView);
  // Shows what is already loaded, without waiting for the next event; a null profile is ignored.
  UpdateView(Own::Profile());
}

void CurrentLeagueView::UpdateView(const std::shared_ptr<PlayerSettingsData>& settings) {
  const auto league = PlayFabManager::Instance()->TryGetLeague(-1);
  if (!settings || !league) return;
  const int rating = PlayFabManager::Instance()->GetStatistics("Rating");
  const Color color = kv_ColorHelper::HexToColor(league->Color);
  ratingText->text = ToText(rating);
  leagueName->SetLocalizationKey("title_league_" + ToLower(league->Name) + "_xxx");
  leagueName->Get<Text>()->color = iconImage->tint = progress->tint = color;
  progress->fill = whole * ShareOfLeague(*league, rating);
}

void ShowLeague(std::int64_t rating, const Ref<Image>& icon, const Ref<LocalizationTextUI>& name,
                const Ref<Text>& number) {
  // CurrentLeagueView passes -1 for a lookup without a rating, so negative ratings must not get
  // through. A rating of -5 is looked up as 0 but still shown as -5.
  const auto league = PlayFabManager::Instance()->TryGetLeague(std::max<std::int64_t>(rating, 0));
  if (!league) return;
  number->text = ToText(rating);
  icon->tint = kv_ColorHelper::HexToColor(league->Color);
  if (!name) return;
  name->SetLocalizationKey("title_league_" + ToLower(league->Name));
  name->Get<Text>()->color = icon->tint;
}

// The settings of bots and monsters.
#include "engine/storage/resources.h"
#include "game/ai/morkin_settings.h"
#include "game/backend/account/playfab_store.h"

namespace {

constexpr const char *kBots = "Configs/Bots", *kMorkins = "Configs/Morkins";

}

const BotSettingsData& PlayFabStore::BotSettings() {
  // The first call loads the settings; later ones return the same object.
  if (!botSettings) GetBotData();
  return *botSettings;
}

void PlayFabStore::GetBotData() {
  const auto text = Resources::Load<TextResource>(kBots);
  const auto bots = text ? ReadJson<BotSettingsData>(text->text, kBots) : std::nullopt;
  // Defaults are stored as well, so a missing file isn't looked for at each call.
  botSettings = bots.value_or(BotSettingsData());
}

const MorkinSettingsData& PlayFabStore::MorkinSettings() {
  if (!morkinSettings) GetMorkinData();
  return *morkinSettings;
}

// The catalogue's item goes before the packaged file, which isn't even loaded then. If the chosen
// source can't be read, the other one isn't tried and the defaults apply.
void PlayFabStore::GetMorkinData() {
  const CatalogItem* item = GetItemFromCatalog("MorkinSettings");
  const auto text = item ? nullptr : Resources::Load<TextResource>(kMorkins);
  const auto settings = item   ? ReadJson<MorkinSettingsData>(item->CustomData, item->ItemId)
                        : text ? ReadJson<MorkinSettingsData>(text->text, kMorkins)
                               : std::nullopt;
  morkinSettings = std::make_shared<MorkinSettingsData>(settings.value_or(MorkinSettingsData()));
}

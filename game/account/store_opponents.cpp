// The settings of bots and monsters.
#include "engine/storage/json_kind.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/account/playfab_store.h"

namespace {

// Loads the settings of bots and monsters when they are first asked for, and keeps them for later
// calls.
constexpr const char *kBots = "Configs/Bots", *kMorkins = "Configs/Morkins";

}

const BotSettingsData& PlayFabStore::BotSettings() {
  if (!botSettings) GetBotData();
  return *botSettings;
}

void PlayFabStore::GetBotData() {
  // If the file gives no value, default settings are kept, so BotSettings() can dereference
  // botSettings.
  botSettings = Resources::ReadFile<BotSettingsData>(kBots).value_or(BotSettingsData());
}

const MorkinSettingsData& PlayFabStore::MorkinSettings() {
  if (!morkinSettings) GetMorkinData();
  return *morkinSettings;
}

void PlayFabStore::GetMorkinData() {
  const CatalogItem* item = GetItemFromCatalog("MorkinSettings");
  // An item in the catalogue takes the place of the file: if its CustomData can't be read, the
  // result is default settings, not the file's.
  const auto settings = item ? ReadJson<MorkinSettingsData>(item->CustomData, item->ItemId)
                             : Resources::ReadFile<MorkinSettingsData>(kMorkins);
  morkinSettings = std::make_shared<MorkinSettingsData>(settings.value_or(MorkinSettingsData()));
}

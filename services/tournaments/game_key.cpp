#include "services/tournaments/game_key.h"

#include "engine/base/json.h"
#include "engine/storage/files.h"

std::string TournamentGameKey() {
  const auto text = Files::Read(Files::ContentFolder() / "Configs" / "Services.json");
  const auto settings = text ? ParseJson(*text, "The settings of the services") : std::nullopt;
  return settings && settings->is_object() ? settings->value("TournamentGameKey", "") : std::string();
}

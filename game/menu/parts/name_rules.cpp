/*
 * Decides whether a player name is acceptable to the game, and picks the text that explains a
 * refusal. The two are separate: the explanation looks at the name's length and the backend's
 * code, and doesn't repeat the checks for bots and words.
 */
#include "game/menu/parts/name_rules.h"

#include "engine/base/text.h"
#include "engine/storage/json_kind.h"
#include "engine/ui/widget.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"

// Compares exactly, so a bot's name in other letter case passes.
static bool IsBotName(const std::string& name) {
  const auto& bots = Own::Store().BotSettings().Bots;
  return std::ranges::any_of(bots, [&](const auto& bot) { return bot.Name == name; });
}

static bool HasForbiddenWords(const std::string& name) {
  // Read once, at the first check. If the file can't be read, the list stays empty and no word is
  // forbidden.
  static const auto words = Resources::ReadFile<std::vector<std::string>>("Configs/ForbiddenWords")
                                .value_or(std::vector<std::string>());
  // Only the name is lowered, so the words in the file must be in lower case. They match inside
  // longer ones too: "bad" would refuse "Sinbad".
  const std::string lower = ToLower(name);
  return std::ranges::any_of(words, [&](const std::string& word) { return lower.find(word) != lower.npos; });
}

bool IsAllowedName(const std::string& name) {
  return !IsBotName(name) && !HasForbiddenWords(name);
}

void TellWhyRefused(SceneObject& hint, const std::string& name, int error) {
  // Stays for names that IsAllowedName() turned down, where `error` is 0, and for codes not listed
  // below. Length is tested first and wins over a code.
  const char* reason = "name_refused";
  if (!PlayFabLogin::HasNameLength(name)) {
    reason = "name_length";
  } else if (error == BackendError::kRefused) {
    reason = "name_taken";
  } else if (error == BackendError::kNoAnswer) {
    reason = "name_unchecked";
  }
  With<LocalizationTextUI>(hint).SetLocalizationKey(reason);
}

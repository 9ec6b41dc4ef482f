/*
 * Merges the separate text files into the main table and registers the result under that table's
 * path.
 */
#include "content/texts.h"

#include "engine/storage/json_kind.h"

namespace {

constexpr const char* kAll = "Localization/GameLocalize";

Json ReadFile(const std::string& path) {
  return Resources::ReadFile<Json>(path).value_or(Json::object());
}

}

Json ReadTexts() {
  Json all = ReadFile(kAll);
  for (const std::string& path : Resources::PathsIn("Localization")) {
    if (path == kAll) continue;
    const Json own = ReadFile(path);
    for (const auto& [key, texts] : own.items()) {
      for (const auto& [locale, language] : all["locales"].items()) {
        // If "locales" maps "de" to "German", a key's "de" text goes to
        // localization/German/localizeItems. Languages without a text are skipped.
        if (texts.contains(locale))
          all["localization"][language.get<std::string>()]["localizeItems"][key] = texts[locale];
      }
    }
  }
  return all;
}

void RegisterTexts() {
  Resources::Add(kAll, std::make_shared<TextResource>(ReadTexts().dump()));
}

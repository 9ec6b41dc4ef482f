/*
 * Reads the table of languages, picks one by the player's locale and looks up texts in it. At
 * creation the file is loaded first and the language chosen after, because a language is found
 * through the loaded locales. Each change of language or test mode runs through LocalizeAll, which
 * stores the locale, sets the current table and then raises the event by which texts refresh
 * themselves. Texts in the 3D world also get the fonts and alignments from that table's rules.
 */
#include "game/framework/texts/localization.h"

#include "engine/picture/renderers.h"
#include "engine/storage/json_kind.h"
#include "engine/storage/settings.h"
#include "game/framework/platform/orvanta_sdk_binding.h"
#include "game/framework/platform/platform_util.h"

namespace {

constexpr const char* kFile = "Localization/GameLocalize";
constexpr const char* kStoredLanguage = "currentLanguage";

}

void Localization::OnCreate() {
  Load();
  ChangeLanguage({});
  Log::Write("Localization::OnCreate currentLanguage " + _language);
}

void Localization::Load() {
  localizations = Resources::ReadFile<LocalizeLanguages>(kFile);
  // When this fails, the service goes on without tables: the language falls back to English and
  // lookups return their keys.
  if (!localizations) {
    PlatformUtil::ShowAlert("", "The game files have been corrupted or not fully downloaded.");
    return;
  }
  fonts.Add(localizations->fonts);
  fontMaterials.Add(localizations->fontsCustomMaterials);
}

void Localization::SetTestMode(bool value) {
  testMode = value;
  Instance()->LocalizeAll();
}

void Localization::ChangeLanguage(const std::optional<std::string>& newLanguage) {
  // An empty optional never equals a string, so the call at creation gets past this check.
  if (newLanguage == _language) return;
  if (!newLanguage) {
    _locale = Settings::Has(kStoredLanguage) ? Settings::GetText(kStoredLanguage) : GetCurrentLocale();
  } else if (localizations) {
    const auto& locales = localizations->locales;
    // The map leads from locale to language, so this searches it backwards: "English" gives "en".
    // The first match wins, and an unknown language keeps the present locale.
    const auto found = std::find_if(locales.begin(), locales.end(),
                                    [&](const auto& one) { return one.second == *newLanguage; });
    if (found != locales.end()) _locale = found->first;
  }
  LocalizeAll();
}

std::string Localization::GetCurrentLocale() {
  std::string locale;
  Guarded(Instance(), [&] { locale = OrvantaSdkBinding::Instance().OrvantaSDKCurrentSystemLanguage(); });
  return locale.empty() ? EnglishLocale : ToLower(locale);
}

// If there is no "de-at", uses "de".
std::string Localization::LocaleToLanguage(const std::string& locale) const {
  if (!localizations) return EnglishLanguage;
  if (const std::string* language = localizations->locales.Find(locale)) return *language;
  // The whole locale has already been looked up, so cutting "de" to two letters would find nothing
  // new.
  if (locale.size() < 3) return EnglishLanguage;
  if (const std::string* language = localizations->locales.Find(locale.substr(0, 2))) return *language;
  Log::Warning("Language not Found " + locale);
  return EnglishLanguage;
}

void Localization::LocalizeAll() {
  // Stores the locale even when it came from the device, so later starts find a saved one and no
  // longer ask the device.
  Settings::SetText(kStoredLanguage, _locale);
  _language = LocaleToLanguage(_locale);
  // Points into localizations, so it must be looked up again if that is ever reloaded. A language
  // without a table leaves null, and its texts show as keys.
  if (localizations) currentLocalization = localizations->localization.Find(_language);
  // Raised last, because listeners read the new table at once.
  OnChangeLanguageEvent.Raise();
}

// The default value is ignored: a missing text gives its key. With lang, only that language's
// table is searched, without falling back to the current one.
std::string Localization::GetValueByKey(const std::string& key, const std::string&,
                                        const std::string& lang) const {
  const KeyValueLocalize* table =
      lang.empty() || !localizations ? currentLocalization : localizations->localization.Find(lang);
  const std::string* text = table ? table->localizeItems.Find(key) : nullptr;
  return text ? *text : key;
}

std::string Localization::GetValue(const std::string& key, const std::string& defaultValue) {
  const Localization* service = Instance();
  return service ? service->GetValueByKey(key, defaultValue) : key;
}

void Localization::LocalizeTextMesh(TextMesh* textMesh, const std::string& key,
                                    const std::string& defaultValue) {
  if (!textMesh) return;
  textMesh->text = GetValueByKey(key, defaultValue);
  ConfigTextMesh(textMesh);
}

void Localization::ConfigTextMesh(TextMesh* textMesh) {
  if (!textMesh || !currentLocalization || !currentLocalization->rules) return;
  const LocalizeRules& rules = *currentLocalization->rules;
  const std::string fontName = textMesh->font ? textMesh->font->Name() : std::string();
  const std::string newFont = rules.fonts.Get(fontName);
  if (!newFont.empty() && newFont != fontName) ChangeFont(*textMesh, newFont);
  if (const auto* alignment = rules.alignments.Find(textMesh->alignment)) textMesh->alignment = *alignment;
}

// If the text had its own material instead of its font's, uses the matching material for the new font.
void Localization::ChangeFont(TextMesh& textMesh, const std::string& newFont) {
  const auto font = fonts.GetObjectByName(newFont);
  if (!font) return;
  auto* renderer = textMesh.Get<Renderer>();
  const auto worn = renderer ? renderer->SharedMaterial() : nullptr;
  // Must be read before the font is replaced below, or the renderer's material would be compared
  // with the new font's.
  const auto plain = textMesh.font ? textMesh.font->material : nullptr;
  const bool isCustom = worn && plain && worn->Name() != plain->Name();
  auto material = isCustom ? fontMaterials.GetObjectByName(newFont) : nullptr;
  if (!material) material = font->material;
  textMesh.font = font;
  if (renderer && material) renderer->SetMaterial(std::move(material));
}

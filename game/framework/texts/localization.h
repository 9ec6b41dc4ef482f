// Finds texts by key in the player's language. A missing text is replaced by its key.
#pragma once

#include "engine/base/event.h"
#include "engine/base/json.h"
#include "engine/picture/text_mesh.h"
#include "game/framework/core/resource_loader.h"
#include "game/framework/core/singletons.h"

struct LocalizeRules {
  OrderedMap<TextMesh::Alignment, TextMesh::Alignment> alignments;
  OrderedMap<std::string, std::string> fonts;  // from a font's name to its replacement's
  FIELDS(LocalizeRules, alignments, fonts)
};

struct KeyValueLocalize {
  std::optional<LocalizeRules> rules;
  OrderedMap<std::string, std::string> localizeItems;
  FIELDS(KeyValueLocalize, rules, localizeItems)
};

struct LocalizeLanguages {
  OrderedMap<std::string, std::string> fonts, fontsCustomMaterials;  // from name to resource path
  OrderedMap<std::string, std::string> locales;                      // such as "en" to "English"
  OrderedMap<std::string, KeyValueLocalize> localization;            // the texts of each language
  FIELDS(LocalizeLanguages, fonts, fontsCustomMaterials, locales, localization)
};

class Localization : public MonoSingleton<Localization>, public AppSingletonAttribute {
 public:
  static constexpr const char* EnglishLocale = "en";
  static constexpr const char* EnglishLanguage = "English";

  Event<> OnChangeLanguageEvent;

  const std::string& Language() const { return _language; }
  const std::string& Locale() const { return _locale; }
  static bool TestMode() { return testMode; }  // shows keys instead of texts
  static void SetTestMode(bool value);

  // Without a language, uses the saved one, or else the device's.
  void ChangeLanguage(const std::optional<std::string>& newLanguage);
  std::string GetValueByKey(const std::string& key, const std::string& defaultValue = {},
                            const std::string& lang = {}) const;
  static std::string GetValue(const std::string& key, const std::string& defaultValue);

  // For texts in the 3D world. These also apply the fonts and alignments of the language.
  void LocalizeTextMesh(TextMesh* textMesh, const std::string& key, const std::string& defaultValue);
  void ConfigTextMesh(TextMesh* textMesh);

 protected:
  void OnCreate() override;

 private:
  void Load();
  void LocalizeAll();
  static std::string GetCurrentLocale();
  std::string LocaleToLanguage(const std::string& locale) const;
  void ChangeFont(TextMesh& textMesh, const std::string& newFont);

  inline static bool testMode = false;
  std::optional<LocalizeLanguages> localizations;
  const KeyValueLocalize* currentLocalization = nullptr;
  ResourceLoader<Font> fonts;
  ResourceLoader<Material> fontMaterials;
  std::string _locale = EnglishLocale, _language = EnglishLanguage;
};

// Keys and English texts of the framework's alerts.
struct LocalizationServiceKeys {
  static constexpr const char* alertInternetErrorTitle = "alert_internet_error_title";
  static constexpr const char* alertInternetErrorTitleDefault = "Error";
  static constexpr const char* alertInternetErrorBody = "alert_internet_error_body";
  static constexpr const char* alertInternetErrorBodyDefault =
      "You are in off-line mode. You need a connection to the Internet to perform this action.";
  static constexpr const char* alertInternetErrorText = "alert_internet_error_text";
  static constexpr const char* alertInternetErrorTextDefault = "Try again later.";
  static constexpr const char* noItemsForRestored = "no_items_for_restored";
  static constexpr const char* noItemsForRestoredDefault = "Unable to restore any purchases";
  static constexpr const char* advertisingIsNotAvailable = "ad_is_not_available";
  static constexpr const char* advertisingIsNotAvailableDefault =
      "Advertising is not available now. Try again later";
  static constexpr const char* itemsRestored = "items_restored";
  static constexpr const char* itemsRestoredDefault = "purchase(s) restored";
};

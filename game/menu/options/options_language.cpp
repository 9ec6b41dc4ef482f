/*
 * Marks the current language's button on opening and, after a click, moves the mark and changes
 * the language.
 */
#include "game/menu/options/options_language.h"

#include "game/framework/texts/localization.h"

void OptionsLanguageController::_OnEnable() {
  OptionsPageController::_OnEnable();
  View().OnBtnLanguageClickEvent.Hear(this, &OptionsLanguageController::OnBtnLanguageClick);
  // Reuses the click handler to mark the button, which also sets the same language again.
  OnBtnLanguageClick(Localization::Instance()->Language());
}

void OptionsLanguageController::OnBtnLanguageClick(const std::string& language) {
  for (const LanguageButton& button : View().languageButtons)
    button.btn.SetActive(button.Language == language);
  Localization::Instance()->ChangeLanguage(language);
}

// The languages, each under its own name, and the page about the game.
#pragma once

#include "game/menu/options/on_off.h"
#include "game/menu/options/options_page.h"

struct LanguageButton {
  std::string Language;  // as the texts name it: "German"
  TwoStatesObject btn;   // the chosen look, and the one that can be pressed
};

class OptionsLanguageView : public OptionsPageView {
 public:
  std::vector<LanguageButton> languageButtons;
  Event<std::string> OnBtnLanguageClickEvent;

  void OnBtnLanguageClick(const std::string& language) { OnBtnLanguageClickEvent.Raise(language); }
};

class OptionsLanguageController : public OptionsPageController<OptionsLanguageView> {
 protected:
  void _OnEnable() override;

 private:
  void OnBtnLanguageClick(const std::string& language);  // counts at once, on every page
};

class OptionsInfoView : public OptionsPageView {};

class OptionsInfoController : public OptionsPageController<OptionsInfoView> {};

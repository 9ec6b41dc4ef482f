// The options page for the language, which lists each under its own name, and the page about the game.
#pragma once

#include "game/widgets/on_off.h"
#include "game/widgets/options_page.h"

struct LanguageButton {
  std::string Language;  // its English name, as in the text files: "German"
  // _enableState: the look of the chosen language; _disableState: that of the others.
  TwoStatesObject btn;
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
  void OnBtnLanguageClick(const std::string& language);  // changes all texts immediately
};

class OptionsInfoView : public OptionsPageView {};

class OptionsInfoController : public OptionsPageController<OptionsInfoView> {};

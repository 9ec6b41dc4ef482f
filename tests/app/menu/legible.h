// Checks that every word of the menu can be read in every language: it is large enough, and isn't a text key.
#pragma once

#include "engine/ui/text.h"
#include "engine/window/text/text_layout.h"
#include "game/framework/texts/localization.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/navigation.h"
#include "tests/app/menu/on_page.h"

inline const auto kLanguages = testing::Values("English", "German", "Russian", "Arabic");

class LegibleTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  LegibleTest() : OnPage("Home/Rich") {
    Text::SetMeasure(MeasureText);
    Localization::Instance()->ChangeLanguage(GetParam());
  }
  static SceneObject& Page(const std::string& name) {
    return *Find<MenuHUDController>()->Owner().FindChild("Pages/" + name);
  }
  // Missing or misspelt texts are shown as their key, such as "shop_title".
  static bool IsKey(const std::string& text) {
    return text.find('_') != text.npos &&
           text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") == text.npos;
  }
  // Checks the texts as the window would draw them.
  void Read(const SceneObject& screen) {
    constexpr float kSmallest = 29.5f;  // in units of a screen that is 1080 high
    for (const Text* text : screen.GetAllBelow<Text>()) {
      if (text->text.empty()) continue;
      if (IsKey(text->text)) faults.insert(screen.name + ": " + text->text + " (has no text)");
      TextLook look;
      look.text = text->text, look.size = text->size, look.rich = text->rich, look.wraps = text->wraps;
      look.area = RectOf(text->Owner()).Size();
      const LaidText laid = LayOut(look);
      const float size = laid.glyphs.empty() ? kSmallest : laid.glyphs.front().size;
      if (size < kSmallest)
        faults.insert(screen.name + ": " + text->text + " (" + std::to_string(RoundToInt(size)) + ")");
    }
  }
  void ReadPage(const std::string& name) {  // including all of its tabs
    SceneObject& page = Page(name);
    page.SetActive(true);
    Play(0.5f);
    Read(page);
    for (TabsController* tabs : page.GetAllBelow<TabsController>()) {
      for (SceneObject* tab : tabs->Owner().Children()) {
        tabs->ToggleTab(*tab);
        Play(0.1f);
        Read(page);
      }
    }
    page.SetActive(false);
  }
  template <class Popup>
  void ReadPopup(const std::function<void(Popup&)>& fill) {
    ShowPopup<Popup>(fill);
    Play(0.5f);
    Read(Registered<Popup>().Owner());
    PopupManager::Instance()->CloseAllPopups();
    Play(0.5f);
  }
  std::set<std::string> faults;
};

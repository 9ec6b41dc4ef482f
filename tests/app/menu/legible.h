// Checks that every word of the menu can be read in every language: it is large enough, isn't a text key, and
// nothing covers it.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/shown.h"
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
  static LaidText LaidOut(const Text& text) {  // as the window draws it
    TextLook look;
    look.text = text.text, look.size = text.size, look.alignment = text.alignment;
    look.rich = text.rich, look.wraps = text.wraps, look.area = RectOf(text.Owner()).Size();
    return LayOut(look);
  }
  void Read(const SceneObject& screen) {
    constexpr float kSmallest = 29.5f;  // in units of a screen that is 1080 high
    for (const Text* text : screen.GetAllBelow<Text>()) {
      if (text->text.empty()) continue;
      if (IsKey(text->text)) faults.insert(screen.name + ": " + text->text + " (has no text)");
      const LaidText laid = LaidOut(*text);
      const float size = laid.glyphs.empty() ? kSmallest : laid.glyphs.front().size;
      if (size < kSmallest)
        faults.insert(screen.name + ": " + text->text + " (" + std::to_string(RoundToInt(size)) + ")");
    }
    FindCovered(screen);
  }
  // Checks that nothing is drawn over the middle of a letter: neither an opaque area nor another text.
  void FindCovered(const SceneObject& screen) {
    constexpr float kOpaque = 0.8f;
    std::vector<std::pair<const Text*, Vec2>> letters;  // their middles, in pixels
    const auto cover = [&](const Rect& area, const SceneObject& by) {
      for (const auto& [text, middle] : letters) {
        if (&text->Owner() != &by && area.Contains(middle))
          faults.insert(screen.name + ": " + text->text + " (under " + by.name + ")");
      }
    };
    EachShown([&](const ShownObject& shown) {  // from back to front
      const SceneObject& object = shown.object;
      if (!object.IsBelow(screen)) return;
      const Image* image = object.Get<Image>();
      if (image && image->Enabled() && image->tint.a * shown.opacity > kOpaque)
        cover(shown.space.Around(shown.rect).Intersection(shown.clip), object);
      const Text* text = object.Get<Text>();
      if (!text || !text->Enabled() || text->color.a * shown.opacity <= kOpaque) return;
      for (const LaidGlyph& glyph : LaidOut(*text).glyphs) {
        const float x = shown.rect.x + glyph.pen.x, y = shown.rect.Max().y - glyph.pen.y;
        const Rect letter = shown.space.Around({x, y, glyph.size / 2, glyph.size / 2});  // a typical one
        if (!shown.clip.Contains(letter.Centre())) continue;
        cover(letter, object);
        letters.emplace_back(text, letter.Centre());
      }
    });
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

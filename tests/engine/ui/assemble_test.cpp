/*
 * Checks two helpers for interfaces: Assemble, which fills the empty references of a view with new
 * child objects, and ReadRichText, which splits a text with tags into runs of one style. Both
 * tests compare the complete result, so an extra child or run fails as well as a missing one.
 */
#include "tests/support/assemble.h"

#include "engine/scene/find.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/widgets.h"
#include "tests/support/world_test.h"

namespace {

// Has its own Build, and the child "on" proves that Assemble went through it instead of merely
// adding the component.
struct Switch : Component {
  static Switch& Build(SceneObject& object) {
    object.AddChild("on");
    return object.Add<Switch>();
  }
};
struct OtherScreen : Component {};

class View : public Component {
 public:
  Ref<Button> btnBattle;
  Ref<SceneObject> panel;
  Ref<Switch> tab;
  Ref<OtherScreen> home;
  Ref<Text> countdown, title;
  int level = 3;
  FIELDS(View, btnBattle, panel, tab, home, countdown, title, level)
};

TEST(AssembleTest, AddsTheMissingWidgetsOfAView) {
  SceneObject& page = Create("Home");
  View& view = page.Add<View>();
  Text& ready = page.AddChild("ready made").Add<Text>();
  view.title = &ready;
  // The listed field stays null, and so does home, whose type is neither a widget nor has a Build.
  // A reference that is already set is kept. That leaves four children: "ready made", btnBattle,
  // panel and tab.
  Assemble(view, {&view.countdown});

  EXPECT_EQ(view.btnBattle->Owner().name, "btnBattle");
  EXPECT_EQ(view.btnBattle->Owner().Parent(), &page);
  EXPECT_EQ(view.panel.Get(), page.FindChild("panel"));
  EXPECT_TRUE(view.tab->Owner().FindChild("on"));
  EXPECT_TRUE(view.home == nullptr);
  EXPECT_TRUE(view.countdown == nullptr);
  EXPECT_EQ(view.title.Get(), &ready);
  EXPECT_EQ(page.Children().size(), 4u);

  // Moves the objects of tab and title out of the page and into the panel, in the order of the
  // arguments.
  Gather(view.panel, view.tab, view.title);
  EXPECT_EQ(view.panel->Children(), (std::vector<SceneObject*>{&view.tab->Owner(), &ready.Owner()}));
}

TEST(RichTextTest, AppliesKnownTagsAndShowsOthersAsWritten) {
  // Writes each run as its text and whatever differs from the defaults, white and size 10. Any
  // other colour counts as blue if it has some blue in it, otherwise as red, so new cases need one
  // of these two.
  const auto read = [](std::string_view text) {
    std::string runs;
    for (const TextRun& run : ReadRichText(text, Color::White, 10)) {
      runs += "[" + run.text + (run.bold ? " b" : "") + (run.italic ? " i" : "") +
              (run.size != 10 ? " " + std::to_string(static_cast<int>(run.size)) : "") +
              (run.color == Color::White ? ""
               : run.color.b > 0         ? " blue"
                                         : " red") +
              "]";
    }
    return runs;
  };
  // A tag that is unknown, unpaired or has a bad value stays in the text. Literal protects a text
  // from being read as tags: the </b> inside it doesn't end the bold run around it.
  const std::pair<std::string, std::string> cases[] = {
      {"plain", "[plain]"},
      {"a<b>b<i>c</i></b>d", "[a][b b][c b i][d]"},
      {"<color=#0000FF>x</color><color=red>y</color>", "[x blue][y red]"},
      {"<size=20>big</size> small", "[big 20][ small]"},
      {"1 < 2 <u>3</u>", "[1 < 2 <u>3</u>]"},
      {"<b>never closed", "[<b>never closed]"},
      {"closed only</b>", "[closed only</b>]"},
      {"<color=nonsense>x</color>", "[<color=nonsense>x</color>]"},
      {"<size=-3>x</size>", "[<size=-3>x</size>]"},
      {"<", "[<]"},
      {"<b>" + Literal("<i>stranger</i></b>") + "</b>!", "[<i>stranger</i></b> b][!]"},
  };
  for (const auto& [text, runs] : cases) EXPECT_EQ(read(text), runs) << text;
}

}

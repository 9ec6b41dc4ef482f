// Measures the game code of the menu's pages: opening a page or tab, selecting each item, and frames in which
// nothing changes.
#include "content/menu/menu.h"
#include "bench/allocations.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "game/framework/core/tutorial.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/navigation.h"
#include "game/widgets/toggle_button.h"

namespace {

// Opens the menu with a prepared visit and goes through its pages one at a time, while the others
// are inactive. A page is opened and closed repeatedly, its items are toggled, and then it is left
// alone to see what a quiet frame costs. Its tabs follow in a separate round. Medians are printed
// for each page, and the worst values of all pages are compared with limits at the end.
const int kVisits = Times(20), kQuietFrames = Times(50);

// Includes the next two frames, minus what frames cost anyway.
double MillisecondsOf(Game& game, const std::function<void()>& work) {
  const auto twoFrames = [&] { game.PlayFrame(), game.PlayFrame(); };
  const double start = ProcessorSeconds();
  twoFrames();
  const double between = ProcessorSeconds();
  work();
  twoFrames();
  // Subtracts two idle frames measured just before. If they took 10 ms, and the work with its two
  // frames 14 ms, the result is 4 ms. Noise can make it slightly negative.
  return 1000 * (ProcessorSeconds() - between - (between - start));
}

// Takes a copy, because it sorts. With an even number of values, the upper one of the middle two
// counts: 1, 2, 3, 4 gives 3.
double Median(std::vector<double> values) {
  std::ranges::sort(values);
  return values.empty() ? 0 : values[values.size() / 2];
}

// Returns the allocations.
double PrintQuietFrame(Game& game) {
  // These frames aren't measured; they let the page settle after it was opened.
  for (int i = 0; i < kQuietFrames; ++i) game.PlayFrame();
  std::vector<double> seconds, allocated;
  for (int i = 0; i < kQuietFrames; ++i) {
    const std::int64_t before = allocations;
    const double start = ProcessorSeconds();
    game.PlayFrame();
    seconds.push_back(ProcessorSeconds() - start);
    allocated.push_back(static_cast<double>(allocations - before));
  }
  std::printf("%8.2f %12.0f\n", 1000 * Median(seconds), Median(allocated));
  return Median(allocated);
}

struct Cost {
  double selecting = 0, allocations = 0;  // milliseconds per item; per frame
};

Cost Measure(Game& game, SceneObject& page) {
  std::vector<double> opening, selecting;
  for (int i = 0; i < kVisits; ++i) {
    opening.push_back(MillisecondsOf(game, [&] { page.SetActive(true); }));
    for (const EquipmentItem* row : page.GetAllBelow<EquipmentItem>())
      selecting.push_back(MillisecondsOf(game, [&] { row->Get<ToggleButton>()->Toggle(); }));
    page.SetActive(false);
    // Lets the closing take effect in a frame of its own, so that it isn't charged to the next
    // opening.
    game.PlayFrame();
  }
  // The first visit is shown apart from the median, which would hide a cost that arises only once.
  std::printf("%-22s %8.1f %8.1f %10.1f", page.name.c_str(), opening.front(), Median(opening),
              Median(selecting));
  page.SetActive(true);
  const double allocated = PrintQuietFrame(game);
  page.SetActive(false);
  return {Median(selecting), allocated};
}

// Opens them one after another, like a player who looks through them.
void MeasureTabs(Game& game, SceneObject& page) {
  page.SetActive(true);
  for (TabsController* tabs : page.GetAllBelow<TabsController>()) {
    // Sorted by address, so the tabs may be printed in another order than they have on the page.
    std::map<SceneObject*, std::vector<double>> opening;
    for (int i = 0; i < kVisits; ++i) {
      for (SceneObject* tab : tabs->Owner().Children())
        opening[tab].push_back(MillisecondsOf(game, [&] { tabs->ToggleTab(*tab); }));
    }
    for (const auto& [tab, values] : opening)
      std::printf("  %-20s %8.1f %8.1f\n", tab->name.c_str(), values.front(), Median(values));
  }
  page.SetActive(false);
}

}

int main() {
  Game game(60);
  Tutorial::SetDone();
  RegisterMenuVisit("Menu/Home/Rich");
  Scenes::Load("Menu/Home/Rich");
  for (int i = 0; i < 300; ++i) game.PlayFrame();
  const std::vector<SceneObject*> pages = Find<MenuHUDController>()->Owner().FindChild("Pages")->Children();
  for (SceneObject* page : pages) page->SetActive(false);
  std::printf("%-22s %8s %8s %10s %8s %12s\n", "ms", "first", "opening", "selecting", "a frame",
              "allocations");
  Cost most;
  for (SceneObject* page : pages) {
    const Cost cost = Measure(game, *page);
    // Both maxima are independent and may come from different pages.
    most = {std::max(most.selecting, cost.selecting), std::max(most.allocations, cost.allocations)};
    MeasureTabs(game, *page);
  }
  Compare("ms to select an item, on the slowest page", most.selecting, 0, 8);
  Compare("most allocations in a frame in which nothing changes", most.allocations, 0, 0);
}

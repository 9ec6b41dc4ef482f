// Compares activating a page of 300 widgets with building it.
#include "engine/ui/widgets.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"

namespace {

const int kRounds = Times(500);
// Three widgets in each row make up the 300.
constexpr int kRows = 100;  // each with a button, a picture and a text

SceneObject& BuildPage(SceneObject& menu) {
  SceneObject& page = menu.AddChild("Page");
  for (int i = 0; i < kRows; ++i) {
    Button& button = page.AddChild("Button").Add<Button>();
    button.place = {Anchor::TopLeft, {0, static_cast<float>(-i)}, {300, 80}};
    button.Child<Image>("Icon").place = {Anchor::Left, {10, 0}, {64, 64}};
    button.Child<Text>("Label").text = "Battle";
  }
  return page;
}

}

int main() {
  SceneObject& menu = Create("Menu");
  menu.Add<Canvas>();
  // The page is built below an inactive menu, so the work of activating it falls into the second
  // measurement and not into the first.
  menu.SetActive(false);
  double building = 0, activating = 0;
  for (int round = 0; round < kRounds; ++round) {
    // Set inside the first lambda, because the page has to outlive it until Destroy.
    SceneObject* page = nullptr;
    building += SecondsOf([&] { page = &BuildPage(menu); });
    activating += SecondsOf([&] { menu.SetActive(true); });
    menu.SetActive(false);
    Destroy(page);
    // Runs between Destroy and the next round, outside both measurements.
    Frame::Run(0.02f);
  }
  std::printf("activating a page of 300 widgets takes %.0f us\n", activating / kRounds * 1e6);
  Compare("activating a page, relative to building it", activating / building, 0, 1);
}

// Compares activating a page of 300 widgets with building it. Activating may take as long as building.
#include <benchmark/benchmark.h>

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/ui/widgets.h"

namespace {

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

using Clock = std::chrono::steady_clock;
double SecondsOf(const auto& work) {
  const auto start = Clock::now();
  work();
  return std::chrono::duration<double>(Clock::now() - start).count();
}

void WakingAPage(benchmark::State& state) {
  SceneObject& menu = Create("Menu");
  menu.Add<Canvas>();
  menu.SetActive(false);
  double building = 0, waking = 0;
  for (auto step : state) {
    SceneObject* page = nullptr;
    building += SecondsOf([&] { page = &BuildPage(menu); });
    waking += SecondsOf([&] { menu.SetActive(true); });
    menu.SetActive(false);
    Destroy(page);
    Frame::Run(0.02f);
  }
  state.counters["waking / building"] = waking / building;
}
BENCHMARK(WakingAPage)->Unit(benchmark::kMicrosecond);

}

BENCHMARK_MAIN();

// Measures frames including drawing, which the processor does if there is no graphics card: in each arena,
// from its own views, at each quality that players can choose.
// usage: bench_drawing [FOLDER for a picture of each view]
#include <epoxy/gl.h>

#include <cstdio>
#include <filesystem>

#include "bench/length.h"
#include "content/content.h"
#include "content/match/maps.h"
#include "content/match/place.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/picture/camera.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "engine/storage/stores.h"
#include "engine/window/window.h"
#include "engine/world.h"
#include "game/framework/scene/quality_controller.h"
#include "services/device/device.h"

namespace {

// Loads one arena after another, places a camera and a few figures in it, and times frames from
// the arena's views at each quality. A quality is an index into this list, and the same number
// goes to the quality controller, so the order here matters. Opening an arena yields its views and
// the camera object, which is then moved from view to view while the fastest frame is sought. A
// line of output holds the times of one arena at one quality.
constexpr std::array kQualities{"AUTO", "LOW", "NORMAL", "MEDIUM", "HIGH", "ULTRA"};
constexpr float kFrameAt30 = 1.0f / 30;
constexpr int kFigures = 8;
const int kWarmUp = Times(3), kFrames = Times(8);  // frames
// In the shortest run Times gives 1, which leaves the first quality in the first arena.
const int kQualitiesShown = Times(std::ssize(kQualities)), kArenas = Times(std::ssize(MatchMaps()));

struct Shown {
  std::vector<LevelView> views;
  Ref<SceneObject> eye;
};

Shown Open(const std::string& arena) {
  Shown shown;
  // This only registers how the arena is built. Loading the scene below fills the result.
  Scenes::Register(arena, [&] {
    const PlacedLevel level = BuildLevel(Create("Level"), arena);
    AddPlace(level);
    SceneObject& eye = Create("Eye");
    eye.Add<RegistrationPlayerCamera>().MeinCamera = &eye.Add<Camera>();
    shown = {level.plan.views, &eye};
    shown.views.pop_back();  // the last one is for the map
  });
  Scenes::Load(arena);
  Frame::Run(kFrameAt30);
  // The fixed seed puts the figures in the same places in each run, so that results can be
  // compared.
  Random random(1);
  const auto figure = Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network");
  for (int i = 0; i < kFigures; ++i)
    Instantiate(*figure, {random.Between(-12, 12), 1.62f, random.Between(-12, 12)}, kNoTurn, nullptr);
  return shown;
}

// The fastest frame counts, because the machine may be busy.
double Milliseconds(Window& window) {
  double least = kInfinity;
  for (int frame = 0; frame < kWarmUp + kFrames; ++frame) {
    const double start = Clock::Shared().RealSeconds();
    Frame::Run(kFrameAt30);
    window.Show();
    // Waits until the drawing is finished. Otherwise the time could end while commands are still
    // queued.
    glFinish();
    // With 3 frames of warm-up and 8 measured ones, frames 0 to 2 don't count and 3 to 10 do.
    if (frame >= kWarmUp) least = std::min(least, (Clock::Shared().RealSeconds() - start) * 1000);
  }
  return least;
}

void Report(const std::string& arena, Window& window, const std::filesystem::path& pictures) {
  const Shown shown = Open(arena);
  for (int quality = 0; quality < kQualitiesShown; ++quality) {
    QualityController::Instance()->SetDeviceQualitySettings(static_cast<std::uint8_t>(quality));
    std::printf("%-8s %-6s", arena.c_str(), kQualities[static_cast<std::size_t>(quality)]);
    double all = 0;
    for (std::size_t view = 0; view < shown.views.size(); ++view) {
      shown.eye->SetPosition(shown.views[view].from);
      shown.eye->LookAt(shown.views[view].to);
      const double each = Milliseconds(window);
      all += each;
      std::printf(" %5.1f", each);
      // Pictures are taken after the measurement, so that writing them doesn't add to the times.
      if (pictures.empty()) continue;
      Frame::Run(kFrameAt30);
      Files::Write(pictures / Format("{0}-{1}-{2}.png", arena, quality, view + 1), window.Picture()->ToPng());
    }
    // The rate comes from the mean over the views: 4 views that take 80 ms together give 1000 * 4
    // / 80 = 50 frames a second.
    std::printf(" ms: %.0f frames a second\n", 1000 * static_cast<double>(shown.views.size()) / all);
  }
}

}

int main(int count, char** arguments) {
  Stores::OpenInMemory();
  Resources::AddFileKinds();
  StartWorld();
  RegisterContent();
  const std::filesystem::path pictures = count > 1 ? std::filesystem::absolute(arguments[1]) : "";
  try {
    const auto window = Window::Open({1280, 720});
    const GraphicsCard card = window->Card();
    if (card.isProcessor) Device::LackGraphicsCard();
    std::printf("%s\n", card.name.c_str());
    QualityController::Instance();  // before the arenas, because some depend on its settings
    for (int map = 0; map < kArenas; ++map)
      Report(MatchMaps()[static_cast<std::size_t>(map)].level, *window, pictures);
  } catch (const std::runtime_error& failure) {
    std::printf("no window: %s\n", failure.what());
    return 1;
  }
}

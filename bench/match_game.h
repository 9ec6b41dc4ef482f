// Runs a complete game on a simulated clock, as fast as possible, and measures it for benchmarks.
#pragma once

#include <malloc.h>

#include <cstdio>
#include <ctime>
#include <filesystem>

#include "app/rooms.h"
#include "app/services.h"
#include "bench/allocations.h"
#include "content/content.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/world.h"
#include "game/match/rules/room_menu.h"

inline double ProcessorSeconds() {
  return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}
inline double Megabytes() {
  return static_cast<double>(mallinfo2().uordblks) / 1e6;
}

// How often something was true, out of all times it was checked.
struct Share {
  long yes = 0, all = 0;
  void Count(bool holds) { yes += holds, ++all; }
  // Not a number if it was never checked.
  double Percent() const {
    return all > 0 ? 100.0 * static_cast<double>(yes) / static_cast<double>(all) : NAN;
  }
};

class Game {
 public:
  explicit Game(double framesPerSecond, int seed = 1) : step_(1 / framesPerSecond) {
    Clock::SetShared(&clock_);
    Random::Seed(static_cast<std::uint64_t>(seed));
    Log::SetHook([](Log::Kind, const std::string&, const Log::StackTrace&) {});
    Stores::OpenInMemory();
    Resources::AddFileKinds();
    StartWorld();
    StartRooms({}, StartServices({{}, folder_, false}));
    RegisterContent();
  }
  ~Game() {
    EndServices();
    std::filesystem::remove_all(folder_);
  }

  void PlayFrame() {
    clock_.Advance(step_);
    Frame::Run(static_cast<float>(step_));
  }
  float Step() const { return static_cast<float>(step_); }
  void Wait(double seconds) { clock_.Advance(seconds); }  // without playing frames

  // Goes from the first scene, or the menu after a match, into the next match. The autopilot does that.
  void Enter(const std::function<void()>& startAutopilot) {
    if (Scenes::Active().name != "MainScene") Scenes::Load(0);
    PlayFrame();
    startAutopilot();
    const auto isPlaying = [] {
      const auto* menu = Find<kv_RoomMenu>();
      return menu && menu->isPlaying;
    };
    while (!isPlaying()) PlayFrame();
  }

 private:
  SetClock clock_{DateTime(2024, 5, 17, 9, 30, 0, DateTime::Kind::Utc)};
  double step_;
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / Random().Guid();
};

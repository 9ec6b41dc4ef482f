// Measures what a match among bots costs, in real time at 60 frames per second: the processor time of the
// whole process, including all threads and system calls, and its highest memory use. If two builds print the
// same number at the end, they have played the same match.
// usage: bench_cost [seconds] [seed for the map]
#include <sys/resource.h>

#include <thread>

#include "app/autopilot.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "game/match/rules/game_manager.h"

namespace {

constexpr int kFramesPerSecond = 60;
constexpr int kUntilAllFight = 10;  // seconds at the start that don't count

rusage Used() {
  rusage used{};
  getrusage(RUSAGE_SELF, &used);
  return used;
}
double SecondsUsed() {
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
  };
  return seconds(Used().ru_utime) + seconds(Used().ru_stime);
}

// A hash of all players' positions in all frames so far.
class MatchNumber {
 public:
  void Add(kv_GameManager& match) {
    for (const auto& bot : match.Bots()) {
      for (const float part : {bot->Position().x, bot->Position().y, bot->Position().z})
        number_ = (number_ ^ std::bit_cast<std::uint32_t>(part)) * kPrime;
    }
  }
  std::uint32_t Get() const { return number_; }

 private:
  static constexpr std::uint32_t kPrime = 16777619;
  std::uint32_t number_ = 2166136261;
};

}

int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  const int seconds = number(1, Times(30));
  Game game(kFramesPerSecond, number(2, 1));
  game.Enter([&] { StartAutopilot(seconds + 2 * kUntilAllFight); });
  for (int i = 0; i < kUntilAllFight * kFramesPerSecond; ++i) game.PlayFrame();

  const Ref<kv_GameManager> manager = Find<kv_GameManager>();
  MatchNumber match;
  const double before = SecondsUsed();
  auto next = std::chrono::steady_clock::now();
  for (int i = 0; i < seconds * kFramesPerSecond; ++i) {
    game.PlayFrame();
    match.Add(*manager);
    next += std::chrono::nanoseconds(std::nano::den / kFramesPerSecond);
    std::this_thread::sleep_until(next);
  }
  std::printf("%s: %.2f %% of a core, %.1f MB, match %08x\n", Scenes::Active().name.c_str(),
              100 * (SecondsUsed() - before) / seconds, static_cast<double>(Used().ru_maxrss) / 1024,
              match.Get());
}

// Plays many matches in one program. Checks whether everyone can walk away from where they start, and whether
// objects or memory are left over.
// usage: bench_matches [matches]
#include "app/autopilot.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/time/routine_runner.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"

namespace {

constexpr int kRound = 12;      // seconds
constexpr float kWatched = 10;  // also seconds
constexpr float kWalked = 1;    // metres from the start: enough to count as walking
// One second each, because one direction may be blocked.
constexpr Key kTried[] = {Key::S, Key::D, Key::A, Key::W};

// A player who has started with the round, and how far they have moved.
struct Fighter {
  Ref<SceneObject> avatar;
  Vec3 start;
  float way = 0;

  bool Lives() const { return avatar && !avatar->Get<kv_PlayerDamageManager>()->IsDead(); }
};

std::vector<Fighter> FightersOf(kv_GameManager& match) {
  std::vector<Fighter> all{{match.OurPlayer, match.OurPlayer->Position()}};
  for (const auto& bot : match.Bots()) all.push_back({bot, bot->Position()});
  return all;
}

// Returns how many never left their starting position.
int WatchStart(Game& game, kv_GameManager& match) {
  // With teams, the last bot waits until the player's team is known.
  for (int frame = 0; frame < 3; ++frame) game.PlayFrame();
  std::vector<Fighter> fighters = FightersOf(match);
  if (fighters.size() != 8) std::printf("%zu fighters instead of 8\n", fighters.size());
  for (float time = 0; time < kWatched; time += game.Step()) {
    for (const Key key : kTried) Input::FeedKey(key, key == kTried[static_cast<int>(time) % 4]);
    game.PlayFrame();
    for (Fighter& one : fighters) {
      if (one.Lives()) one.way = std::max(one.way, Distance(one.avatar->Position(), one.start));
    }
  }
  for (const Key key : kTried) Input::FeedKey(key, false);
  int stuck = 0;
  for (const Fighter& one : fighters) {
    if (!one.Lives() || one.way > kWalked) continue;
    ++stuck;
    std::printf("%s, %s: %s stays at %.1f %.1f %.1f\n", Scenes::Active().name.c_str(),
                one.avatar == match.OurPlayer ? "the player" : "a bot", one.avatar->name.c_str(), one.start.x,
                one.start.y, one.start.z);
  }
  return stuck;
}

int CountObjects() {
  int count = 0;
  const std::function<void(const SceneObject&)> add = [&](const SceneObject& object) {
    ++count;
    for (const SceneObject* child : object.Children()) add(*child);
  };
  for (const SceneObject* root : SceneRoots()) add(*root);
  for (const SceneObject* root : PersistentRoots()) add(*root);
  return count;
}

void PlayMatches(Game& game, int matches) {
  std::printf("match  objects  routines  memory, MB\n");
  int stuck = 0;
  for (int match = 1; match <= matches; ++match) {
    game.Enter([] { StartAutopilot(kRound); });
    stuck += WatchStart(game, *Find<kv_GameManager>());
    while (Scenes::Active().name != "MainScene" || !Rooms::InLobby()) game.PlayFrame();
    for (float time = 0; time < 5; time += game.Step()) game.PlayFrame();
    DestroyNow(FindByName("Autopilot"));
    if (match <= 20 || match % 20 == 0)
      std::printf("%5d  %7d  %8zu  %10.1f\n", match, CountObjects(), RoutineRunner::Count(), Megabytes());
    std::fflush(stdout);
  }
  Compare("fighters that couldn't walk", stuck, 0, 0);
}

}

int main(int count, char** arguments) {
  Game game(60);
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  PlayMatches(game, count > 1 ? ToInt(arguments[1]).value_or(20) : Times(20));
}

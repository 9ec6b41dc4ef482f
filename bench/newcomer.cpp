// Measures how well the autopilot does against seven bots in a new account's first match.
// usage: bench_newcomer [seconds] [seed for the map] [frames per second]
#include "app/autopilot.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "game/framework/core/input_settings.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"

namespace {

// Lets the autopilot play a match frame by frame until the room menu says that it is finished, and
// prints a row for each minute. Time is the sum of the game's steps, not real time. The player's
// properties hold running totals, so a row shows the difference between two readings.
void PlayAmongBots(Game& game, int seconds) {
  game.Enter([seconds] { StartAutopilot(seconds); });
  const Ref<kv_RoomMenu> menu = Find<kv_RoomMenu>();
  const PlayerPtr player = Rooms::LocalPlayer();
  const auto count = [&](const char* key) { return Property<int>(player->Table(), key); };
  std::printf("%s\nminute  kills  deaths\n", Scenes::Active().name.c_str());
  float played = 0, alive = 0;
  for (int minute = 1; !menu->IsFinish; ++minute) {
    const int kills = count(PropiertiesKeys::KillsKey), deaths = count(PropiertiesKeys::DeathsKey);
    // The limit counts from the start of the match, 180 seconds for the third minute, so a step
    // that passes one limit shortens the next minute instead of adding up.
    for (; played < 60 * static_cast<float>(minute) && !menu->IsFinish; played += game.Step()) {
      game.PlayFrame();
      if (kv_GameManager::isAlive) alive += game.Step();
    }
    std::printf("%6d  %5d  %6d\n", minute, count(PropiertiesKeys::KillsKey) - kills,
                count(PropiertiesKeys::DeathsKey) - deaths);
  }
  const auto& ranks = menu->Playerlist;
  std::printf("all: %d kills, %d deaths, place %d of %d\n", count(PropiertiesKeys::KillsKey),
              count(PropiertiesKeys::DeathsKey),
              static_cast<int>(std::ranges::find(ranks, player) - ranks.begin()) + 1,
              static_cast<int>(ranks.size()));
  std::printf("%.0f %% of the time alive\n", 100 * alive / played);
}

}

int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  // Game takes the frame rate before the seed, the reverse of their order on the command line.
  Game game(number(3, 60), number(2, 1));
  InputSettings::ProposeAssists(false);  // as for all players with a mouse
  PlayAmongBots(game, number(1, Times(300)));
}

// Plays waves of monsters against four runners and a player who stands still. None of them can die. Measures
// how soon the monsters reach them, what they cost, and how much the room's master sends in the busiest
// second of a wave.
//
// usage: bench_monsters [waves] [frames per second]
#include "app/autopilot.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/trees/tree.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/new_bot.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"
#include "services/rooms/room_client.h"

namespace {

// Replaces the usual opponents with roaming runners, lets waves of monsters come, and prints a
// line for each wave. A link wrapped around the real one counts what is sent, and the watcher
// turns these counts into the busiest second. After each frame the watcher also restores the
// health of the player and runners, so that a wave always has its targets, and notes how near the
// monsters are. When the time of a wave is over, its monsters are killed and a new watcher starts.
constexpr int kRunners = 4;
constexpr float kWaveSeconds = 40;  // from the arrival of its last monster until all are killed
constexpr float kReach = 2.5f;      // metres
constexpr float kMoves = 0.5f;      // metres per second

constexpr const char* kRoaming = R"({ "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" },
  "needs": ["DataHolder"], "root": { "task": "Sequence", "children": [
    { "task": "GetPatrolPoint" }, { "task": "MoveToPos", "checkingTime": 1, "maxMovingTime": 12 } ] } })";

struct Sent {
  int calls = 0, streams = 0, bytes = 0;
};
// Shared between the link, which adds to it, and the watcher, which reads and clears it after each
// simulated second.
Sent sent;

// Counts everything sent to the service.
class CountingLink : public ClientLink {
 public:
  explicit CountingLink(std::unique_ptr<ClientLink> inner) : inner_(std::move(inner)) {}
  State GetState() const override { return inner_->GetState(); }
  Cause ClosedFor() const override { return inner_->ClosedFor(); }
  void Send(Delivery delivery, std::span<const std::byte> message) override {
    // Messages of which only the newest matters count as streams, all other kinds as calls. The
    // bytes are those of both together.
    ++(delivery == Delivery::Newest ? sent.streams : sent.calls);
    sent.bytes += static_cast<int>(message.size());
    inner_->Send(delivery, message);
  }
  void Flush(double seconds) override { inner_->Flush(seconds); }
  int RoundTrip() const override { return inner_->RoundTrip(); }
  std::optional<Arrived> Next() override { return inner_->Next(); }

 private:
  std::unique_ptr<ClientLink> inner_;
};

// Observes one wave, frame by frame.
class Watcher {
 public:
  void Look(kv_GameManager& match, float seconds) {
    seconds_ += seconds;
    if ((second_ += seconds) >= 1) {
      // The maxima are taken separately, so the calls, streams and bytes may come from different
      // seconds.
      busiest_ = {std::max(busiest_.calls, sent.calls), std::max(busiest_.streams, sent.streams),
                  std::max(busiest_.bytes, sent.bytes)};
      second_ = 0, sent = {};
    }
    std::vector<SceneObject*> targets;
    if (match.OurPlayer) targets.push_back(match.OurPlayer.Get());
    for (const auto& bot : match.Bots()) {
      // Everyone who isn't a monster is a target, which means the runners and the player.
      if (!bot->Get<kv_AISync>()->IsMorkin()) targets.push_back(bot.Get());
    }
    for (SceneObject* target : targets) {
      auto& health = *target->Get<kv_PlayerDamageManager>();
      // At most one blow per target and frame, however many hits it took. This must come before
      // the health is restored, because the missing health is the only sign of a blow.
      blows_ += health.health < health.maxHealth;
      health.health = health.maxHealth;
    }
    int alive = 0;
    for (const auto& bot : match.Bots()) {
      auto& twin = *bot->Get<kv_AISync>();
      // A monster without a behaviour tree can't act yet. Its time starts with the tree, so the
      // wait before that doesn't count towards its arrival.
      if (!twin.IsMorkin() || !twin.BehaviorInitializer()->BehaviorTree()) continue;
      ++alive;
      float nearest = kInfinity;
      for (const SceneObject* target : targets)
        nearest = std::min(nearest, Distance(target->Position(), bot->Position()));
      Life& life = lives_[bot.Get()];
      life.seconds += seconds;
      // Only the first arrival counts. A monster that loses its target and comes back keeps its
      // earlier time.
      if (nearest <= kReach && life.arrival < 0) life.arrival = life.seconds;
      // Standing still within reach of a target isn't idle, because there the monster has no
      // reason to move.
      idle_.Count(Length(twin.velocity) < kMoves && nearest > kReach);
    }
    most_ = std::max(most_, alive);
  }

  void Print(int wave, double share, double allocated) const {
    int arrived = 0;
    float sum = 0, last = 0;
    for (const auto& [monster, life] : lives_) {
      if (life.arrival < 0) continue;
      // The mean and the last time cover only monsters that arrived. The others show up as the
      // difference between the two counts in the output.
      ++arrived, sum += life.arrival, last = std::max(last, life.arrival);
    }
    std::printf("%4d %9d %8d %8.1f %7.1f %7.1f %% %12.1f %8.2f %% %12.1f %12d %8d %8d\n", wave, most_,
                arrived, sum / static_cast<float>(std::max(arrived, 1)), last, idle_.Percent(),
                blows_ / seconds_, share, allocated, busiest_.calls, busiest_.streams, busiest_.bytes);
  }

 private:
  struct Life {
    // An arrival of -1 means that it hasn't reached anyone yet.
    float seconds = 0, arrival = -1;  // since its behaviour tree started
  };
  std::map<const SceneObject*, Life> lives_;
  Share idle_;
  Sent busiest_;
  float seconds_ = 0, second_ = 0;
  int blows_ = 0, most_ = 0;
};

void AddRunners(kv_GameManager& match) {
  // The tree has to be known under its name before a bot is created from the template that refers
  // to it.
  Resources::Add("Trees/Roaming", std::make_shared<TreeFile>(Json::parse(kRoaming)));
  Template::Register("Prefabs/AI/BotTree", [](SceneObject& root) { root.Add<Tree>("Trees/Roaming"); });
  for (int i = 0; i < kRunners; ++i) match.SpawnBot({.team = Team::Players});
}

void KillAll(const kv_GameManager::BotList& bots) {
  kv_OnDamageInfo hit;
  hit.mDamage = 1000;  // more than any real hit
  hit.mFrom = Rooms::LocalPlayer()->nickname;
  // Goes through a copy, so that the loop stays valid even if a death changes the match's own
  // list.
  for (const auto& bot : kv_GameManager::BotList(bots)) {
    if (!bot || !bot->Get<kv_AISync>()->IsMorkin()) continue;
    // Repeats the hit until the victim is dead, instead of relying on a single one to be enough.
    auto& victim = *bot->Get<kv_PlayerDamageManager>();
    while (!victim.IsDead()) victim.GetDamage(hit);
  }
}

void Defend(Game& game, int waves) {
  game.Enter(StartAutopilotAgainstMonsters);
  Input::FeedKey(Key::F1, true);  // as if a person were using the controls: the autopilot then doesn't play
  auto& match = *Find<kv_GameManager>();
  AddRunners(match);
  std::printf(
      "wave  together  arrived  after s  last s    idle  blows a second    core  allocations a frame  calls  "
      "streams  bytes\n");
  for (int wave = 1; wave <= waves; ++wave) {
    Watcher watcher;
    const double before = ProcessorSeconds();
    float seconds = 0;
    std::int64_t allocated = 0;
    // This time stands still while monsters are spawning, but the total in seconds goes on. A wave
    // that takes 10 s to arrive thus lasts 50 s, and the figures below refer to all of them.
    for (float since = 0; since < kWaveSeconds;
         since += match.MorkinSpawnManager->IsSpawning() ? 0 : game.Step()) {
      const std::int64_t soFar = allocations;
      game.PlayFrame();
      allocated += allocations - soFar;
      seconds += game.Step();
      watcher.Look(match, game.Step());
    }
    // Both values are relative to simulated time. 1 s of processor time in 50 s is 2 % of a core.
    // Dividing by the seconds and multiplying by the step is the same as dividing by the frames:
    // 6,000 allocations in 50 s at 60 frames a second are 2 per frame.
    watcher.Print(wave, 100 * (ProcessorSeconds() - before) / seconds,
                  static_cast<double>(allocated) * game.Step() / seconds);
    KillAll(match.Bots());
  }
  std::printf("memory %.1f MB\n", Megabytes());
}

}

int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  Game game(number(2, 60));
  // Keeps the current way to open a link and wraps its result. This comes after the game has
  // started its rooms, and before a match is entered, so that the match's messages are counted.
  Rooms::SetService([open = RoomClient::Get().openLink] { return std::make_unique<CountingLink>(open()); });
  Defend(game, number(1, Times(15)));
}

// Measures how bots behave in a match, and what it costs: five minutes, played as fast as possible.
// usage: bench_match [seconds] [frames per second] [seed for the map]
#include "app/autopilot.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/round_time.h"

namespace {

// Lets the autopilot play one match on the simulated clock and observes the bots after each frame.
// The watcher keeps a short history per bot, from which it derives idling, getting stuck, pacing
// and conduct towards an enemy, and in the end compares the totals with accepted ranges. Processor
// time and allocations are taken around the game's frame alone or with the occasional extra
// measurement of the match's rules. The results are printed once the room's menu reports the end.
constexpr float kSquare = 5;        // metres
constexpr float kTooNear = 3;       // also metres, like all distances here
constexpr float kMoves = 0.5f;      // metres per second
constexpr float kStuckSeconds = 5;  // in one place without firing
constexpr float kPaces = 5;         // metres around a spot on which a bot runs back and forth
constexpr float kPacedSeconds = 8;  // for this long without firing
constexpr float kSight = 45;
constexpr int kMeasureEvery = 60;  // frames
constexpr float kHalfLevel = 60;   // no level is larger

using Square = std::pair<int, int>;
// Rounds down instead of towards zero: x = -1 gives -0.2 and thus square -1. A plain cast would
// give 0 and merge the squares on both sides of the axis.
Square SquareAt(Vec3 place) {
  return {static_cast<int>(std::floor(place.x / kSquare)), static_cast<int>(std::floor(place.z / kSquare))};
}

// The squares that have any ground, even if it is only a strip along a wall.
std::set<Square> AllSquares() {
  std::set<Square> all;
  // Goes through the centres of the squares, from -57.5 to 57.5, which makes 24 in each direction.
  for (float x = -kHalfLevel + kSquare / 2; x < kHalfLevel; x += kSquare) {
    for (float z = -kHalfLevel + kSquare / 2; z < kHalfLevel; z += kSquare) {
      const auto ground = NearestOnMesh({x, 0, z}, kSquare, 1);
      // The nearest ground may lie in a neighbouring square, which doesn't make this one walkable.
      if (ground && SquareAt(ground->position) == SquareAt({x, 0, z})) all.insert(SquareAt({x, 0, z}));
    }
  }
  return all;
}

// Checks each bot once per frame.
class Watcher {
 public:
  void Look(kv_GameManager& match, float seconds) {
    seconds_ += seconds;
    int dead = 0;
    for (const auto& bot : match.Bots()) {
      if (bot->Get<kv_PlayerDamageManager>()->IsDead()) {
        ++dead;
      } else {
        LookAt(*bot, match.Bots(), seconds);
      }
    }
    // Only a rise in the number of dead bots adds deaths; a drop means that some are back. The
    // sequence 0, 1, 2, 1, 2 gives 3 deaths.
    deaths_ += std::max(dead - lastDead_, 0);
    lastDead_ = dead;
  }

  // True as long as any bot was dead at the last look, not only in the frame of its death.
  bool SomebodyJustDied() const { return lastDead_ > 0; }

  void Print() const {
    const std::set<Square> all = AllSquares();
    const auto visited =
        std::count_if(all.begin(), all.end(), [this](const Square& one) { return visited_.contains(one); });
    Compare("kills a minute", deaths_ * 60 / seconds_, 12, 30);
    Compare("alive, but neither moving nor shooting, %", idle_.Percent(), 0, 4);
    Compare("times stuck for 5 s without a shot", stuck_, 0, 0);
    Compare("times back and forth for 8 s without a shot", paced_, 0, 0);
    Compare("enemy in sight, but facing away, %", backTurned_.Percent(), 0, 5);
    Compare("enemy in sight, but no shot, %", silent_.Percent(), 0, 60);
    Compare("within 3 m of the enemy, %", tooNear_.Percent(), 0, 10);
    Compare("metres to the nearest other", nearest_ / lookedAt_, 7, kInfinity);
    // The divisor is at least 1, so that a level without ground gives 0 instead of a division by
    // zero.
    Compare("squares of 5 m visited, %",
            100.0 * static_cast<double>(visited) / static_cast<double>(std::max<std::size_t>(all.size(), 1)),
            75, 100);
  }

 private:
  struct Rest {
    Vec3 before{0};  // position in the previous frame
    Vec3 place{0};   // where it has stayed since
    float seconds = 0;
  };

  // Like Rest, but for a wider circle: the way adds up all movement since the bot was last reset
  // to a new centre.
  struct Pace {
    Vec3 before{0}, around{0};
    float way = 0, seconds = 0;
  };

  void LookAt(SceneObject& bot, const kv_GameManager::BotList& others, float seconds) {
    const auto& twin = *bot.Get<kv_AISync>();
    const bool shoots = twin.WeaponState == "Firing";
    const Vec3 place = bot.Position();
    visited_.insert(SquareAt(place));

    Rest& rest = rests_[&bot];
    // The limit depends on the length of the frame: at 60 frames a second, a bot that moves less
    // than 0.5 / 60 = 0.0083 m counts as idle, unless it shoots.
    idle_.Count(Distance(place, std::exchange(rest.before, place)) < kMoves * seconds && !shoots);
    // A shot or more than 1 m from the resting place starts a new rest here. Smaller steps don't,
    // so trembling on the spot still counts as being stuck.
    if (shoots || Distance(place, rest.place) > 1) rest = {place, place, 0};
    LookAtPace(bot, shoots, seconds);
    const bool wasStuck = rest.seconds >= kStuckSeconds;
    rest.seconds += seconds;
    // Counts only the frame in which the time crosses the limit, so a bot that stays stuck for a
    // minute is counted once.
    if (!wasStuck && rest.seconds >= kStuckSeconds) ++stuck_;

    float nearest = kInfinity;
    for (const auto& other : others) {
      if (other.Get() != &bot) nearest = std::min(nearest, Distance(other->Position(), place));
    }
    nearest_ += nearest, ++lookedAt_;
    LookAtFight(bot, shoots);
  }

  void LookAtPace(SceneObject& bot, bool shoots, float seconds) {
    const Vec3 place = bot.Position();
    Pace& pace = paces_[&bot];
    pace.way += Distance(place, std::exchange(pace.before, place));
    if (shoots || Distance(place, pace.around) > kPaces) pace = {place, place, 0, 0};
    const bool wasPacing = pace.seconds >= kPacedSeconds;
    pace.seconds += seconds;
    // The way must exceed one metre per second on average. This leaves out bots that stand still,
    // which the check for being stuck covers. As there, one long episode counts once.
    if (!wasPacing && pace.seconds >= kPacedSeconds && pace.way > pace.seconds) ++paced_;
  }

  void LookAtFight(SceneObject& bot, bool shoots) {
    const auto* brain = bot.GetBelow<UnitBehaviorInitializer>();
    // Bots without a brain or a current enemy are left out of the shares below, instead of
    // counting as good or bad.
    if (!brain || !brain->DataHolder() || !brain->DataHolder()->Enemy.Exist()) return;
    const SceneObject& enemy = *brain->DataHolder()->Enemy.AttackTarget();
    const Vec3 way = enemy.Position() - bot.Position();
    tooNear_.Count(Length(way) < kTooNear);
    CastFilter others;
    // The ray starts inside the bot itself, which it would otherwise be able to hit.
    others.skip = &bot;
    const auto seen = Physics::Ray(bot.Position(), way, kSight, others);
    // Something else is in the way, or the enemy is out of range. The hit may be a part of the
    // enemy, hence the comparison of its root.
    if (!seen || &seen->object->Root() != &enemy) return;
    backTurned_.Count(Angle(bot.Forward(), way) > 90);
    silent_.Count(!shoots);  // includes the pauses between bursts
  }

  float seconds_ = 0;
  int deaths_ = 0, lastDead_ = 0, stuck_ = 0, paced_ = 0;
  Share idle_, backTurned_, silent_, tooNear_;
  double nearest_ = 0, lookedAt_ = 0;
  std::set<Square> visited_;
  std::map<const SceneObject*, Rest> rests_;
  std::map<const SceneObject*, Pace> paces_;
};

// Measures the match's own rules: lists, clock, manager and health. For this, it runs their frame hooks once
// more than the game does.
class FlowMeter {
 public:
  void Measure(kv_RoomMenu& menu) {
    parts_.assign({&menu, menu.RoundTime().Get(), menu.GameManager().Get()});
    for (auto* health : FindAll<kv_PlayerDamageManager>()) parts_.push_back(health);
    const std::int64_t before = allocations;
    const double start = clock_.RealSeconds();
    // All parts finish one step before any begins the next, in the order physics, frame, after the
    // frame. The pointers have the type of members of Component, so they work for each part and
    // still call its own override.
    for (const auto step : {&Steps::EachPhysicsStep, &Steps::EachFrame, &Steps::AfterFrame}) {
      for (Component* part : parts_) (part->*step)();
    }
    seconds_ += clock_.RealSeconds() - start;
    allocated_ += allocations - before;
    ++times_;
  }
  double Seconds() const { return seconds_ / times_; }
  double Allocations() const { return static_cast<double>(allocated_) / times_; }

 private:
  struct Steps : Component {  // makes the hooks public
    using Component::AfterFrame;
    using Component::EachFrame;
    using Component::EachPhysicsStep;
  };
  // A clock of its own, because Game replaces the shared one with a simulated clock, which only
  // moves when it is advanced.
  const Clock clock_;
  std::vector<Component*> parts_;
  double seconds_ = 0;
  std::int64_t allocated_ = 0;
  int times_ = 0;
};

void Fight(Game& game, int seconds) {
  game.Enter([seconds] { StartAutopilot(seconds); });

  std::printf("%s\n", Scenes::Active().name.c_str());
  Watcher watcher;
  double processor = 0;
  std::int64_t allocated = 0;
  int calmFrames = 0, frames = 0;
  FlowMeter flow;
  const Ref<kv_RoomMenu> menu = Find<kv_RoomMenu>();
  const Ref<kv_GameManager> match = Find<kv_GameManager>();
  while (!menu->IsFinish) {
    const std::int64_t soFar = allocations;
    const double before = ProcessorSeconds();
    game.PlayFrame();
    processor += ProcessorSeconds() - before;
    // Comes after the processor time was added up, so that the extra run of the hooks isn't
    // charged to the game.
    if (++frames % kMeasureEvery == 0) flow.Measure(*menu);
    if (!watcher.SomebodyJustDied()) allocated += allocations - soFar, ++calmFrames;
    watcher.Look(*match, game.Step());
  }
  watcher.Print();
  // Relative to simulated time: 9 s of processor time for 300 s of play are 3 %.
  Compare("processor time, % of a core", 100 * processor / (frames * game.Step()), 0, 5);
  // Scales the mean of the samples up to all frames: 10 us in each of 18,000 frames are 0.18 s,
  // which is 2 % of 9 s.
  Compare("the match's rules, % of a frame", 100 * flow.Seconds() * frames / processor, 0, 5);
  Compare("allocations by the rules in a frame", flow.Allocations(), 0, 1);
  std::printf("%.1f allocations in a frame without a death, %.1f MB of memory\n",
              static_cast<double>(allocated) / std::max(calmFrames, 1), Megabytes());
}

}

int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    // An argument that is missing or isn't a number falls back to the default.
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  Game game(number(2, 60), number(3, 1));
  Fight(game, number(1, Times(300)));
}

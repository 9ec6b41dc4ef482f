// How a newcomer fares among seven bots. He plays with keys and mouse, sees an enemy late, aims behind
// him and beside him, and runs after whoever is nearest. Or how the autopilot fares, a plain player.
// usage: bench_newcomer [seconds] [a number that draws the map] [plain]
#include "app/autopilot.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/game_manager.h"
#include "game/match/player_properties.h"
#include "game/player/mouse_look.h"
#include "game/player/player_damage_manager.h"
#include "services/rooms/client.h"

namespace {

constexpr float kReaction = 0.6f;          // seconds from seeing somebody to turning to him
constexpr float kLag = 0.25f;              // likewise, that his aim is behind
constexpr float kAside = 3;                // degrees that it is off at most, drawn anew after
constexpr float kSteady = 0.4f;            // seconds
constexpr float kFiresWithin = 6;          // degrees
constexpr float kSight = 40, kField = 45;  // metres; degrees to either side
constexpr float kNear = 6, kFar = 18;      // metres that he keeps to an enemy
constexpr float kTurn = 200;               // degrees a second
constexpr float kPivot = 0.9f;             // metres of a figure's root above the ground
constexpr float kAhead = 2;                // metres that his guide leads, an agent that knows the way
constexpr float kPatience = 1;             // seconds that it waits for him, then it comes back

class Newcomer {
 public:
  explicit Newcomer(kv_GameManager& match) : match_(&match), guide_(&Create("Guide").Add<NavAgent>()) {
    guide_->speed = 7;
  }

  void Play(float seconds) {
    const Camera* eyes = AppController::Instance()->PlayerCamera();
    const bool lives = match_->OurPlayer && !match_->OurPlayer->Get<kv_PlayerDamageManager>()->IsDead();
    if (!eyes || !lives) return LetGo();
    alive_ += seconds;
    const SceneObject* enemy = Nearest(eyes->Owner(), true);
    seenFor_ = enemy && enemy == enemy_ ? seenFor_ + seconds : 0;
    enemy_ = enemy;
    if (seenFor_ > kReaction) {
      Fight(eyes->Owner(), seconds);
    } else {
      Hunt(eyes->Owner(), seconds);
    }
  }
  float Alive() const { return alive_; }

 private:
  static void LetGo() {
    for (const Key key : {Key::W, Key::A, Key::S, Key::D, Key::MouseLeft}) Input::FeedKey(key, false);
  }

  const SceneObject* Nearest(const SceneObject& eyes, bool inSight) const {
    const SceneObject* nearest = nullptr;
    float distance = inSight ? kSight : kInfinity;
    for (const auto& bot : match_->Bots()) {
      const Vec3 way = bot->Position() - eyes.Position();
      if (Length(way) >= distance || bot->Get<kv_PlayerDamageManager>()->IsDead()) continue;
      if (inSight && (Angle(eyes.Forward(), way) > kField || !Sees(eyes, *bot))) continue;
      nearest = bot.Get(), distance = Length(way);
    }
    return nearest;
  }
  bool Sees(const SceneObject& eyes, const SceneObject& bot) const {
    CastFilter others;
    others.skip = match_->OurPlayer;
    const auto hit = Physics::Ray(eyes.Position(), bot.Position() - eyes.Position(), kSight, others);
    return hit && &hit->object->Root() == &bot;
  }

  void Fight(const SceneObject& eyes, float seconds) {
    aim_ = Lerp(aim_, enemy_->Position(), std::min(1.0f, seconds / kLag));
    steady_ -= seconds;
    if (steady_ <= 0) {
      steady_ = kSteady;
      Random& dice = Random::Shared();
      error_ = {dice.Between(-kAside, kAside), dice.Between(-kAside, kAside)};
      strafes_ = dice.Below(0, 2) == 0 ? Key::A : Key::D;
    }
    const float off = TurnTo(eyes, aim_, error_, seconds);
    const float distance = Distance(eyes.Position(), enemy_->Position());
    LetGo();
    Input::FeedKey(strafes_, true);
    if (distance > kFar) Input::FeedKey(Key::W, true);
    if (distance < kNear) Input::FeedKey(Key::S, true);
    Input::FeedKey(Key::MouseLeft, off < kFiresWithin);
  }

  // Behind his guide.
  void Hunt(const SceneObject& eyes, float seconds) {
    const SceneObject* prey = Nearest(eyes, false);
    const Vec3 feet = match_->OurPlayer->Position() - kUp * kPivot;
    SceneObject& guide = guide_->Owner();
    guide_->stopped = Distance(guide.Position(), feet) > kAhead;
    waits_ = guide_->stopped ? waits_ + seconds : 0;
    if (waits_ > kPatience) guide.SetPosition(feet);
    if (prey) guide_->SetDestination(prey->Position() - kUp * kPivot);
    aim_ = guide.Position() + kUp * 2.0f * kPivot;
    TurnTo(eyes, aim_, {}, seconds);
    LetGo();
    Input::FeedKey(Key::W, true);
  }

  // Gives how many degrees are left.
  float TurnTo(const SceneObject& eyes, Vec3 point, Vec2 error, float seconds) const {
    const Vec3 now = EulerAngles(LookRotation(eyes.Forward()));
    const Vec3 wanted = EulerAngles(LookRotation(point - eyes.Position()));
    const Vec2 left{DeltaAngle(now.y, wanted.y) + error.x, DeltaAngle(wanted.x, now.x) + error.y};
    const Vec2 turn = glm::clamp(left, -kTurn * seconds, kTurn * seconds);
    const Vec2 perPixel =
        Vec2(kv_MouseLook::sensitivityX(), kv_MouseLook::sensitivityY()) * pad_->sensitivity;
    Input::FeedMouseMovement(turn / perPixel);
    return glm::length(left);
  }

  Ref<kv_GameManager> match_;
  Ref<NavAgent> guide_;
  Ref<TouchPad> pad_ = Find<TouchPad>();
  const SceneObject* enemy_ = nullptr;
  float seenFor_ = 0, steady_ = 0, waits_ = 0, alive_ = 0;
  Vec3 aim_{0};
  Vec2 error_{0};
  Key strafes_ = Key::A;
};

void PlayAmongBots(Game& game, int seconds, bool isPlain) {
  game.Enter([seconds] { StartAutopilot(seconds); });
  if (!isPlain) CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  const Ref<kv_RoomMenu> menu = Find<kv_RoomMenu>();
  Newcomer hands(*menu->Get<kv_GameManager>());
  const PlayerPtr player = Rooms::LocalPlayer();
  const auto count = [&](const char* key) { return Property<int>(player->Table(), key); };
  std::printf("%s\nminute  kills  deaths\n", Scenes::Active().name.c_str());
  float played = 0;
  for (int minute = 1; !menu->IsFinish; ++minute) {
    const int kills = count(PropiertiesKeys::KillsKey), deaths = count(PropiertiesKeys::DeathsKey);
    for (; played < 60 * static_cast<float>(minute) && !menu->IsFinish; played += game.Step()) {
      if (!isPlain) hands.Play(game.Step());
      game.PlayFrame();
    }
    std::printf("%6d  %5d  %6d\n", minute, count(PropiertiesKeys::KillsKey) - kills,
                count(PropiertiesKeys::DeathsKey) - deaths);
  }
  const auto& ranks = menu->Playerlist;
  std::printf("all: %d kills, %d deaths, place %d of %d\n", count(PropiertiesKeys::KillsKey),
              count(PropiertiesKeys::DeathsKey),
              static_cast<int>(std::ranges::find(ranks, player) - ranks.begin()) + 1,
              static_cast<int>(ranks.size()));
  if (!isPlain) std::printf("%.0f %% of the time alive\n", 100 * hands.Alive() / played);
}

}

int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  Game game(60, number(2, 1));
  PlayAmongBots(game, number(1, Times(300)), count > 3 && arguments[3] == std::string_view("plain"));
}

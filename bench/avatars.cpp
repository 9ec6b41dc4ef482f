// Measures the avatars of eight players, compared with eight plain figures that walk the same way, each with
// a mover, an animator and hit boxes. Also measures all eight firing.
#include <cstdio>
#include <filesystem>

#include "app/services.h"
#include "bench/allocations.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "content/content.h"
#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/time/time.h"
#include "engine/world.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_sync.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/network_gun.h"
#include "services/rooms/client.h"
#include "services/rooms/local_link.h"
#include "services/rooms/network_view.h"
#include "services/rooms/session.h"

namespace {

constexpr int kPlayers = 8;
// Gives 20 messages and 10 shots per second for each player.
constexpr int kFramesPerSecond = 60, kFramesPerMessage = 3, kFramesPerShot = 6;
constexpr float kPace = 5, kCircle = 4;  // metres per second; radius of each walk
constexpr std::array kGuns{1, 16, 7};    // used one after another

// The position, aim and heading of one player.
struct Walk {
  Vec3 place{0}, velocity{0}, target{0};
  Quat heading = kNoTurn;

  Walk(int number, float seconds) {
    // Distance divided by radius is the angle in radians, so a round takes about 5 seconds. Adding
    // the number starts each player at another point of its circle.
    const float angle = seconds * kPace / kCircle + static_cast<float>(number);
    // Two rows of four circles, with centres at x = -15, -5, 5 and 15. They are 10 metres apart
    // and have a radius of 4, so neighbours stay at least 2 metres from each other.
    const Vec3 centre{static_cast<float>(number % 4) * 10 - 15, 0.9f, number < 4 ? -8.0f : 8.0f};
    const Vec3 out{std::sin(angle), 0, std::cos(angle)};
    place = centre + out * kCircle;
    // The derivative of the sine and cosine above: a vector of length 1 along the circle, scaled
    // to the pace.
    velocity = Vec3{out.z, 0, -out.x} * kPace;
    heading = LookRotation(velocity);
    target = place + heading * Vec3{0, 3 * std::sin(seconds), 8};
  }
};

// Makes the two stream methods public by name. A pointer taken through this type is still a
// pointer to a member of kv_PlayerSync, so it can be called on any avatar without a cast.
struct OpenSync : kv_PlayerSync {
  using kv_PlayerSync::ReadStream;
  using kv_PlayerSync::WriteStream;
};

// Simulates another player's game, as far as it is visible here.
class Other : public RoomSession::Listener {
 public:
  Other(const Clock& clock, int number, std::unique_ptr<ClientLink> link)
      : session_(clock, *this), number_(number) {
    session_.LocalPlayer()->nickname = "Player " + ToText(number);
    wire::Hello hello;
    // The same application, version and region that the local player uses in Bench and Meet.
    // Change them together, so that all eight look for the room in the same place.
    hello.application = "bench", hello.version = "1", hello.region = Region::eu;
    hello.username = session_.LocalPlayer()->nickname;
    session_.Connect(std::move(link), hello);
  }
  void Turn() {
    session_.Receive();
    session_.KeepAlive();
  }
  void Join() { session_.Join("bench"); }
  void Appear() {
    // Tell sends under this id, so Appear has to come before the first Tell.
    view_ = session_.NewViewId();
    session_.MakeObject({view_, session_.LocalPlayer()->actorNumber, "Player_Team_1", Vec3{0}, kNoTurn, {}});
  }
  // Sends a copy of the local player's message, with the values that differ.
  void Tell(Values message, float seconds) {
    const Walk walk(number_, seconds);
    // The gun changes every two seconds, and the number shifts the order between players. Player 1
    // after 3 seconds: 1.5 + 1 = 2.5, cut to 2, which picks the last gun, 7.
    const int gun = kGuns[static_cast<std::size_t>(seconds / 2 + static_cast<float>(number_)) % kGuns.size()];
    // The indexes follow the order in which the avatar writes its values, which is also the order
    // of the reads in MeasureMessage. If that order changes, these lines must change with it.
    message[0] = walk.place, message[1] = walk.heading;
    message[2] = session_.LocalPlayer()->nickname;
    message[3] = walk.target;
    message[6] = message[7] = gun;
    message[13] = walk.velocity;
    session_.SendStream(view_, message);
  }

 private:
  RoomSession session_;
  int number_, view_ = 0;
};

class Bench {
 public:
  Bench() : service_(clock_, [](auto...) { return true; }) {
    Clock::SetShared(&clock_);
    Random::Seed(1);
    Log::SetHook([](Log::Kind, const std::string&, const Log::StackTrace&) {});
    Stores::OpenInMemory();
    Resources::AddFileKinds();
    StartWorld();
    StartServices({{}, folder_, false});
    RegisterContent();
    Rooms::SetService([this] { return service_.Open(); });
    Rooms::SetApplicationId("bench");
    Rooms::SetNickname("Player 0");
    Rooms::SetPreferredRegion(Region::eu);
    // Receiving and sending are part of the local player's frame, so their cost is measured. The
    // other sessions do theirs in PlayElsewhere, outside the clock.
    Frame::At(Phase::Messages, Rooms::Receive);
    Frame::At(Phase::Sending, Rooms::Send);
    BoxCollider& ground = Create("Ground").Add<BoxCollider>();
    ground.size = {100, 1, 100};
    // Half the height below zero, so that the top of the ground lies at 0.
    ground.centre = {0, -0.5f, 0};
  }
  ~Bench() {
    // The services were given this folder, so they end before it is deleted.
    EndServices();
    std::filesystem::remove_all(folder_);
  }

  void Meet() {
    Own::Login();  // creates the account
    PlayFabManager::Instance()->LogIn();
    Rooms::Connect("1");
    // The local player is number 0, so the others start at 1. The Play calls between the steps
    // below let the messages travel: the room has to exist before the others join it, and they
    // must have joined before they create their avatars.
    for (int i = 1; i < kPlayers; ++i) others_.push_back(std::make_unique<Other>(clock_, i, service_.Open()));
    Play(0.5f);
    Rooms::Create("bench", {.maximum = kPlayers, .properties = {}, .lobbyKeys = {}});
    Play(0.2f);
    for (const auto& other : others_) other->Join();
    Play(0.2f);
    for (const auto& other : others_) other->Appear();
    own_ = Rooms::Instantiate("Player_Team_1", {0, 0.9f, 0}, kNoTurn);
    own_->name = "Player 0";
    Own::Profile()->updateNeeded = true;
    Play(1);
    // Writes the local avatar's real message once. PlayOthers uses it as the pattern for the
    // others, so nothing may call that before Meet has finished.
    StreamWriter out;
    (own_->Get<kv_PlayerSync>()->*&OpenSync::WriteStream)(out);
    message_ = out.Written();
    Compare("bytes of an avatar's message", static_cast<double>(wire::Pack(message_).size()), 0, 700);
  }

  // Microseconds per frame.
  double Avatars(float seconds) {
    // Three guns for two seconds each take six seconds, so ten are enough. The result of this
    // first run is dropped, which keeps the first use of a gun out of the measurement.
    PlayOthers(10);  // until every gun has been used once
    return PlayOthers(seconds);
  }

  // Measures the same walk with and without all players firing rifles at the ground in front of them. Without
  // shots, nothing falls, and the simulation rests.
  void MeasureFire() {
    PlayFiring(10);  // fills the object pools
    const int objects = CountObjects();
    double firing = 0, quiet = 0;
    // Firing and quiet parts alternate, so that a change in the machine's speed affects both sums
    // alike.
    for (int turn = 0; turn < Times(10); ++turn) {
      firing += PlayFiring(2);
      quiet += PlayOthers(2);
    }
    // Ends with fire, as the first count did, so that both counts are taken in the same situation.
    // At full length, ten turns of two seconds and these ten make the 30 seconds.
    PlayFiring(10);
    Compare("a frame in which eight fire, relative to one without shots", firing / quiet, 0, 1.6);
    Compare("objects after 30 seconds of fire, at most as after ten", CountObjects(), 0, objects);
  }

  // Fires through empty space, so that only the bullet's casts take time.
  static void MeasureBullet() {
    const int kSteps = Times(200'000);
    constexpr float kSpeed = 1500;
    SceneObject& object = Create("Bullet");
    object.SetPosition({0, 20, 0});
    auto& bullet = object.Add<kv_Bullet>();
    kv_BulletInitSettings shot;
    shot.isNetwork = true;
    shot.m_speed = kSpeed;
    bullet.SetUp(shot);
    const double flown = SecondsOf([&] {
      for (int i = 0; i < kSteps; ++i) bullet.Fly();
    });
    const float step = kSpeed * Time::FrameTime();
    std::vector<CastHit> hits;
    const double cast = SecondsOf([&] {
      for (int i = 0; i < kSteps; ++i) {
        // Moves the rays along as the bullet moves. With frames of 1/60 second, a step is 25
        // metres and each ray is 50 metres long; the second one covers the same stretch backwards.
        const Vec3 from{0, 20, static_cast<float>(i) * step};
        Physics::AllOnRay(from, kForward, 2 * step, hits);
        Physics::AllOnRay(from + kForward * (2 * step), -kForward, 2 * step, hits);
      }
    });
    DestroyNow(&object);
    Compare("a bullet's step, relative to its two casts", flown / cast, 0, 1.5);
  }

  // Everyone keeps walking while no messages arrive.
  void CountAllocations() {
    // The others send their values only when PlayOthers tells them to, so Play leaves them silent.
    // This takes the observed component from the local view too.
    own_->Get<NetworkView>()->observed = nullptr;
    Play(0.5f);
    std::vector<std::int64_t> counts(kFramesPerSecond);
    for (std::int64_t& count : counts) {
      PlayElsewhere();
      // Read after the other games have had their turn, because the counter covers the whole
      // program and their allocations don't belong to this frame.
      const auto before = allocations;
      PlayFrame();
      count = allocations - before;
    }
    // The median, because a few frames send messages that keep the connection open.
    std::ranges::nth_element(counts, counts.begin() + kFramesPerSecond / 2);
    // With 60 sorted counts, index 30 is the upper median. It is 0 only if at least 31 frames did
    // without an allocation.
    Compare("allocations in a frame without messages", static_cast<double>(counts[kFramesPerSecond / 2]), 0,
            0);
  }

  void MeasureMessage() {
    auto& sync = *FindAll<kv_PlayerSync>().back();
    const int kTimes = Times(200'000);
    // Applies the message once before the clock starts, so that the loop below measures a message
    // that brings nothing new.
    StreamReader first(message_);
    (sync.*&OpenSync::ReadStream)(first);
    // By now, it has its look and has reached the position in the message.
    for (int i = 0; i < kFramesPerSecond; ++i) PlayFrame();
    const double handled = SecondsOf([&] {
      for (int i = 0; i < kTimes; ++i) {
        StreamReader in(message_);
        (sync.*&OpenSync::ReadStream)(in);
      }
    });
    const double read = SecondsOf([&] {
      for (int i = 0; i < kTimes; ++i) {
        // Declared inside the loop, so each round fills new strings, as a first reading would.
        Vec3 place{0}, head{0}, velocity{0};
        Quat turn = kNoTurn, headTurn = kNoTurn;
        std::string name, team, state, look, skin, sawSkin;
        bool grounded = false;
        int gun = 0, primaryGun = 0, spent = 0, saw = 0;
        float knifeTime = 0;
        StreamReader in(message_);
        // Must list the values in the order and with the types in which the avatar wrote them.
        in.Read(place, turn, name, head, headTurn, grounded, gun, primaryGun, spent, saw, knifeTime, team,
                state, velocity, look, skin, sawSkin);
      }
    });
    Compare("a message without changes, relative to reading its values", handled / read, 0, 5);
  }

  double BareFigures(float seconds) {
    // Removes the avatars for good, including the local one, so this has to be the last
    // measurement.
    for (const kv_PlayerSync* avatar : FindAll<kv_PlayerSync>()) DestroyNow(&avatar->Owner());
    std::vector<CharacterMover*> movers;
    const auto figure = Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network");
    for (int i = 0; i < kPlayers; ++i) {
      SceneObject& object = Create("Figure");
      object.layer = Physics::Layer("Movers");
      object.SetPosition(Walk(i, 0).place);
      movers.push_back(&object.Add<CharacterMover>());
      auto* animator = Instantiate(*figure, &object).GetBelow<Animator>();
      animator->SetFloat("Z", kPace);
    }
    double spent = 0;
    for (int frame = 0; frame < Frames(seconds); ++frame) {
      // The steering is timed together with the frame, since the avatars' frames include theirs.
      spent += SecondsOf([&] {
        for (int i = 0; i < kPlayers; ++i) {
          const Walk walk(i, static_cast<float>(frame) / kFramesPerSecond);
          movers[i]->Owner().SetRotation(walk.heading);
          // Adds a fall of one metre per second, which presses the figure to the ground. Divided
          // by 60, a step is about 8 cm forward and 1.7 cm down.
          movers[i]->Move((walk.velocity - kUp) / static_cast<float>(kFramesPerSecond));
        }
      });
      spent += PlayFrame();
    }
    return spent / Frames(seconds) * 1e6;
  }

 private:
  static int Frames(float seconds) { return RoundToInt(seconds * kFramesPerSecond); }
  // Runs the service and the other games, which aren't measured.
  void PlayElsewhere() {
    service_.Run();
    for (const auto& other : others_) other->Turn();
  }
  double PlayFrame() {
    // The clock advances by the same time as the frame, but outside the measured part.
    clock_.Advance(1.0 / kFramesPerSecond);
    return SecondsOf([] { Frame::Run(1.0f / kFramesPerSecond); });
  }
  void Play(float seconds) {
    for (int frame = 0; frame < Frames(seconds); ++frame) PlayElsewhere(), PlayFrame();
  }
  double PlayFiring(float seconds) {
    isFiring_ = true;
    // Holds the local player's button as well, while isFiring_ makes PlayOthers call Fire for the
    // avatars. Both are undone afterwards, so that the next quiet part has no shots.
    CrossPlatformInputManager::Touch().Press("Attack");
    const double spent = PlayOthers(seconds);
    CrossPlatformInputManager::Touch().Release("Attack");
    isFiring_ = false;
    return spent;
  }
  static void Fire() {
    for (const kv_PlayerSync* avatar : FindAll<kv_PlayerSync>()) {
      const SceneObject& shooter = avatar->Owner();
      // An avatar may not hold a gun yet. The shot starts 0.6 above the avatar and sinks 0.1 per
      // metre: from a position at 0.9, a straight line reaches the ground after 15 metres.
      if (avatar->CurrenGun)
        avatar->CurrenGun->Fire(0.5f, shooter.Position() + kUp * 0.6f,
                                LookRotation(shooter.Forward() - kUp * 0.1f));
    }
  }
  static int CountObjects() {
    int count = 0;
    const std::function<void(const SceneObject&)> add = [&](const SceneObject& object) {
      ++count;
      for (const SceneObject* child : object.Children()) add(*child);
    };
    for (const SceneObject* root : SceneRoots()) add(*root);
    return count;
  }
  double PlayOthers(float seconds) {
    double spent = 0;
    // frame_ runs on across calls, so the walks continue where they stopped instead of jumping
    // back to the start.
    for (int frame = 0; frame < Frames(seconds); ++frame, ++frame_) {
      if (frame_ % kFramesPerMessage == 0) {
        for (const auto& other : others_)
          other->Tell(message_, static_cast<float>(frame_) / kFramesPerSecond);
      }
      PlayElsewhere();
      // The time for starting the shots counts as part of the frame. Sending the others' messages
      // above doesn't.
      if (isFiring_ && frame_ % kFramesPerShot == 0) spent += SecondsOf(Fire);
      spent += PlayFrame();
    }
    return spent / Frames(seconds) * 1e6;
  }

  // The order of these members matters. The service and the other players use the clock, and the
  // players hold links from the service, so they are declared after it and destroyed before it.
  SetClock clock_{DateTime(2024, 5, 17, 9, 30, 0, DateTime::Kind::Utc)};
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / Random().Guid();
  LocalRoomServer service_;
  std::vector<std::unique_ptr<Other>> others_;
  Ref<SceneObject> own_;
  Values message_;
  int frame_ = 0;
  bool isFiring_ = false;
};

}

int main() {
  Bench bench;
  bench.Meet();
  const double avatars = bench.Avatars(30);
  bench.MeasureFire();
  Bench::MeasureBullet();
  bench.CountAllocations();
  bench.MeasureMessage();
  // Covers as many seconds as the run with avatars, and comes last because it destroys them.
  const double figures = bench.BareFigures(30);
  std::printf("a frame takes %.0f us with eight avatars, and %.0f us with bare figures\n", avatars, figures);
  Compare("a frame with eight avatars, relative to bare figures", avatars / figures, 0, 1.5);
}

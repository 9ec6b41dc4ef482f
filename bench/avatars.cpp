// What the avatars of eight players cost, against eight bare figures that walk the same way: a mover, an
// animator and hit boxes.
#include <cstdio>
#include <filesystem>

#include "app/services.h"
#include "bench/allocations.h"
#include "content/content.h"
#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/world.h"
#include "game/backend/account/playfab_manager.h"
#include "game/player/player_sync.h"
#include "services/rooms/client.h"
#include "services/rooms/local_link.h"

namespace {

constexpr int kPlayers = 8;
constexpr int kFramesPerSecond = 60, kFramesPerMessage = 3;
constexpr float kPace = 5, kCircle = 4;  // metres a second; the radius on which each walks
constexpr std::array kGuns{1, 16, 7};    // drawn one after the other

// Where one of them walks, aims and looks.
struct Walk {
  Vec3 place{0}, velocity{0}, target{0};
  Quat heading = kNoTurn;

  Walk(int number, float seconds) {
    const float angle = seconds * kPace / kCircle + static_cast<float>(number);
    const Vec3 centre{static_cast<float>(number % 4) * 10 - 15, 0.9f, number < 4 ? -8.0f : 8.0f};
    const Vec3 out{std::sin(angle), 0, std::cos(angle)};
    place = centre + out * kCircle;
    velocity = Vec3{out.z, 0, -out.x} * kPace;
    heading = LookRotation(velocity);
    target = place + heading * Vec3{0, 3 * std::sin(seconds), 8};
  }
};

struct OpenSync : kv_PlayerSync {
  using kv_PlayerSync::ReadStream;
  using kv_PlayerSync::WriteStream;
};

// The game of somebody else, as far as he is seen here.
class Other : public RoomSession::Listener {
 public:
  Other(const Clock& clock, int number, std::unique_ptr<ClientLink> link)
      : session_(clock, *this), number_(number) {
    session_.LocalPlayer()->nickname = "Player " + ToText(number);
    wire::Hello hello;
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
    view_ = session_.NewViewId();
    session_.MakeObject({view_, session_.LocalPlayer()->actorNumber, "Player_Team_1", Vec3{0}, kNoTurn, {}});
  }
  // The local player's message with what differs.
  void Tell(Values message, float seconds) {
    const Walk walk(number_, seconds);
    const int gun = kGuns[static_cast<std::size_t>(seconds / 2 + static_cast<float>(number_)) % kGuns.size()];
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
    Frame::At(Phase::Messages, [this] {
      service_.Run();
      for (const auto& other : others_) other->Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
    BoxCollider& ground = Create("Ground").Add<BoxCollider>();
    ground.size = {100, 1, 100};
    ground.centre.y = -0.5f;
  }
  ~Bench() { std::filesystem::remove_all(folder_); }

  void Meet() {
    PlayFabManager::Instance()->PlayFabLogin();  // makes it
    PlayFabManager::Instance()->LogIn();
    Rooms::Connect("1");
    for (int i = 1; i < kPlayers; ++i) others_.push_back(std::make_unique<Other>(clock_, i, service_.Open()));
    Play(0.5f);
    Rooms::Create("bench", {.maximum = kPlayers, .properties = {}, .lobbyKeys = {}});
    Play(0.2f);
    for (const auto& other : others_) other->Join();
    Play(0.2f);
    for (const auto& other : others_) other->Appear();
    own_ = Rooms::Instantiate("Player_Team_1", {0, 0.9f, 0}, kNoTurn);
    own_->name = "Player 0";
    PlayFabManager::Instance()->PlayerSettings()->updateNeeded = true;
    Play(1);
    StreamWriter out;
    (own_->Get<kv_PlayerSync>()->*&OpenSync::WriteStream)(out);
    message_ = out.Written();
    std::printf("an avatar's message                      %6zu bytes (below 700)\n",
                wire::Pack(message_).size());
  }

  // Microseconds a frame. Frames in which nothing arrives must not ask for memory.
  double Avatars(float seconds) {
    PlayOthers(10);  // every gun has been drawn once
    quietFrames_ = quietAllocations_ = 0;
    const double time = PlayOthers(seconds);
    std::printf("allocations in a frame without messages  %6.2f\n",
                static_cast<double>(quietAllocations_) / quietFrames_);
    return time;
  }

  void MeasureMessage() const {
    auto& sync = *FindAll<kv_PlayerSync>().back();
    constexpr int kTimes = 200'000;
    const double handled = Seconds([&] {
      for (int i = 0; i < kTimes; ++i) {
        StreamReader in(message_);
        (sync.*&OpenSync::ReadStream)(in);
      }
    });
    Vec3 place{0}, head{0}, velocity{0};
    Quat turn = kNoTurn, headTurn = kNoTurn;
    std::string name, team, state, look, skin, saw;
    bool grounded = false;
    int gun = 0, primary = 0, spent = 0, blade = 0;
    float knife = 0;
    const double read = Seconds([&] {
      for (int i = 0; i < kTimes; ++i) {
        name.clear(), look.clear();
        StreamReader in(message_);
        in.Read(place, turn, name, head, headTurn, grounded, gun, primary, spent, blade, knife, team, state,
                velocity, look, skin, saw);
      }
    });
    std::printf("a message in which nothing has changed   %6.2f x of reading its values (at most 3)\n",
                handled / read);
  }

  double BareFigures(float seconds) {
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
    return Seconds([&] {
             for (int frame = 0; frame < Frames(seconds); ++frame) {
               for (int i = 0; i < kPlayers; ++i) {
                 const Walk walk(i, static_cast<float>(frame) / kFramesPerSecond);
                 movers[i]->Owner().SetRotation(walk.heading);
                 movers[i]->Move((walk.velocity - kUp) / static_cast<float>(kFramesPerSecond));
               }
               PlayFrame();
             }
           }) /
           Frames(seconds) * 1e6;
  }

 private:
  static int Frames(float seconds) { return RoundToInt(seconds * kFramesPerSecond); }
  static double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }
  void PlayFrame() {
    clock_.Advance(1.0 / kFramesPerSecond);
    Frame::Run(1.0f / kFramesPerSecond);
  }
  void Play(float seconds) {
    for (int frame = 0; frame < Frames(seconds); ++frame) PlayFrame();
  }
  double PlayOthers(float seconds) {
    double spent = 0;
    for (int frame = 0; frame < Frames(seconds); ++frame, ++frame_) {
      const bool tells = frame_ % kFramesPerMessage == 0;
      if (tells) {
        for (const auto& other : others_)
          other->Tell(message_, static_cast<float>(frame_) / kFramesPerSecond);
      }
      const auto before = allocations;
      spent += Seconds([&] { PlayFrame(); });
      if (!tells) quietAllocations_ += allocations - before, ++quietFrames_;
    }
    return spent / Frames(seconds) * 1e6;
  }

  SetClock clock_{DateTime(2024, 5, 17, 9, 30, 0, DateTime::Kind::Utc)};
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / Random().Guid();
  LocalRoomServer service_;
  std::vector<std::unique_ptr<Other>> others_;
  Ref<SceneObject> own_;
  Values message_;
  int frame_ = 0, quietFrames_ = 0;
  std::int64_t quietAllocations_ = 0;
};

}

int main() {
  Bench bench;
  bench.Meet();
  const double avatars = bench.Avatars(30);
  bench.MeasureMessage();
  const double figures = bench.BareFigures(30);
  std::printf(
      "a frame with eight avatars               %6.2f x of one with bare figures (at most 1.5): %.0f and "
      "%.0f microseconds\n",
      avatars / figures, avatars, figures);
}

#include "content/scenes/opening_film.h"

#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "game/match/tutorial/tutorial_pointers.h"
#include "game/match/weapons/gun.h"

namespace {

constexpr const char* kMusic = "Sounds/Music/siege";
constexpr float kBeat = 60 / 112.0f;  // seconds; the film is cut to the beat of its music
constexpr float kVolume = 0.25f;
constexpr float kFade = 0.5f;            // seconds from black at the start, and to black at the end
constexpr float kBar = 0.1f;             // height of the black bars, relative to the screen
constexpr float kRunning = 7;            // metres per second
constexpr float kBetweenRounds = 0.13f;  // seconds

struct Fighter {
  const char *character, *gun;
};
constexpr Fighter kRenn{"Character_01", "KS_Rifle_001"}, kRecruit{"Character_02", "KS_Rifle_002"},
    kIshan{"Character_03", "Sundral_Rifle_001"}, kMirel{"Character_15", "QUORL_Rifle_001"},
    kVeteran{"Character_20", "VK_Rifle_001"};

enum class Act { Run, Fire, Reload };

struct Role {
  Fighter fighter;
  Act act;
  Vec3 place;     // on the ground
  float yaw = 0;  // the direction in which they run or fire
};
struct View {
  Vec3 from, to;
};
// The camera moves evenly from the first view to the last.
struct Shot {
  int beats;
  View first, last;
  std::vector<Role> cast;
};

const std::array kShots{
    // The castle.
    Shot{4,
         {{15.5f, 13, -31}, {1, 2.5f, -1}},
         {{10.6f, 7.6f, -24.6f}, {0.8f, 2.4f, 0}},
         {{kRenn, Act::Fire, {0.4f, 0, 7.4f}},
          {kIshan, Act::Fire, {-1.4f, 0, 7.6f}},
          {kRecruit, Act::Run, {2, 0, -14}}}},
    // Two latecomers run through the gate, past the camera.
    Shot{3,
         {{1.6f, 0.5f, 1.2f}, {1.6f, 1.5f, -6}},
         {{1.5f, 0.6f, 2.6f}, {1.5f, 1.6f, -6}},
         {{kVeteran, Act::Run, {0.5f, 0, -7.4f}}, {kRecruit, Act::Run, {2.7f, 0, -9.6f}}}},
    // The range.
    Shot{4,
         {{-4.4f, 1, 9.4f}, {0, 1.45f, 7.4f}},
         {{-3.5f, 1, 10.3f}, {0.6f, 1.45f, 7}},
         {{kIshan, Act::Fire, {-1.7f, 0, 7.4f}},
          {kRenn, Act::Fire, {0.7f, 0, 8.2f}},
          {kMirel, Act::Fire, {2.9f, 0, 8.6f}},
          {kRecruit, Act::Run, {1.8f, 0, -7}}}},
    // One of them from below, against the sky.
    Shot{3,
         {{1.5f, 0.6f, 9.8f}, {0.4f, 1.6f, 7.4f}},
         {{1.1f, 0.75f, 9.1f}, {0.35f, 1.55f, 7.4f}},
         {{kRenn, Act::Reload, {0.4f, 0, 7.4f}},
          {kIshan, Act::Fire, {-1.7f, 0, 6.8f}},
          {kVeteran, Act::Fire, {2.4f, 0, 6}}}},
    // The entrance. Ends with what the player sees first.
    Shot{4,
         {{2.6f, 2.1f, -15.4f}, {1, 1.4f, -5}},
         {{1.5f, 1.6f, -13.4f}, {-8.16f, 1.6f, -10.8f}},
         {{kMirel, Act::Run, {-7.5f, 0, -13}, 52}}},
};

class Performer : public Component {
 public:
  Act act = Act::Run;

 private:
  void WhenEnabled() override {
    Animator& body = *Get<Animator>();
    body.SetBool("ReadyAttack", act == Act::Fire);
    body.SetBool("Fire", act == Act::Fire);
    if (act == Act::Reload) body.SetTrigger("Reload");
    if (act == Act::Run) {
      body.SetFloat("Z", kRunning);
      body.Play("Forward", 0, 0);  // already at full speed
    }
    nextRound_ = Time::Now() + Random::Shared().Between(0.0f, kBetweenRounds);
  }

  void EachFrame() override {
    SceneObject& figure = Owner();
    if (act == Act::Run)
      figure.SetPosition(figure.Position() + figure.Forward() * kRunning * Time::FrameTime());
    if (act != Act::Fire || !Time::Reached(nextRound_)) return;
    nextRound_ += kBetweenRounds;
    auto& gun = *figure.GetBelow<kv_Gun>();
    gun.AIFire(0, gun.muzzlePoint->Position(), figure.Rotation());
  }

  double nextRound_ = 0;
};

// Shows the current shot's figures, and moves the camera.
class Film : public Component {
 public:
  Ref<SceneObject> eye;
  Ref<CanvasGroup> dark;
  Ref<AudioSource> music;
  std::vector<Ref<SceneObject>> casts;  // one for each shot

 private:
  void WhenStarted() override { music->Play(); }
  // While the window is minimised, the film waits for the player.
  void WhenPaused(bool paused) override { Time::SetScale(paused ? 0 : 1); }
  void WhenDisabled() override { Time::SetScale(1); }

  void EachFrame() override {
    const PlayVideoClip& clock = *Get<PlayVideoClip>();
    const float time = clock.Position();
    dark->opacity = Clamp01(1 - std::min(time, clock.length - time) / kFade);
    music->volume = kVolume * (1 - dark->opacity);

    float beat = time / kBeat;
    std::size_t now = 0;
    while (now + 1 < kShots.size() && beat >= kShots[now].beats) beat -= kShots[now++].beats;
    for (std::size_t i = 0; i < casts.size(); ++i) casts[i]->SetActive(i == now);
    const auto& [beats, first, last, cast] = kShots[now];
    eye->SetPosition(Lerp(first.from, last.from, beat / beats));
    eye->LookAt(Lerp(first.to, last.to, beat / beats));
  }
};

SceneObject& AddCast(SceneObject& film, const Shot& shot) {
  SceneObject& cast = film.AddChild("Cast");
  cast.SetActive(false);
  for (const Role& role : shot.cast) {
    const auto& [character, gun] = role.fighter;
    // The guns of bots fire without an avatar.
    SceneObject& figure = AddFighter(character, std::string("AI/") + gun, role.place, role.yaw);
    figure.SetParent(&cast);
    figure.Add<Performer>().act = role.act;
  }
  return cast;
}

// Adds the black bars above and below the picture, and returns the curtain in front of it.
CanvasGroup& AddScreen(SceneObject& film) {
  SceneObject& screen = Pieces::NewScreen("FilmScreen");
  screen.SetParent(&film);
  const Vec2 beyond{2 * Look::kCorner, Look::kCorner};  // keeps their rounded corners off the screen
  Pieces::Ground(screen, "Above", {{0, 1 - kBar}, {1, 1}, {0.5f, 0}, {}, beyond}, Color::Black);
  Pieces::Ground(screen, "Below", {{0, 0}, {1, kBar}, {0.5f, 1}, {}, beyond}, Color::Black);
  return Pieces::Ground(screen, "Dark", Place(), Color::Black).With<CanvasGroup>();
}

}

PlayVideoClip& AddOpeningFilm(Camera& camera) {
  SceneObject& object = Create("Film");
  auto& clock = object.Add<PlayVideoClip>();
  auto& film = object.Add<Film>();
  film.eye = &camera.Owner();
  film.dark = &AddScreen(object);
  film.music = &AddMusic(kMusic, 0);
  film.music->Owner().SetParent(&object);
  for (const Shot& shot : kShots) {
    clock.length += static_cast<float>(shot.beats) * kBeat;
    film.casts.emplace_back(&AddCast(object, shot));
  }
  return clock;
}

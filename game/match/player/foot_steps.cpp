/*
 * Times and plays steps in the game that controls the avatar, and repeats them in the others.
 * EachFrame matches the speed to one of the paces, reads the tag of the ground and passes both to
 * Step. It also sends the pace's name and the tag, from which SyncSteps finds the pace in the
 * receiving game and calls Step there. Step sets nextStep_, which holds EachFrame back until the
 * next step is due.
 */
#include "game/match/player/foot_steps.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/time/time.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/rules/weather_controller.h"
#include "services/rooms/client.h"

namespace {

constexpr float kStands = 0.75f;  // metres per second; no steps at or below this speed
constexpr float kDeepest = 10;    // maximum distance to the ground, in metres
constexpr float kSplash = 0.5f;   // volume of the splash on wet ground, relative to the step

std::shared_ptr<Template> Source() {
  const kv_GameManager* const match = kv_UtilityHelper::GetGameManager();
  return match ? match->FootStepSounds : nullptr;
}

}

// A speed exactly at the limit between two paces makes no sound.
struct kv_FootSteps::Pace {
  const char* name;      // sent to other games
  float above, below;    // metres per second
  float length, volume;  // length: seconds
};

// The ranges meet without overlapping as long as m_minSpeed lies between kStands and m_maxSpeed,
// so a speed fits one pace at most. With the default values, 5 metres per second lies between 2
// and 8: a walk, with 0.45 seconds between steps and volume 0.4.
std::array<kv_FootSteps::Pace, 3> kv_FootSteps::Paces() const {
  return {{{"Crouch", kStands, m_minSpeed, audioStepLengthCrouch, audioVolumeCrouch},
           {"Walk", m_minSpeed, m_maxSpeed, audioStepLengthWalk, audioVolumeWalk},
           {"Run", m_maxSpeed, kInfinity, audioStepLengthRun, audioVolumeRun}}};
}

void kv_FootSteps::ListCalls(CallList& calls) {
  calls.Add("SyncSteps", &kv_FootSteps::SyncSteps, From::Controller);
}

void kv_FootSteps::WhenCreated() {
  characterController = Get<CharacterMover>();
  playerSync = Get<kv_PlayerSync>();
  navMeshAgent = Get<NavAgent>();
  movement = Get<kv_PlayerMovement>();
}

void kv_FootSteps::EachFrame() {
  if (!Time::Reached(nextStep_) || !characterController || !playerSync || !(isMine() || isLocalBot()) ||
      !playerSync->grounded || !Source())
    return;
  const float speed = Speed();
  for (const Pace& pace : Paces()) {
    if (speed <= pace.above || speed >= pace.below) continue;
    FeelGround();
    // Empty until a ray has hit tagged ground. nextStep_ is unchanged here, so the next frame
    // tries again.
    if (m_MaterialHit.empty()) return;
    if (CanSyncSteps && !Rooms::IsOffline())
      Call(&kv_FootSteps::SyncSteps, To::Others, Kept::No, std::string(pace.name), m_MaterialHit);
    Step(pace, m_MaterialHit, FootStepPosition->Position());
  }
}

float kv_FootSteps::Speed() const {
  // An avatar with a NavAgent takes its speed from there, even if it also has a movement
  // component.
  if (navMeshAgent) return Length(navMeshAgent->Velocity());
  return movement ? movement->velMagnitude : Length(characterController->Velocity());
}

void kv_FootSteps::FeelGround() {
  CastFilter ground;
  ground.layers = LayerBit(Physics::Layer("Default"));
  ground.surfaces = false;
  // Without a hit, the last tag stays, so steps go on sounding like the previous ground.
  if (const auto hit = Physics::Ray(Owner().Position(), -kUp, kDeepest, ground))
    m_MaterialHit = hit->object->tag;
}

void kv_FootSteps::SyncSteps(std::string kind, std::string surface) {
  for (const Pace& pace : Paces()) {
    if (pace.name == kind) Step(pace, surface, Owner().Position());
  }
}

void kv_FootSteps::Step(const Pace& pace, const std::string& surface, Vec3 place) {
  // Set before a sound is chosen, so silent ground also uses up the step's time.
  nextStep_ = Time::Now() + pace.length;
  const auto play = [&](const Sounds* sounds, float volume) {
    if (!sounds || sounds->empty()) return;
    const auto& sound = (*sounds)[Random::Shared().Below(0, static_cast<int>(sounds->size()))];
    kv_UtilityHelper::PlayClipAtPoint(sound, place, volume, Source(), PullManagers::FootStepAudio);
  };
  play(SoundsOf(surface), pace.volume);
  kv_GameManager* match = kv_UtilityHelper::GetGameManager();
  const auto* weather = match ? match->WeatherController() : nullptr;
  // The splash comes on top of the step's own sound, and even on silent ground: a walk at 0.4
  // splashes at 0.2.
  if (weather && weather->SplashesAt(place)) play(&m_WaterSounds, pace.volume * kSplash);
}

// Returns null for silent ground.
const kv_FootSteps::Sounds* kv_FootSteps::SoundsOf(const std::string& surface) const {
  const std::array<std::pair<const char*, const Sounds*>, 5> all{{{"Ground", &m_dirtSounds},
                                                                  {"Concrete", &m_concreteSounds},
                                                                  {"Wood", &m_WoodSounds},
                                                                  {"Metal", &m_MetalSounds},
                                                                  {"Water", &m_WaterSounds}}};
  for (const auto& [tag, sounds] : all) {
    if (surface == tag) return sounds;
  }
  return nullptr;
}

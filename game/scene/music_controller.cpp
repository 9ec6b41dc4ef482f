/*
 * Plays a match's music and, in the monster mode, sets its volume by the number of monsters around
 * the player's camera. WhenStarted settles the mode and the source once. AfterFrame then lets
 * FollowMonsters turn counts into timeAction and activeAction, and Fade moves the volume.
 */
#include "game/scene/music_controller.h"

#include "engine/picture/camera.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/match/game_manager.h"

namespace {

constexpr float kLoudest = 0.4f, kFading = 0.1f;     // volume, and its change per second
constexpr float kMostAction = 8, kEnoughAction = 4;  // seconds
constexpr float kWideZone = 400;                     // squared distance in metres
constexpr int kFight = 2;                            // monsters

}

void MusicController::WhenStarted() {
  if (!audioSource) audioSource = Get<AudioSource>();
  gameManager = AppController::Instance()->GameManager();
  followsMonsters_ = gameManager && gameManager->GetGameMode() == GameMode::GV;
  if (!audioSource) return;
  if (followsMonsters_) {
    audioSource->clip = GameMode_GV;
    // Starts silent but playing, since afterwards Fade changes the volume alone.
    audioSource->volume = 0;
  }
  audioSource->Play();
}

void MusicController::AfterFrame() {
  if (!followsMonsters_ || !audioSource) return;
  if (const Camera* camera = AppController::Instance()->PlayerCamera()) {
    FollowMonsters(camera->Owner());
  } else {
    Fade(0);
  }
}

void MusicController::FollowMonsters(const SceneObject& camera) {
  const AppController& app = *AppController::Instance();
  const int near = app.GetCountMorkinsInZone(camera.Position(), RadiusZone);
  if (near >= kFight && timeAction < kMostAction) timeAction += Time::FrameTime();
  if (near == 0) activeAction = false;
  // Comes after the reset above, so built-up time outlasts the monsters: with 6 seconds and nobody
  // left, the music holds until 2 have drained.
  if (timeAction > kEnoughAction) activeAction = true;
  Fade(activeAction ? kLoudest : 0);
  if (timeAction > 0 && app.GetCountMorkinsInZone(camera.Position(), kWideZone) <= kFight)
    timeAction -= Time::FrameTime();
}

void MusicController::Fade(float towards) {
  float& volume = audioSource->volume;
  const float step = kFading * Time::FrameTime();
  // The clamp stops the volume at the target; from 0 to 0.4 at 0.1 a second takes 4 seconds.
  volume = volume < towards ? std::min(volume + step, towards) : std::max(volume - step, towards);
}

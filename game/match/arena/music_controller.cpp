/*
 * Plays the match music and, in mode GV, ties its volume to the monsters around the camera.
 * Monsters are registered through AddMorkins in a static list that all controllers share. In each
 * frame FollowMonsters counts the near ones, updates a store of fighting time and lets Fade move
 * the volume one step.
 */
#include "game/match/arena/music_controller.h"

#include "engine/picture/camera.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"

namespace {

constexpr float kLoudest = 0.4f, kFading = 0.1f;     // volume, and its change per second
constexpr float kMostAction = 8, kEnoughAction = 4;  // seconds
constexpr float kWideZone = 400;                     // squared distance in metres
constexpr int kFight = 2;                            // monsters

// Dead bodies are detached from their fighter, so their root has no damage manager.
bool HasFighter(SceneObject& figure) {
  return figure.Root().Get<kv_PlayerDamageManager>();
}

}

void MusicController::WhenStarted() {
  if (!audioSource) audioSource = Get<AudioSource>();
  gameManager = kv_UtilityHelper::GetGameManager();
  followsMonsters_ = gameManager && gameManager->GetGameMode() == GameMode::GV;
  if (!audioSource) return;
  if (followsMonsters_) {
    audioSource->clip = GameMode_GV;
    // The clip starts silent and keeps running, so that later only the volume has to change.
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

void MusicController::AddMorkins(SceneObject& morkin) {
  MorkinsList.push_back(&morkin);
  // The list outlives a single scene, so references to monsters that are gone are dropped with
  // each addition.
  std::erase(MorkinsList, nullptr);
}

std::uint8_t MusicController::GetCountMorkinsInZone(Vec3 position, float zone) {
  std::uint8_t count = 0;
  for (const auto& morkin : MorkinsList) {
    if (!morkin || !HasFighter(*morkin)) continue;
    const Vec3 offset = morkin->Position() - position;
    // Both sides are squares, which saves the root: a zone of 100 means 10 m.
    if (glm::dot(offset, offset) < zone) ++count;
  }
  return count;
}

void MusicController::FollowMonsters(const SceneObject& camera) {
  const int near = GetCountMorkinsInZone(camera.Position(), RadiusZone);
  if (near >= kFight && timeAction < kMostAction) timeAction += Time::FrameTime();
  if (near == 0) activeAction = false;
  // Has to follow the check above: with more than 4 seconds stored, the music goes on even when no
  // monster is near. At 4 or less, it keeps its state until none is left.
  if (timeAction > kEnoughAction) activeAction = true;
  Fade(activeAction ? kLoudest : 0);
  // With two monsters near and a third within 20 m, the time grows and passes 4 after about four
  // seconds. With two or fewer within 20 m, this takes one frame's time away again.
  if (timeAction > 0 && GetCountMorkinsInZone(camera.Position(), kWideZone) <= kFight)
    timeAction -= Time::FrameTime();
}

void MusicController::Fade(float towards) {
  float& volume = audioSource->volume;
  const float step = kFading * Time::FrameTime();
  // The limits prevent overshooting. From silence to 0.4 takes four seconds.
  volume = volume < towards ? std::min(volume + step, towards) : std::max(volume - step, towards);
}

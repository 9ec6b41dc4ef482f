// Reloading: after a delay, shell by shell, or immediately.
#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/match/player/player_movement.h"
#include "game/match/weapons/gun.h"

namespace {

constexpr const char* kBodyLayer = "UpBodyLayer";
constexpr const char* kShellState = "Reload_Repeat_Idle";  // plays once for each shell
constexpr float kPaceBeyondClip = 1.2f;  // makes the animation end slightly before the reload
constexpr float kAfterShells = 0.3f;     // seconds

// Returns the length of the first animation whose name has this ending, or 0 if there is none.
float LengthOf(const kv_Gun::Override& clips, std::string_view ending) {
  if (!clips) return 0;
  for (const auto& clip : clips->Clips()) {
    if (ToLower(clip->Name()).ends_with(ending)) return clip->length;
  }
  return 0;
}

}

void kv_Gun::reload(bool fast, float weit) {
  isAmed = false;
  CanFire = false;
  if (isReloading) return;  // the gun can fire again after the current reload
  if (NumberOfClips() < 1) {
    CanAim = CanFire = true;
    return;
  }
  StopRoutine(reloading_);  // it may still be waiting to start
  reloading_ = StartRoutine(Reload(fast, weit));
}

Routine kv_Gun::Reload(bool fast, float delay) {
  if (!fast && delay > 0) co_await Seconds(delay);
  if (bulletsLeft >= bulletsPerClip || NumberOfClips() < 1) {
    CanFire = true;
    co_return;
  }
  AnimateReload();
  isReloading = true;
  SetNumberOfClips(NumberOfClips() - 1);
  if (!fast && IsShellByShell()) {
    co_await InsertShells();
  } else if (!fast) {
    if (ReloadSound && Source) Source->PlayOnce(ReloadSound);
    co_await Seconds(reloadTime);
  }
  FinishReload();
}

void kv_Gun::AnimateReload() {
  if (!Animat || Is(weaponType::Knife) || Is(weaponType::Launcher)) return;
  Animat->SetBool("Reload_Repeat", IsShellByShell());
  Animat->SetTrigger("Reload");
  const Override clips = AnimController(false);
  const float length = LengthOf(clips, IsShellByShell() ? "reloading_idle" : "reloading");
  if (length <= 0 || reloadTime <= 0) return;
  Animat->speed = IsShellByShell() ? length * static_cast<float>(bulletsPerClip) / reloadTime
                                   : length / reloadTime * kPaceBeyondClip;
}

// Adds a shell each time the animation has played. Without the animation, the clip is filled at the end.
Routine kv_Gun::InsertShells() {
  const int layer = Animat ? Animat->Layer(kBodyLayer) : -1;
  for (int missing = layer < 0 ? 0 : bulletsPerClip - bulletsLeft; missing > 0 && Animat;) {
    co_await NextFrame();
    const AnimatorState now = Animat->State(layer);
    if (now.name != kShellState || now.time < 1) continue;
    Animat->Play(kShellState, layer, 0);
    if (ReloadSound && Source) Source->PlayOnce(ReloadSound);
    --missing;
    ++bulletsLeft;
  }
  if (Animat) Animat->SetBool("Reload_Repeat", false);
  const float finish = LengthOf(AnimController(false), "reloading_finish");
  if (finish > 0) co_await Seconds(finish);
  if (TakeSound && Source) Source->PlayOnce(TakeSound);
  co_await Seconds(kAfterShells);
}

void kv_Gun::FinishReload() {
  bulletsLeft = bulletsPerClip;
  if (Animat) Animat->speed = 1;
  isReloading = false;
  CanAim = CanFire = true;
}

// CanAim is false during a melee attack or a throw.
bool kv_Gun::m_CanReload() const {
  if (!CanAim) return false;
  const kv_PlayerMovement* const mover = controller();
  if (!mover || mover->sprint || bulletsLeft >= bulletsPerClip || NumberOfClips() < 1) return false;
  return !Is(weaponType::Knife) || !IsDue();
}

void kv_Gun::CheckReloading() {
  ReloadsEmptyClip();
}
bool kv_Gun::ReloadsEmptyClip() {
  if (bulletsLeft > 0 || NumberOfClips() < 1) return false;
  reload(false, 0);
  return true;
}

void kv_Gun::StopReloading() {
  if (!isReloading) return;
  StopRoutine(reloading_);
  isReloading = false;
  CanAim = CanFire = true;
  if (!Animat) return;
  Animat->speed = 1;
  Animat->SetBool("Reload_Repeat", false);
}

void kv_Gun::OnPickUpAmmo(int t_clips) {
  if (!infinite && clipsLeft < maxNumberOfClips) clipsLeft = std::min(clipsLeft + t_clips, maxNumberOfClips);
}

#include "game/widgets/opening_crate.h"

#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/widgets/item_widgets.h"

namespace {

constexpr float kShaking = 0.7f, kOpening = 0.35f, kShining = 0.45f;  // seconds
constexpr float kJolts = 5, kTilt = 7;                                // number of jolts; degrees
constexpr float kJump = 0.12f;                                        // metres
constexpr float kLidUp = 105, kTooFar = 25;  // degrees; kTooFar: how far the lid swings beyond that, and back
constexpr float kTurn = 30;                  // degrees per second; turns the light

}

void OpeningCrate::WhenEnabled() {
  age_ = 0;
  isUnlocked_ = isOpen_ = false;
  light->Owner().SetLocalScale(Vec3(0));
  if (crate_) Destroy(crate_.Get());
  const auto model = Resources::Load<Template>("Crates/" + picture);
  crate_ = model ? &Instantiate(*model, stand.Get()) : nullptr;
}

void OpeningCrate::Finish() {
  if (!std::exchange(isOpen_, true)) OnOpened.Raise();
}

void OpeningCrate::EachFrame() {
  age_ += Time::FrameTime();  // FrameTime is limited, so even a slow device shows the animation
  if (age_ < kShaking) return Shake(age_ / kShaking);
  if (!std::exchange(isUnlocked_, true)) {
    sound->Play();
    light->UpdateView(rarity);
  }
  LiftLid(Clamp01((age_ - kShaking) / kOpening));
  if (age_ >= kShaking + kOpening + kShining) Finish();
}

// Shakes harder and harder.
void OpeningCrate::Shake(float share) {
  if (!crate_) return;
  const float swing = std::sin(share * kJolts * 2 * kPi) * share;
  crate_->SetLocalPose(kUp * std::abs(swing) * kJump, Euler(0, 0, kTilt * swing));
}

void OpeningCrate::LiftLid(float share) {
  light->Owner().SetLocalScale(Vec3(std::sqrt(share)));
  light->Owner().SetLocalEulerAngles({0, 0, kTurn * age_});
  if (!crate_) return;
  const float angle = kLidUp * share + kTooFar * std::sin(share * kPi);
  crate_->SetLocalPose(Vec3(0), kNoTurn);
  crate_->FindChild("Lid")->SetLocalRotation(Euler(-angle, 0, 0));
}

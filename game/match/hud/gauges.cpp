/*
 * Turns health, armour and ammunition into texts, bar fills and colours. The setters for health,
 * armour, rounds and notes remember what they last displayed and leave the widgets alone while it
 * stays the same, so they can be called in every frame. SetHp also passes the player's need for
 * healing on to the medikit button, before that comparison.
 */
#include "game/match/hud/gauges.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/pictures.h"
#include "game/match/hud/hud.h"

namespace {

constexpr float kLowHealth = 0.1f;  // share of the maximum health

std::string FourDigits(float value) {
  return Format("{0:0000}", RoundToInt(value));
}

void SwitchObject(SceneObject& object, bool show) {
  if (object.ActiveSelf() != show) object.SetActive(show);
}

}

void HPController::SetHp(float currentHp, float maxHp, float regeneration) {
  using State = MedKitButtonController::MedKitButtonState;
  // A maximum of 0 is replaced by 1 to avoid dividing by zero. With 10 of 100 the share is 0.1,
  // which still counts as low.
  const float share = currentHp / (maxHp > 0 ? maxHp : 1);
  const bool low = share <= kLowHealth;
  if (medKitButtonController) {  // even if the health is the same: the player may have got medikits
    // Healing takes precedence over low health, so the button doesn't ask for a medikit while one
    // is working.
    medKitButtonController->SwitchState(regeneration > 0 ? State::Active
                                        : low            ? State::NeedTouse
                                                         : State::Default,
                                        regeneration);
  }
  if (currentHp == CurrentValue) return;
  CurrentValue = currentHp;
  _lblCount->color = _progress->tint = _icon->tint = low ? zeroColor : normalColor;
  _lblCount->text = FourDigits(currentHp);
  // The share is scaled to the part of the picture that the bar covers: half health gives 0.5 *
  // 0.624 = 0.312.
  _progress->fill = share * maxProgress;
}

void ArmorController::SetArmor(float current, float max) {
  if (current == CurrentValue) return;
  CurrentValue = current;
  _lblCount->color = current == 0 ? zeroColor : normalColor;
  _lblCount->text = FourDigits(current);
  _progress->fill = current / std::max(max, 1.0f) * maxProgress;
}

// Shows no numbers until a gun sets them.
void AmmoController::WhenCreated() {
  SetBulletsLeft(0, 1, false);
  _lblCountCurrent->text = _lblCountTotal->text = "";
  // The default has a clip of 0, which SetBulletsLeft can't produce because it raises the clip to
  // at least 1. So the first real call differs from it and replaces the blank texts.
  shown_ = {};
}

void AmmoController::SetBulletsLeft(int bulletsLeft, int bulletsPerClip, bool isReloading) {
  const Rounds rounds{bulletsLeft, std::max(bulletsPerClip, 1), isReloading};
  if (rounds == shown_) return;  // called in every frame
  shown_ = rounds;
  _lblCountCurrent->text = Format("{0:00}", rounds.left);
  _lblCountTotal->text = Format("{0:000}", rounds.ofClip);
  if (rechange) SwitchObject(*rechange, isReloading);
  if (_progress) SwitchObject(_progress->Owner(), !isReloading);
  if (progressScroll) SwitchObject(progressScroll->Owner(), !isReloading);
  // The bars are hidden now. The end of reloading changes `rounds`, so that call gets past the
  // comparison above and fills them, for example to 0.5 for 15 of 30.
  if (isReloading) return;
  const float share = static_cast<float>(rounds.left) / static_cast<float>(rounds.ofClip);
  if (_progress) _progress->fill = share;
  if (progressScroll) progressScroll->SetSize(share);
}

bool AmmoController::SetWeaponIcon(const std::string& name) {
  // Looked up first, so that an unknown name leaves the old icon in place.
  auto sprite = PictureOf(name);
  if (!sprite) return false;
  _weaponIcon->sprite = std::move(sprite);
  return true;
}

void AmmoController::SetRoundsColor(Color color) {
  _lblCountCurrent->color = color;
  if (_progress) _progress->tint = color;
}

void AmmoController::SetNote(const std::string& note) {
  if (!pickUpNote || note == note_) return;
  note_ = note;
  pickUpNote->Owner().Parent()->SetActive(!note.empty());
  pickUpNote->text = Replace(note, "<size=20>", "<size=34>");  // large enough to read on a phone
}

/*
 * Feeds the HUD's ammunition display from the gun manager once per frame. The displayed number of
 * rounds glides towards the real one, and its colour pulses towards red when few are left. Pick-up
 * events add messages to a list that ages each frame; the newest is shown briefly, and after that
 * its place is taken by advice on ammunition. Without an AmmoController the values and messages
 * are still kept up to date, but nothing is displayed.
 */
#include "game/match/weapons/weapons_ui.h"

#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/time/time.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/texts/localization.h"
#include "game/match/event_handler.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/supply_drops.h"
#include "services/backend/records/item_settings.h"

namespace {

constexpr float kNoteShows = 3;          // seconds for which the HUD shows a new message
constexpr float kLastMagazineShows = 5;  // seconds; covers the time for reloading

// Oscillates between 0 and 1, about once per second.
float Pulse() {
  constexpr double kRate = 6;
  return static_cast<float>(std::cos(Time::Now() * kRate)) * 0.5f + 0.5f;
}

std::string NoteOf(const std::string& key, const std::string& amount) {
  return Localization::GetValue(key, {}) + " <size=20><color=orange>" + amount + "</color></size>";
}

}

void kv_WeaponsUI::WhenCreated() {
  GManager = Get<kv_GunManager>();
}

void kv_WeaponsUI::WhenStarted() {
  const auto* manager = kv_UtilityHelper::GetGameManager();
  const auto* room = manager ? manager->Get<kv_RoomMenu>() : nullptr;
  if (room && room->GamePlayHUD) _ammoController = room->GamePlayHUD->Owner().GetBelow<AmmoController>(true);
}

void kv_WeaponsUI::WhenEnabled() {
  kv_EventHandler::OnKitAmmo.Hear(this, &kv_WeaponsUI::OnPickUpAmmo);
  kv_EventHandler::OnPickUp.Hear(this, &kv_WeaponsUI::OnPicUpMedKit);
}

void kv_WeaponsUI::OnPickUpAmmo(int m_clips) {
  notifications_.push_back({NoteOf(PickAmmoMsn, ToText(m_clips)), TimeToShowNotify});
}
void kv_WeaponsUI::OnPicUpMedKit(float t_amount) {
  notifications_.push_back({NoteOf(PickMedKitMsn, ToText(t_amount)), TimeToShowNotify});
}

void kv_WeaponsUI::EachFrame() {
  CurrentGun = GManager->CurrentGun();
  // Renewed in each frame with a spare clip, so it keeps the moment when the last one was used.
  // AdviceOnAmmo measures from there.
  if (GManager->HoldsGun() && CurrentGun->NumberOfClips() > 0) hadSpare_ = Time::Now();
  // Comes before the return below, so messages also run out while a knife is shown.
  AgeNotes();
  // During a melee attack or a throw, show the gun that will be drawn again afterwards.
  const auto* const shown = GManager->HoldsGun() ? CurrentGun.Get() : GManager->Gun(GManager->PrimaryGunId());
  if (!shown || shown->Is(kv_Gun::weaponType::Knife)) return;
  const kv_Gun& gun = *shown;
  // A burst is always fired completely, so it may take more rounds than the clip still has.
  const auto roundsLeft = static_cast<float>(std::max(gun.bulletsLeft, 0));
  // Covers a share of the remaining distance per frame: at 60 frames per second about 3.87 / 60 =
  // 6%. From 30 to 20 rounds, the first step leads to about 29.4.
  if (BulletLeft != roundsLeft)
    BulletLeft = Lerp(BulletLeft, roundsLeft, Time::FrameTime() * BulletFactorReconpen);
  // Starts from the previous colour: near 1, Pulse() takes it almost to the target, and near 0 it
  // hardly changes.
  m_color = Lerp(m_color, IsLow(gun) ? AmmoLow : AmmoNormal, Pulse());
  if (_ammoController) ShowRounds(gun);
}

// Judges the displayed number, not the real one, so that the colour agrees with the figure. With a
// limit of 5, a displayed 5.4 rounds to 5 and is low, while 5.6 rounds to 6 and is not.
bool kv_WeaponsUI::IsLow(const kv_Gun& gun) const {
  using enum kv_Gun::weaponType;
  const bool fewAtATime = gun.Is(Shotgun) || gun.Is(Sniper) || gun.Is(Launcher);
  return RoundToInt(BulletLeft) <= (fewAtATime ? isLowBulletSniper : isLowBullet);
}

void kv_WeaponsUI::ShowRounds(const kv_Gun& gun) {
  // The icon is handed over only when it changes; the rounds and colour are set on each call.
  if (gun.previewIcon != lastPreviewIcon) {
    lastPreviewIcon = gun.previewIcon;
    _ammoController->SetWeaponIcon(lastPreviewIcon);
  }
  _ammoController->SetBulletsLeft(RoundToInt(BulletLeft), gun.bulletsPerClip, gun.isReloading);
  _ammoController->SetRoundsColor(m_color);
}

void kv_WeaponsUI::AgeNotes() {
  for (Note& note : notifications_) note.secondsLeft -= Time::FrameTime();
  std::erase_if(notifications_, [](const Note& note) { return note.secondsLeft <= 0; });
  if (!_ammoController) return;
  // New messages are added at the end, so back() is the latest. With 15 seconds in total and 3 on
  // the HUD, it shows while more than 12 are left. It then stays in Notifications() for the rest.
  const bool isNew =
      !notifications_.empty() && notifications_.back().secondsLeft > TimeToShowNotify - kNoteShows;
  if (isNew) return _ammoController->SetNote(notifications_.back().text);
  _ammoController->SetNote(AdviceOnAmmo());
}

// The checks run from the least urgent case to the most: a spare clip needs no advice, and rounds
// in the gun or a reload only call for a short notice. With nothing left, a kit that is already on
// its way comes before the advice to call one.
std::string kv_WeaponsUI::AdviceOnAmmo() const {
  if (!GManager->HoldsGun() || CurrentGun->NumberOfClips() > 0) return {};
  if (CurrentGun->isReloading || CurrentGun->bulletsLeft > 0) {
    // If the last spare clip was seen at second 100, the notice shows until second 105.
    const bool isNews = Time::Now() - hadSpare_ < kLastMagazineShows;
    return isNews ? Localization::GetValue("gp_last_magazine", {}) : std::string();
  }
  if (IsAmmoCalled()) return Localization::GetValue("gp_fetch_ammo", {});
  const auto* calls = Get<kv_InstanceEventKit>();
  const bool hasKeys = CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Hardware;
  // Calling needs a key press, so players without hardware input are told to look for ammunition,
  // as are those with no kits left.
  const bool canCall = hasKeys && calls && calls->AmmoKitAmount > 0;
  if (!canCall) return Localization::GetValue("gp_find_ammo", {});
  if (Input::WithGamepad()) return Localization::GetValue(CallAmmoPadMsn, {});
  // Key::J repeats the default of kv_InstanceEventKit::AmmoKey; change both together.
  return Format(Localization::GetValue(CallAmmoMsn, {}), Input::LetterOn(Key::J));
}

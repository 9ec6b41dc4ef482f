// Shows the local player's current gun and its ammunition in the HUD. Belongs on their avatar.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class AmmoController;
class kv_Gun;
class kv_GunManager;

class kv_WeaponsUI : public Component {
 public:
  Color AmmoNormal{1, 1, 1, 1}, AmmoLow{0.8f, 0, 0, 1};
  // With this many rounds or fewer, the display turns red. For machine guns, burst guns and pistols.
  int isLowBullet = 5;
  int isLowBulletSniper = 1;           // the same for shotguns, sniper rifles and launchers
  float BulletFactorReconpen = 3.87f;  // how quickly the displayed number of rounds follows the real one
  std::string PickAmmoMsn = "gp_picked_ammo", PickMedKitMsn = "gp_picked_med_kit";  // text keys
  // Text keys, for players with a keyboard and with a gamepad.
  std::string CallAmmoMsn = "gp_call_ammo", CallAmmoPadMsn = "gp_call_ammo_pad";
  float TimeToShowNotify = 15;  // seconds for which Notifications() contains a message

  struct Note {
    std::string text;
    float secondsLeft = 0;
  };
  const std::vector<Note>& Notifications() const { return notifications_; }  // messages about picked up items

  void OnPickUpAmmo(int m_clips);
  void OnPicUpMedKit(float t_amount);

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  bool IsLow(const kv_Gun& gun) const;
  void ShowRounds(const kv_Gun& gun);
  void AgeNotes();
  // Warns that ammunition is running out, and says how to get more; may be empty.
  std::string AdviceOnAmmo() const;

  Ref<kv_Gun> CurrentGun;
  Ref<kv_GunManager> GManager;
  Ref<AmmoController> _ammoController;
  float BulletLeft = 0;  // the displayed number of rounds
  double hadSpare_ = 0;  // when the player last had a spare clip
  Color m_color = Color::Clear;
  std::string lastPreviewIcon;
  std::vector<Note> notifications_;
};

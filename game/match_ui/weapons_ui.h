// Tells the HUD of the gun in the local player's hands. It sits on his avatar.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class AmmoController;
class kv_Gun;
class kv_GunManager;

class kv_WeaponsUI : public Component {
 public:
  Color AmmoNormal{1, 1, 1, 1}, AmmoLow{0.8f, 0, 0, 1};
  int isLowBullet = 5;                 // from here on few rounds are left in machine guns, bursts and pistols
  int isLowBulletSniper = 1;           // and in shotguns and sniper rifles
  float BulletFactorReconpen = 3.87f;  // how fast the shown rounds catch up
  std::string PickAmmoMsn = "gp_picked_ammo", PickMedKitMsn = "gp_picked_med_kit";  // the notes' texts
  std::string CallAmmoMsn = "gp_call_ammo", CallAmmoPadMsn = "gp_call_ammo_pad";    // name key and button
  float TimeToShowNotify = 15;                                                      // seconds

  struct Note {
    std::string text;
    float secondsLeft = 0;
  };
  const std::vector<Note>& Notifications() const { return notifications_; }  // what was picked up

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
  std::string AdviceOnAmmo() const;  // that it ends, and how to get more; empty while there is enough

  Ref<kv_Gun> CurrentGun;
  Ref<kv_GunManager> GManager;
  Ref<AmmoController> _ammoController;
  float BulletLeft = 0;  // as shown: it follows the gun's
  double hadSpare_ = 0;  // when he last had a magazine beside the one in his gun
  Color m_color = Color::Clear;
  std::string lastPreviewIcon;
  std::vector<Note> notifications_;
};

// A weapon as others see it in somebody's hands. Its shots hurt nobody.
#pragma once

#include "game/weapons/gun.h"

class Material;
class NetworkGunPart;

class kv_NetworkGun : public Component {
 public:
  struct NetworkGunAnimatorControllers {
    kv_Gun::Override animController, animControllerFemale;
    FIELDS(NetworkGunAnimatorControllers, animController, animControllerFemale)
  };

  // Set by the template.
  std::shared_ptr<Template> m_bullet;                   // a launcher's: what it launches
  Ref<SceneObject> m_muzzleFlash, m_secondMuzzleFlash;  // the other hand's; none: the same
  Ref<Renderer> DesactiveOnOffAmmo;                     // what a launcher has loaded
  kv_Gun::Override animController, animControllerFemale;
  std::vector<NetworkGunAnimatorControllers> animControllers;  // by a look's AnimControllerGroup
  kv_Gun::Sounds FireSound;                                    // none: the gun's
  int WeaponID = 0;
  kv_Gun::weaponType m_weaponType = kv_Gun::weaponType::Machinegun;
  FIELDS(kv_NetworkGun, m_bullet, m_muzzleFlash, m_secondMuzzleFlash, DesactiveOnOffAmmo, animController,
         animControllerFemale, animControllers, FireSound, WeaponID, m_weaponType)

  Ref<kv_Gun> IsGun;         // what it stands for
  bool skinChanged = false;  // the skin is on

  void SetGun(kv_Gun* gun);
  int GunID() const { return WeaponID; }
  kv_Gun::weaponType WeaponType() const { return m_weaponType; }
  bool Is(kv_Gun::weaponType type) const { return m_weaponType == type; }
  bool Is(int id) const { return WeaponID == id; }
  bool Is(const std::string& type) const;
  void ShowParts(bool show, DoubleGunHelper::Hand hand);  // Unknow: all
  const std::vector<Ref<NetworkGunPart>>& Parts() const { return parts; }

  // The sound comes from the given source, else from its own.
  void Fire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource = nullptr);
  void GrenadeFire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource = nullptr);
  void KnifeFire();  // the sound only
  void DesactiveGrenade(bool active, const std::shared_ptr<Material>& mat);
  std::shared_ptr<AudioClip> GetFireSound(AudioSource& source) const;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void WhenDestroyed() override;

 private:
  kv_BulletInitSettings ShotSettings(float m_spread) const;
  void Sound(AudioSource* audioSource) const;  // none: its own
  Routine MuzzleFlash(Ref<SceneObject> muzzle);

  Ref<AudioSource> Source;
  std::shared_ptr<Material> defaultMat;
  std::vector<Ref<NetworkGunPart>> parts;  // they hang in the hands, and end with it all the same
  bool second = false;                     // the other flash is next
};

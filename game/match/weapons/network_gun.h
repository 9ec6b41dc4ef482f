// A weapon as seen in the hands of another player or a bot. Its shots cause no damage.
#pragma once

#include "game/match/weapons/gun.h"

class Material;
class NetworkGunPart;

class kv_NetworkGun : public Component {
 public:
  struct NetworkGunAnimatorControllers {
    kv_Gun::Override animController, animControllerFemale;
    FIELDS(NetworkGunAnimatorControllers, animController, animControllerFemale)
  };

  // Set by the template.
  std::shared_ptr<Template> m_bullet;  // for a launcher, its projectile
  // The second one is for the other hand; null: uses the first one.
  Ref<SceneObject> m_muzzleFlash, m_secondMuzzleFlash;
  Ref<Renderer> DesactiveOnOffAmmo;  // the projectile visible in a loaded launcher
  kv_Gun::Override animController, animControllerFemale;
  // The index is the character's AnimControllerGroup.
  std::vector<NetworkGunAnimatorControllers> animControllers;
  kv_Gun::Sounds FireSound;  // empty: uses the gun's sounds
  int WeaponID = 0;
  kv_Gun::weaponType m_weaponType = kv_Gun::weaponType::Machinegun;
  FIELDS(kv_NetworkGun, m_bullet, m_muzzleFlash, m_secondMuzzleFlash, DesactiveOnOffAmmo, animController,
         animControllerFemale, animControllers, FireSound, WeaponID, m_weaponType)

  Ref<kv_Gun> IsGun;         // the weapon that this represents
  bool skinChanged = false;  // the skin has been applied

  void SetGun(kv_Gun* gun);
  int GunID() const { return WeaponID; }
  kv_Gun::weaponType WeaponType() const { return m_weaponType; }
  bool Is(kv_Gun::weaponType type) const { return m_weaponType == type; }
  bool Is(int id) const { return WeaponID == id; }
  bool Is(const std::string& type) const;
  void ShowParts(bool show, DoubleGunHelper::Hand hand);  // Unknow: in both hands
  const std::vector<Ref<NetworkGunPart>>& Parts() const { return parts; }

  // Play their sound from `audioSource`, or from their own source if it's null.
  void Fire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource = nullptr);
  void GrenadeFire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource = nullptr);
  void KnifeFire();  // only plays the sound
  void DesactiveGrenade(bool active, const std::shared_ptr<Material>& mat);
  std::shared_ptr<AudioClip> GetFireSound(AudioSource& source) const;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void WhenDestroyed() override;

 private:
  kv_BulletInitSettings ShotSettings(float m_spread) const;
  void Sound(AudioSource* audioSource) const;  // null: uses its own
  Routine MuzzleFlash(Ref<SceneObject> muzzle);

  Ref<AudioSource> Source;
  std::shared_ptr<Material> defaultMat;
  std::vector<Ref<NetworkGunPart>> parts;  // below the hands, but destroyed together with this component
  bool second = false;                     // the second flash is next
};

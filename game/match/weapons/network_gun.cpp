/*
 * Displays the firing of a weapon that someone else holds: a tracer or projectile, a sound and a
 * short muzzle flash. The look of a shot is read from the gun in IsGun, so SetGun must supply one
 * before tracers or projectiles can appear, while the flash of Fire works without it. The pieces
 * of the weapon are gathered at creation, and from then on they are shown, hidden and destroyed
 * along with this component.
 */
#include "game/match/weapons/network_gun.h"

#include "engine/base/names.h"
#include "engine/base/random.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/grenade.h"

namespace {

constexpr float kFlashTime = 0.04f;  // seconds

void Show(const Ref<SceneObject>& flash, bool shown) {
  if (flash) flash->SetActive(shown);
}

}

// Without a second flash, both members refer to the first, so Fire can alternate without checking.
// SetGun comes last and copies the id and type if IsGun is already set; otherwise the template's
// values stay.
void kv_NetworkGun::WhenCreated() {
  for (NetworkGunPart* const part : Owner().GetAllBelow<NetworkGunPart>()) parts.emplace_back(part);
  if (!m_secondMuzzleFlash) m_secondMuzzleFlash = m_muzzleFlash;
  Show(m_muzzleFlash, false);
  Show(m_secondMuzzleFlash, false);
  Source = Get<AudioSource>();
  if (Source) Source->playsAtStart = false;
  if (DesactiveOnOffAmmo) defaultMat = DesactiveOnOffAmmo->SharedMaterial();
  SetGun(IsGun.Get());
}
void kv_NetworkGun::WhenEnabled() {
  ShowParts(true, DoubleGunHelper::Hand::Unknow);
}
void kv_NetworkGun::WhenDisabled() {
  ShowParts(false, DoubleGunHelper::Hand::Unknow);
  Show(m_muzzleFlash, false);
  Show(m_secondMuzzleFlash, false);
}
void kv_NetworkGun::WhenDestroyed() {
  for (const Ref<NetworkGunPart>& part : parts) {
    if (part) Destroy(&part->Owner());
  }
}

void kv_NetworkGun::SetGun(kv_Gun* gun) {
  if (!gun) return;
  IsGun = gun;
  WeaponID = gun->GunID;
  m_weaponType = gun->typeOfGun;
}
bool kv_NetworkGun::Is(const std::string& type) const {
  return EnumName(m_weaponType) == type;
}

void kv_NetworkGun::ShowParts(bool show, DoubleGunHelper::Hand hand) {
  for (const Ref<NetworkGunPart>& part : parts) {
    // A part whose own hand is Unknow reacts only to calls for both hands.
    if (part && (hand == DoubleGunHelper::Hand::Unknow || part->Hand() == hand))
      part->Owner().SetActive(show);
  }
}

// These shots are only displayed, and cause no damage.
kv_BulletInitSettings kv_NetworkGun::ShotSettings(float m_spread) const {
  // Reads IsGun without checking it, so callers must do that first. The position is that of the
  // topmost object, not of the muzzle.
  kv_BulletInitSettings shot;
  shot.m_spread = m_spread;
  shot.m_speed = IsGun->bulletSpeed;
  shot.m_weaponname = IsGun->previewIcon;
  shot.m_weapontype = EnumName(IsGun->typeOfGun);
  shot.rarity = IsGun->rarity;
  shot.upgradeLevel = IsGun->upgradeLevel;
  shot.m_position = Owner().Root().Position();
  shot.isNetwork = true;
  return shot;
}

void kv_NetworkGun::Sound(AudioSource* audioSource) const {
  AudioSource* const source = audioSource ? audioSource : Source.Get();
  if (!source) return;
  source->clip = GetFireSound(*source);
  source->Play();
}

void kv_NetworkGun::Fire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource) {
  // Chosen before the switch: the first shot lights m_muzzleFlash, the next m_secondMuzzleFlash,
  // then the first again. Launchers get only the flash here, since GrenadeFire provides their
  // projectile and sound.
  const Ref<SceneObject> flash = second ? m_secondMuzzleFlash : m_muzzleFlash;
  second = !second;
  if (IsGun && !IsGun->Is(kv_Gun::weaponType::Launcher)) {
    kv_Bullet* const tracer = m_bullet ? Instantiate(*m_bullet, pos, rot).Get<kv_Bullet>() : nullptr;
    if (tracer) {
      tracer->SetUp(ShotSettings(m_spread));
      tracer->SetTracer();
      if (flash) tracer->seenFrom = flash->Position();
      tracer->Fly();
    }
    Sound(audioSource);
  }
  if (flash && ActiveAndEnabled()) StartRoutine(MuzzleFlash(flash));
}

void kv_NetworkGun::GrenadeFire(float m_spread, Vec3 pos, Quat rot, AudioSource* audioSource) {
  if (!IsGun) return;
  if (!IsGun->Is(kv_Gun::weaponType::Launcher)) {
    return Log::Error("NetworkGun Error with Grenade. Current Gun " +
                      std::string(EnumName(IsGun->typeOfGun)));
  }
  if (m_bullet) ShowGrenade(*m_bullet, Owner(), pos, rot, ShotSettings(m_spread));
  Sound(audioSource);
}

void kv_NetworkGun::KnifeFire() {
  if (IsGun && Source) Source->PlayOnce(GetFireSound(*Source));
}

// True restores the material remembered in WhenCreated; false applies `mat`.
void kv_NetworkGun::DesactiveGrenade(bool active, const std::shared_ptr<Material>& mat) {
  if (m_weaponType != kv_Gun::weaponType::Launcher)
    return Log::Error("Gun type is not grenade, can't desactive it");
  if (DesactiveOnOffAmmo) DesactiveOnOffAmmo->SetMaterial(active ? defaultMat : mat);
}

// Falls back on the gun's sounds, or null without a gun. The source's spread changes only if
// FireSound has entries.
std::shared_ptr<AudioClip> kv_NetworkGun::GetFireSound(AudioSource& source) const {
  if (FireSound.empty()) return IsGun ? IsGun->GetFireSound() : nullptr;
  source.spread = Random::Shared().Between(1.0f, 1.5f);
  return Random::Shared().Pick(FireSound);
}

Routine kv_NetworkGun::MuzzleFlash(Ref<SceneObject> muzzle) {
  Show(muzzle, true);
  co_await Seconds(kFlashTime);
  Show(muzzle, false);
}

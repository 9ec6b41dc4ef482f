// What tells one weapon from another: its template's share, then the catalogue's.
#pragma once

#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "game/weapons/gun_parts.h"

class AnimatorController;
class AudioClip;
class Light;
class Renderer;
class SceneObject;
class Template;

struct GunTraits {
  enum class weaponType {
    Shotgun,
    Machinegun,
    Sniper,
    Pistol,
    Burst,
    Launcher,  // hand grenades, too
    Knife,
    Count
  };  // names travel
  enum class BulletType { Physical, Raycast };
  using Sounds = std::vector<std::shared_ptr<AudioClip>>;
  using Override = std::shared_ptr<AnimatorController>;  // the holder's clips for this weapon
  struct GunAnimatorControllers {
    Override animController, animControllerPreviewUI, animControllerFemale, animControllerPreviewUIFemale;
    FIELDS(GunAnimatorControllers, animController, animControllerPreviewUI, animControllerFemale,
           animControllerPreviewUIFemale)
  };

  // What the template sets.
  weaponType typeOfGun = weaponType::Shotgun;
  BulletType typeOfBullet = BulletType::Physical;
  int GunID = 0;                                              // in the catalogue
  float CrossHairScale = 8;                                   // how wide the crosshair shows its spread
  Sounds FireSound, FireMSound, FireFSound, FireMonserSound;  // now; of men, women and monsters
  std::shared_ptr<AudioClip> TakeSound, ReloadSound;
  std::shared_ptr<Template> bullet;   // of a bot's launcher: what it launches
  std::shared_ptr<Template> grenade;  // what a launcher launches
  std::shared_ptr<Template> shell, impactEffect, bulletHole;
  // Of a pair these are those of the hand that fires next.
  Ref<Renderer> muzzleFlash;
  Ref<Light> lightFlash;
  Ref<SceneObject> muzzlePoint, ejectPoint, mountPoint;
  std::array<Ref<DoubleGunHelper>, 2> doubleGunHelpers;  // a pair's two hands
  Ref<SceneObject> R_GunBody, R_GunBreechblock, R_GunMagazine, L_GunBody, L_GunBreechblock, L_GunMagazine;
  std::vector<Ref<SceneObject>> OnAmmoLauncher;  // shown while something is loaded
  Override animController, animControllerPreviewUI, animControllerFemale, animControllerPreviewUIFemale;
  std::vector<GunAnimatorControllers> animControllers;  // by a look's AnimControllerGroup, in place of those
  Vec3 AimPosition{0};   // how far the hands are raised while aimed, for the right-handed
  float AimFog = 50;     // field of view while aimed, degrees
  float AimSmooth = 10;  // how fast both are reached
  float AimSwayAmount = 0.01f;
  bool useSmooth = true;  // else both take three times as long
  int pelletsPerShot = 10;
  int roundsPerBurst = 3;
  float lagBetweenShots = 0.5f;  // seconds, within a burst
  float maxPenetration = 3;      // see kv_BulletInitSettings
  int impactForce = 50;
  float bulletSpeed = 200;    // metres a second
  int roundsPerTracer = 1;    // shots for each one that is seen
  float kickBackAmount = 5;   // given to the look with each shot
  float DelayFire = 0.85f;    // seconds from the trigger to a projectile's launch
  int maxNumberOfClips = 10;  // up to which it picks up
  bool reloadRepeat = true;   // shotguns: shell by shell
  bool AutoReload = true;     // once the clip is empty
  bool isAIGun = false;       // a bot's
  bool localPlayer = true;

  // What the catalogue sets, where it gives a value.
  float damage = 20, minDamage = 20;      // up to the effective range, at the full one; of one pellet
  int range = 300, effectiveRange = 300;  // metres
  float fireRate = 0.5f;                  // seconds between shots
  float reloadTime = 1;
  int bulletsPerClip = 50;
  float baseSpread = 1, maxSpread = 4;  // see kv_BulletInitSettings
  float spreadPerSecond = 0.2f;         // added by each shot
  float decreaseSpreadPerSec = 0.5f;    // taken off 60 times a second without one
  bool infinite = false;                // never runs out of clips
  std::string GunName, previewIcon;     // the icon's name is what damage records call it
  int rarity = 0;
  int meleeTypeID = -1;  // a blade's animation
  float meleeSpeed = 1;  // and its pace

  FIELDS(GunTraits, typeOfGun, typeOfBullet, GunID, CrossHairScale, FireSound, FireMSound, FireFSound,
         FireMonserSound, TakeSound, ReloadSound, bullet, grenade, shell, impactEffect, bulletHole,
         muzzleFlash, lightFlash, muzzlePoint, ejectPoint, mountPoint, R_GunBody, R_GunBreechblock,
         R_GunMagazine, L_GunBody, L_GunBreechblock, L_GunMagazine, OnAmmoLauncher, animController,
         animControllerPreviewUI, animControllerFemale, animControllerPreviewUIFemale, animControllers,
         AimPosition, AimFog, AimSmooth, AimSwayAmount, useSmooth, pelletsPerShot, roundsPerBurst,
         lagBetweenShots, maxPenetration, impactForce, bulletSpeed, roundsPerTracer, kickBackAmount,
         DelayFire, maxNumberOfClips, reloadRepeat, AutoReload, isAIGun, localPlayer, damage, minDamage,
         range, effectiveRange, fireRate, reloadTime, bulletsPerClip, baseSpread, maxSpread, spreadPerSecond,
         decreaseSpreadPerSec, infinite)
};

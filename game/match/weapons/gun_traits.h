// The values that define a weapon: first those from its template, then those from the catalogue.
#pragma once

#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "game/match/weapons/gun_parts.h"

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
    Launcher,  // includes hand grenades
    Knife,
    Count
  };  // these names are sent to other games
  enum class BulletType { Physical, Raycast };
  using Sounds = std::vector<std::shared_ptr<AudioClip>>;
  using Override = std::shared_ptr<AnimatorController>;  // the holder's animations for this weapon
  struct GunAnimatorControllers {
    Override animController, animControllerPreviewUI, animControllerFemale, animControllerPreviewUIFemale;
    FIELDS(GunAnimatorControllers, animController, animControllerPreviewUI, animControllerFemale,
           animControllerPreviewUIFemale)
  };

  // Set by the template.
  weaponType typeOfGun = weaponType::Shotgun;
  BulletType typeOfBullet = BulletType::Physical;
  int GunID = 0;             // the weapon's id in the catalogue
  float CrossHairScale = 8;  // how much the spread widens the crosshair
  // FireSound is the one that is played. For monsters, SetupFireSound replaces it with one of the others.
  Sounds FireSound, FireMSound, FireFSound, FireMonserSound;
  std::shared_ptr<AudioClip> TakeSound, ReloadSound;
  std::shared_ptr<Template> bullet;   // the bullet; for a bot's launcher, the projectile
  std::shared_ptr<Template> grenade;  // the projectile of a launcher
  std::shared_ptr<Template> shell, impactEffect, bulletHole;
  // For a weapon with two halves, the ones of the hand that fires next.
  Ref<Renderer> muzzleFlash;
  Ref<Light> lightFlash;
  Ref<SceneObject> muzzlePoint, ejectPoint, mountPoint;
  std::array<Ref<DoubleGunHelper>, 2> doubleGunHelpers;  // the two halves of a weapon for both hands
  Ref<SceneObject> R_GunBody, R_GunBreechblock, R_GunMagazine, L_GunBody, L_GunBreechblock, L_GunMagazine;
  std::vector<Ref<SceneObject>> OnAmmoLauncher;  // visible while the launcher is loaded
  Override animController, animControllerPreviewUI, animControllerFemale, animControllerPreviewUIFemale;
  // Used instead of the four above. The index is the character's AnimControllerGroup.
  std::vector<GunAnimatorControllers> animControllers;
  Vec3 AimPosition{0};   // how far the hands move for aiming, for right-handed characters
  float AimFog = 50;     // field of view while aiming, in degrees
  float AimSmooth = 10;  // how quickly aiming changes these two values
  float AimSwayAmount = 0.01f;
  bool useSmooth = true;  // makes that three times as fast
  int pelletsPerShot = 10;
  int roundsPerBurst = 3;
  float lagBetweenShots = 0.5f;  // seconds between the shots of a burst
  float maxPenetration = 3;      // see kv_BulletInitSettings::m_MaxPenetration
  int impactForce = 50;
  float bulletSpeed = 200;    // metres per second
  int roundsPerTracer = 1;    // only every nth shot is visible
  float kickBackAmount = 5;   // recoil of each shot
  float DelayFire = 0.85f;    // seconds between pulling the trigger and launching a projectile
  int maxNumberOfClips = 10;  // the player can't pick up more
  bool reloadRepeat = true;   // for shotguns: reloads shell by shell
  bool AutoReload = true;     // reloads when the clip is empty
  bool isAIGun = false;       // belongs to a bot
  bool localPlayer = true;

  // Set from the catalogue, if it has a value.
  float damage = 20, minDamage = 20;      // close up, and at the full range; for shotguns, per pellet
  int range = 300, effectiveRange = 300;  // metres
  float fireRate = 0.5f;                  // seconds between shots
  float reloadTime = 1;
  int bulletsPerClip = 50;
  float baseSpread = 1, maxSpread = 4;  // how far shots may deviate; see scatter.h
  float spreadPerSecond = 0.2f;         // added by each shot
  float decreaseSpreadPerSec = 0.5f;    // subtracted 60 times per second while not firing
  bool infinite = false;                // has an unlimited number of clips
  std::string GunName, previewIcon;     // previewIcon also identifies the weapon in damage records
  int rarity = 0;
  int meleeTypeID = -1;  // selects a blade's animation
  float meleeSpeed = 1;  // speed of that animation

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

// A weapon: a firearm, a launcher, a hand grenade or a blade. Its template defines its model and type, and
// the catalogue its strength (gun_setup.cpp). See gun_reload.cpp for reloading, gun_aim.cpp for what the
// player aims at, gun_fire.cpp for when it fires, gun_shots.cpp for how a shot is made, and bullet_hits.cpp
// for what it does where it hits. A blade attacks with three bullets of short range.
#pragma once

#include "game/match/weapons/gun_traits.h"

class Animator;
class AudioClip;
class AudioSource;
class Light;
class Renderer;
class SceneObject;
class kv_AISync;
class kv_Crosshair;
class kv_DelaySmooth;
class kv_GunManager;
class kv_MouseLook;
class kv_PlayerMovement;
class kv_PlayerSync;
class kv_SyncWeapon;
enum class MorkinType;
struct CastHit;
struct GunInitSettings;
struct WeaponState;
struct kv_BulletInitSettings;

class kv_Gun : public Component, public GunTraits {
 public:
  FIELDS_AFTER(GunTraits, kv_Gun)

  // Its current state.
  bool m_enabled = true;  // reacts to input; false in menus and after the round
  bool CanFire = true;    // false while it reloads or is put away
  bool CanAim = false;
  bool canAIM = true;     // whether this gun can aim and look for targets at all
  bool isAmed = false;    // is being aimed
  bool isFiring = false;  // has fired in this frame
  bool isReloading = false;
  bool isBursting = false;        // a burst is being fired
  bool grenadeFired = false;      // a projectile is being launched
  bool inFrontOfTheWall = false;  // less than a metre away from a wall, where it can't fire
  int bulletsLeft = -1;           // rounds left in the current clip
  int clipsLeft = -1;             // spare clips; below 0: not yet set from the catalogue
  float spread = 0;
  int shotsFired = 0;  // number of shots since the last visible one
  double nextFireTime = 0;
  int currentDoubleGunHelperId = 0;  // index of the hand that fires next
  int upgradeLevel = 0;
  std::string skinPrefix;                   // its materials' names end with this
  Vec3 crosshairPosition{0};                // where aimed shots start; for bots, set by their own code
  Ref<Animator> Animat;                     // the holder's animator; set by SetUp
  std::function<void()> endOfThrowGrenade;  // called when a thrown grenade has left the hand

  // Setting up. Call SetUp after creating the gun and before it is first drawn. Returns false if `info` is
  // for another gun.
  bool SetUp(const GunInitSettings& info, const WeaponState& st, Ref<Animator> animator, bool tournament);
  // Sets meleeSpeed from the length of the animation. Returns false if this isn't a blade, or has no such
  // animation.
  bool CalcMeleeSpeed();
  Override AnimController(bool isPreview) const;  // the animations for the current character; may be null
  void OnSkinChanged();                           // applies the player's skin
  void SetupFireSound(MorkinType kind);
  std::shared_ptr<AudioClip> GetFireSound() const;  // returns a random one
  void PlayFireSound();

  // Drawing and putting away. Putting a weapon away stops whatever it was doing.
  void EnableWeapon(DoubleGunHelper::Hand hand);
  void DisableWeapon(DoubleGunHelper::Hand hand, bool hideDoubleGun);
  void ActivateDoubleGun(DoubleGunHelper::Hand hand, bool active);  // shows or hides the parts in that hand
  void CheckGun();  // uses the muzzle, the flash and the other parts of the hand that fires next
  void IncDoubleGunHelperId() { currentDoubleGunHelperId = (currentDoubleGunHelperId + 1) % 2; }
  void BeforeMeleeAttack();
  void OnRoundEnd() { m_enabled = isAmed = false; }

  bool Is(weaponType type) const { return typeOfGun == type; }
  int NumberOfClips() const { return infinite ? 1 : clipsLeft; }
  void SetNumberOfClips(int clips) { clipsLeft = infinite ? 1 : clips; }
  // The name of the player or bot being aimed at.
  const std::string& PlayerOnSight() const { return playerOnSight; }
  kv_GunManager* GunManager() const;  // this function and the next two return components of the same avatar
  kv_PlayerMovement* controller() const;
  kv_PlayerSync* m_playersync() const;

  // Reloading.
  void reload(bool fast, float weit);  // starts after `weit` seconds; fast: fills the clip immediately
  bool m_CanReload() const;
  void CheckReloading();  // reloads if the clip is empty
  void StopReloading();   // stops reloading; the new clip is lost
  void OnPickUpAmmo(int t_clips);

  // Firing. A shot is only fired once enough time has passed since the last one.
  bool Ready() const;         // whether a melee attack or a throw is possible now
  bool Attack() const;        // whether the player wants to fire
  bool NeedsTrigger() const;  // never fires automatically, regardless of the player's settings
  bool m_CanFire() const;
  bool m_CamAim() const;
  void AIInputUpdate();  // fires for a bot; the bot's own code causes the damage
  // Launches a projectile after DelayFire seconds. `timeout`: it was held for too long, so it explodes in the
  // hand.
  void GrenadeFire(bool timeout);
  void Knife_Fire();
  void FireEvent() { spread += spreadPerSecond; }

  // Shots.
  Quat CrosshairRotation() const;  // the direction of aimed shots
  // Displays a shot by another game's bot, without damage.
  void AIFire(float m_spread, Vec3 position, Quat rotation);
  void AIGrenadeFire(float m_spread, Vec3 position, Quat rotation);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  void EachFrame() override;
  void AfterFrame() override;
  void EachPhysicsStep() override;

 private:
  // Setting up.
  std::vector<Ref<SceneObject>> PartsOf(DoubleGunHelper::Hand hand) const;
  std::string AnySkin() const;
  void Rest();  // stops whatever it was doing
  void HideFlashes();
  bool IsOwn() const { return localPlayer && !isAIGun; }

  // Reloading.
  Routine Reload(bool fast, float delay);
  Routine InsertShells();
  void AnimateReload();
  void FinishReload();
  bool IsShellByShell() const { return typeOfGun == weaponType::Shotgun && reloadRepeat; }
  bool ReloadsEmptyClip();  // returns false if the clip isn't empty, or if there are none left

  // What the player aims at.
  void LookForTarget(Vec3 forward);
  bool IsEnemy(SceneObject& other);

  // Firing.
  void InputUpdate();
  void ShowStroke(bool attack, bool fired);
  Routine EndStroke();
  void TakeStance();
  void SyncState();
  void Animate();
  void ShowLoaded();
  bool Fire();
  bool IsDue() const;
  void CatchUp();
  template <class Shot>
  bool FireWhileDue(Shot shot);
  bool ShotGun_Fire();
  void MachineGun_Fire();
  void Sniper_Fire();
  Routine Burst_Fire();
  Routine Launch(bool timeout);
  void Shoot();
  void AfterShot(bool flash);
  void ReloadAfterLast();
  void Report(float shownSpread, Vec3 from, Quat direction);
  void Kick();

  // Shots.
  Vec3 Muzzle() const;
  kv_BulletInitSettings ShotSettings() const;
  kv_BulletInitSettings ShownSettings(float m_spread) const;  // for shots that are only displayed
  void FireOne();
  void FireOneRay();
  void ShowHits(const CastHit& hit, Vec3 from);
  void FireOneShot();
  void FireOneTracer(const kv_BulletInitSettings& info);
  struct LaunchPose {
    Vec3 position{0};
    Quat rotation = kNoTurn;  // includes the spread
  };
  LaunchPose NextLaunch() const;
  void FireOneProjectile(const LaunchPose& from, bool timeout);
  Vec3 LaunchPoint(Vec3 ahead) const;
  void SparesOwn(SceneObject& projectile) const;
  void Flash();
  Routine MuzzleFlash(Ref<Renderer> muzzle, Ref<Light> light);
  void EjectShell();

  // Found when the gun is created.
  Ref<kv_DelaySmooth> SwayGun;
  Ref<kv_SyncWeapon> Sync;  // sends its shots to the other games
  Ref<kv_MouseLook> m_mouse;
  Ref<kv_AISync> syncAI;
  Ref<kv_Crosshair> Cross;
  Ref<AudioSource> Source;
  mutable Ref<kv_GunManager> gunManager;

  // The values at its first start.
  float DefaultSpreat = 0, DefaultMaxSpread = 0;
  float DeafultSmoothSway_ = 0, DefaultAmountSway = 0;

  RoutineHandle reloading_;
  std::string playerOnSight;
  bool canShoot = false;      // the player or bot being aimed at is an enemy
  bool activeGrenade = true;  // the launcher displays a loaded projectile
  bool alreadyKnife = false;  // a melee attack is being shown
};

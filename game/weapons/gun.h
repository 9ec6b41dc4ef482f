// A weapon in somebody's hands: a firearm, a launcher, a hand grenade or a blade. Its template gives it its
// shape and nature, the catalogue its strength (gun_setup.cpp); it reloads (gun_reload.cpp), turns input into
// shots (gun_fire.cpp) and makes them (gun_shots.cpp).
#pragma once

#include "game/weapons/gun_traits.h"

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

  // How it stands.
  bool m_enabled = true;  // reacts to input: not in menus, nor after the round
  bool CanFire = true;    // not while it reloads or is put away
  bool CanAim = false;
  bool canAIM = true;     // aims and looks for targets at all
  bool isAmed = false;    // aims now
  bool isFiring = false;  // in this frame
  bool isReloading = false;
  bool isBursting = false;        // a burst runs
  bool grenadeFired = false;      // a launch runs
  bool inFrontOfTheWall = false;  // less than a metre from it: it can't fire
  int bulletsLeft = -1;           // in the clip
  int clipsLeft = -1;             // spare ones; below 0: the catalogue hasn't set them yet
  float spread = 0;
  int shotsFired = 0;  // since the last one that was seen
  double nextFireTime = 0;
  int currentDoubleGunHelperId = 0;  // the hand that fires next
  int upgradeLevel = 0;
  std::string skinPrefix;                   // ends its materials' names
  Vec3 crosshairPosition{0};                // where aimed shots begin; the owner of a bot's gun sets it
  Ref<Animator> Animat;                     // the holder's, given by SetUp
  std::function<void()> endOfThrowGrenade;  // a thrown grenade has left the hand

  // Set-up. Comes after the gun was made and before it is first drawn. False: the record is another gun's.
  bool SetUp(const GunInitSettings& info, const WeaponState& st, Ref<Animator> animator, bool tournament);
  bool CalcMeleeSpeed();                          // from the blow's clip; false: no blade, or no such clip
  Override AnimController(bool isPreview) const;  // for the present character; may be none
  void OnSkinChanged();                           // puts the player's skin on
  void SetupFireSound(MorkinType kind);
  std::shared_ptr<AudioClip> GetFireSound() const;  // any of them
  void PlayFireSound();

  // Drawing and putting away. The latter ends whatever it was doing.
  void EnableWeapon(DoubleGunHelper::Hand hand);
  void DisableWeapon(DoubleGunHelper::Hand hand, bool hideDoubleGun);
  void ActivateDoubleGun(DoubleGunHelper::Hand hand, bool active);  // shows or hides that hand's parts
  void CheckGun();  // takes over what belongs to the hand that fires next
  void IncDoubleGunHelperId() { currentDoubleGunHelperId = (currentDoubleGunHelperId + 1) % 2; }
  void BeforeMeleeAttack();
  void OnRoundEnd() { m_enabled = isAmed = false; }

  bool Is(weaponType type) const { return typeOfGun == type; }
  int NumberOfClips() const { return infinite ? 1 : clipsLeft; }
  void SetNumberOfClips(int clips) { clipsLeft = infinite ? 1 : clips; }
  const std::string& PlayerOnSight() const { return playerOnSight; }  // the name of who is aimed at
  kv_GunManager* GunManager() const;                                  // of the same avatar, as are these
  kv_PlayerMovement* controller() const;
  kv_PlayerSync* m_playersync() const;

  // Reloading.
  void reload(bool fast, float weit);  // after so many seconds; fast: the clip is full at once
  bool m_CanReload() const;
  void CheckReloading();  // when the clip is empty
  void StopReloading();   // the clip that it took is lost
  void OnPickUpAmmo(int t_clips);

  // Firing. A shot is made only when it is due.
  bool Ready() const;         // for a stab or a throw
  bool Attack() const;        // the player wants to
  bool NeedsTrigger() const;  // doesn't fire by itself, whatever he has chosen
  bool m_CanFire() const;
  bool m_CamAim() const;
  void AIInputUpdate();            // a bot fires; who is hurt is the bot's affair
  void GrenadeFire(bool timeout);  // launches after DelayFire; timeout: it explodes in the hand
  void Knife_Fire();
  void FireEvent() { spread += spreadPerSecond; }

  // Shots.
  Quat CrosshairRotation() const;                             // where aimed shots go
  void AIFire(float m_spread, Vec3 position, Quat rotation);  // somebody else's bot: seen and heard, harmless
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
  // Set-up.
  std::vector<Ref<SceneObject>> PartsOf(DoubleGunHelper::Hand hand) const;
  std::string AnySkin() const;
  void Rest();  // ends whatever it was doing
  void HideFlashes();
  bool IsOwn() const { return localPlayer && !isAIGun; }

  // Reloading.
  Routine Reload(bool fast, float delay);
  Routine InsertShells();
  void AnimateReload();
  void FinishReload();
  bool IsShellByShell() const { return typeOfGun == weaponType::Shotgun && reloadRepeat; }
  bool ReloadsEmptyClip();  // false: there is something in it, or nothing left

  // Firing.
  void InputUpdate();
  void ShowStroke(bool attack, bool fired);
  Routine EndStroke();
  void TakeStance();
  void SyncState();
  void Animate();
  void LookForTarget(Vec3 forward);
  bool IsEnemy(SceneObject& other);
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
  void Report(float shownSpread, Vec3 from);
  void Kick();

  // Shots.
  Vec3 Muzzle() const;
  kv_BulletInitSettings ShotSettings() const;
  kv_BulletInitSettings ShownSettings(float m_spread) const;  // of somebody else's shot
  void FireOne();
  void FireOneRay();
  void ShowHits(const CastHit& hit, Vec3 from);
  void FireOneShot();
  void FireOneTracer(const kv_BulletInitSettings& info);
  void FireOneProjectile(bool timeout);
  Vec3 LaunchPoint(Vec3 ahead) const;
  void SparesOwn(SceneObject& projectile) const;
  void Flash();
  Routine MuzzleFlash(Ref<Renderer> muzzle, Ref<Light> light);
  void EjectShell();

  // Found when it is made.
  Ref<kv_DelaySmooth> SwayGun;
  Ref<kv_SyncWeapon> Sync;  // tells the others of its shots
  Ref<kv_MouseLook> m_mouse;
  Ref<kv_AISync> syncAI;
  Ref<kv_Crosshair> Cross;
  Ref<AudioSource> Source;
  mutable Ref<kv_GunManager> gunManager;

  // As they were when it first started.
  float DefaultSpreat = 0, DefaultMaxSpread = 0;
  float DeafultSmoothSway_ = 0, DefaultAmountSway = 0;

  RoutineHandle reloading_;
  std::string playerOnSight;
  bool canShoot = false;      // the one aimed at is an enemy
  bool activeGrenade = true;  // something is seen in the launcher
  bool alreadyKnife = false;  // a stroke is shown
};

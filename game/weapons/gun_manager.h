// The weapons that somebody carries: makes them, draws one, stabs with the blade and throws grenades in
// between (gun_manager_grenade.cpp). On the local avatar and on the figures in menus, which only show them.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/scene_object.h"
#include "game/weapons/gun_hands.h"
#include "services/backend/records/player_settings_data.h"

class Animator;
class Customization;
class GamePlayHUDController;
class PlayerControlsController;
class PlayerSettingsStorage;
class Slots;
class Template;
class TrajectoryPath;
class kv_GameManager;
class kv_Gun;
class kv_PlayerSync;
struct GunInitSettings;

class kv_GunManager : public Component {
 public:
  // Set by the template.
  Ref<TrajectoryPath> trajectoryPath;  // a readied grenade's way
  Ref<PlayerSettingsStorage> settingsStorage;
  Ref<::Slots> slots;  // pay for grenades
  Ref<kv_PlayerSync> playerSync;
  Ref<::Customization> customization;
  Ref<SceneObject> animatorContainer;  // holds the character's model; none: this object
  float SwichTime = 1;                 // seconds from a throw until the gun is back
  bool isPreview = false;              // only shows weapons
  bool lightProbesOff = false;         // on those

  OrderedMap<int, Ref<kv_Gun>> allGuns;  // by id
  Ref<Animator> m_HeatAnimator;          // the character's
  bool CanSwich = true;                  // not during a stab or a throw
  bool attackMelee = false;              // goes on stabbing
  bool gunActivated = false;             // one has been drawn

  // During a stab or a throw the current gun is the blade or the grenade. PrimaryGunId() is the one that
  // comes back: it is what belongs into stored loadouts.
  kv_Gun* CurrentGun() const;
  virtual int CurrentGunID() const;  // the current loadout's
  virtual void SetCurrentGunID(int id);
  int PrimaryGunId() const { return primaryGunId; }
  kv_Gun* Gun(int id) const;  // none: not carried
  // In play the one that he came to life with, whatever he has chosen since.
  std::shared_ptr<PlayerSettingsData::LoadoutData> CurrentLoadout() const;
  virtual float KnifeSwitchTime() const;  // seconds
  bool GunActivated() const { return gunActivated; }
  void SetGunActivated(bool activated) { gunActivated = activated; }
  int Saw() const { return useSaw; }  // the blade that is always in the other hand, or -1
  std::string GetSawSkinPrefix() const;
  Ref<::Customization> Customization() const { return customization; }
  Ref<::Slots> Slots() const { return slots; }
  bool HoldsGun() const;  // no blade, and not the grenade that he throws
  bool IsLeftHanded() const { return isQUORL; }
  GamePlayHUDController* GameplayHUD();

  bool LoadGuns();           // makes all anew; false: there is no list of weapons
  bool TakeCurrentWeapon();  // false: nothing has changed
  void TakeWeapon(kv_Gun& gun);
  bool HideGun(int id);
  bool HasInLoadout(int id) const;  // in any
  int CanUseSubGun(int id) const;   // -1: not now
  void SwitchGunParts(int id, bool active);
  void SetupNetworkGun(kv_Gun& gun);  // what others see of it, on the avatar's sync
  void ShowSaw(int id);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  void EachFrame() override;
  virtual std::shared_ptr<Template> ModelOf(int id) const;
  virtual void TellOthers(const kv_Gun& gun);  // what is in hand

 private:
  void OnCharacterChanged(std::string characterName);
  void OnDataLoaded(std::shared_ptr<PlayerSettingsData> settings);
  void OnShowPlayerWeapon();
  Routine Stab(int currentId, int meleeId);
  void EndActions();  // a stab or a throw
  void RemoveGuns();
  void AddGun(const GunInitSettings& info, SceneObject& rack);
  void MakePreview(kv_Gun& gun) const;
  void DrawWithHands() const;  // what was put into them

  void HandleMeleeButton();
  bool HandleGrenadeButton();  // true: a throw was asked for
  void HandleGrenadeRelease();
  void ReadyGrenade();
  Vec3 LaunchVelocity(const kv_Gun& grenade) const;
  void StopGrenadeTimer();
  void StartThrowGrenade(int currentId, int grenadeId);
  Routine ThrowGrenade(int currentId, int grenadeId, bool timedOut);
  Routine EndOfThrowGrenade(int currentId, int grenadeId);
  void OnGrenadeTimerTimeout() { grenadeTimeout = true; }

  GunHands hands;
  Ref<kv_GameManager> gameManager;
  Ref<PlayerControlsController> playerControls;
  Ref<GamePlayHUDController> gameplayHUD;
  std::string curCharacterName;
  std::shared_ptr<PlayerSettingsData::LoadoutData> worn;
  int primaryGunId = -1;
  int useSaw = -1;
  int tutorGunID = 15;
  bool isTutor = false, isQUORL = false;
  bool drawsBlade = false;  // the others see its first stroke even if the button was only tapped
  bool grenadeTimeout = false, grenadeWasThrown = false;
  float attackGrenadePressedTime = 0, attackGrenadeOverTime = 0;  // seconds
};

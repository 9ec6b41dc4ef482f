// Manages the weapons of a character: creates and draws them, attacks with the blade and throws grenades
// (gun_manager_grenade.cpp). Used by the local avatar, and by the figures in menus, which only show weapons.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/scene_object.h"
#include "game/match/weapons/gun_hands.h"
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
  Ref<TrajectoryPath> trajectoryPath;  // shows where a grenade will fly before it is thrown
  Ref<PlayerSettingsStorage> settingsStorage;
  Ref<::Slots> slots;  // contain the grenades that can be used
  Ref<kv_PlayerSync> playerSync;
  Ref<::Customization> customization;
  Ref<SceneObject> animatorContainer;  // the parent of the character's model; null: this object
  float SwichTime = 1;                 // seconds between a throw and drawing the gun again
  bool isPreview = false;              // a figure in a menu, which only shows weapons
  bool lightProbesOff = false;         // disables light probes for these weapons

  OrderedMap<int, Ref<kv_Gun>> allGuns;  // the keys are GunIDs
  Ref<Animator> m_HeatAnimator;          // the character's animator
  bool CanSwich = true;                  // false during a melee attack or a throw
  bool attackMelee = false;              // the melee attack continues
  bool gunActivated = false;             // a weapon has been drawn

  // During a melee attack or a throw, the current gun is the blade or the grenade. PrimaryGunId() is the gun
  // that is drawn again afterwards, so use that one when storing a loadout.
  kv_Gun* CurrentGun() const;
  virtual int CurrentGunID() const;  // stored in the current loadout
  virtual void SetCurrentGunID(int id);
  int PrimaryGunId() const { return primaryGunId; }
  kv_Gun* Gun(int id) const;  // null if the character doesn't carry it
  // In a match, the loadout with which the player spawned, even if they have chosen another one since.
  std::shared_ptr<PlayerSettingsData::LoadoutData> CurrentLoadout() const;
  virtual float KnifeSwitchTime() const;  // seconds for drawing the blade
  bool GunActivated() const { return gunActivated; }
  void SetGunActivated(bool activated) { gunActivated = activated; }
  int Saw() const { return useSaw; }  // the blade that is always in the other hand, or -1
  std::string GetSawSkinPrefix() const;
  Ref<::Customization> Customization() const { return customization; }
  Ref<::Slots> Slots() const { return slots; }
  bool HoldsGun() const;  // false if it's a blade, or a grenade being thrown
  bool IsLeftHanded() const { return isQUORL; }
  GamePlayHUDController* GameplayHUD();

  // Creates all weapons again. Returns false if there is no list of weapons.
  bool LoadGuns();
  bool TakeCurrentWeapon();  // returns false if nothing has changed
  void TakeWeapon(kv_Gun& gun);
  bool HideGun(int id);
  bool HasInLoadout(int id) const;  // whether any of the player's loadouts contains this weapon
  int CanUseSubGun(int id) const;   // returns the id, or -1 if it can't be used now
  void SwitchGunParts(int id, bool active);
  // Adds the weapon to the body that casts the avatar's shadow.
  void SetupNetworkGun(kv_Gun& gun);
  void ShowSaw(int id);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  void EachFrame() override;
  virtual std::shared_ptr<Template> ModelOf(int id) const;
  virtual void TellOthers(const kv_Gun& gun);  // tells other players which weapon is in use

 private:
  void OnCharacterChanged(std::string characterName);
  void OnDataLoaded(std::shared_ptr<PlayerSettingsData> settings);
  void OnShowPlayerWeapon();
  Routine Stab(int currentId, int meleeId);
  void EndActions();  // stops a melee attack or a throw
  void RemoveGuns();
  void AddGun(const GunInitSettings& info, SceneObject& rack);
  void MakePreview(kv_Gun& gun) const;
  // Puts everything in the hands on their layer, so that the same camera draws it.
  void DrawWithHands() const;

  void HandleMeleeButton();
  bool HandleGrenadeButton();  // returns true if the player has used the button for a throw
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
  // Keeps the melee attack going until the first stroke. Otherwise, the others wouldn't see it after a short
  // press.
  bool drawsBlade = false;
  bool grenadeTimeout = false, grenadeWasThrown = false;
  float attackGrenadePressedTime = 0, attackGrenadeOverTime = 0;  // seconds
};

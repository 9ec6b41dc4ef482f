// How an avatar is seen by the others: the stream of where it stands, what it looks like and does, and the
// guns in its hands. Bots derive from it.
#pragma once

#include "game/player/photon_helper.h"
#include "services/rooms/pose_sync.h"

class Customization;
class Material;
class kv_GunManager;
class kv_MiniMapItem;
class kv_NetworkGun;
class kv_PlayerAnimator;
class kv_PlayerDamageManager;
class kv_PlayerMovement;
class kv_PlayerSettings;
struct GunInitSettings;

class kv_PlayerSync : public kv_PhotonHelper {
 public:
  // Set by the template.
  Ref<SceneObject> HeatTarget;  // what the figure looks and aims at
  Ref<::Customization> customization;
  Ref<kv_PlayerAnimator> m_PlayerAnimation;
  Ref<kv_GunManager> gunManager;  // of the owner
  std::shared_ptr<Material> InvicibleMat;
  float SmoothingDelay = 8;  // of the look, a second

  std::string RemoteTeam;
  std::string WeaponState;  // "Firing", "Aimed", "Reloading", "Running" or "Idle"; written by the gun in hand
  bool grounded = true;

  // The containers of the guns' parts in the figure's hands.
  std::string R_GunBodyContainerName = "additional_facilities_test_R";
  std::string R_GunBreechblockContainerName = "breechblock_test_R";
  std::string R_GunMagazineContainerName = "magazine_test_R";
  std::string L_GunBodyContainerName = "additional_facilities_test_L";
  std::string L_GunBreechblockContainerName = "breechblock_test_L";
  std::string L_GunMagazineContainerName = "magazine_test_L";
  Ref<SceneObject> R_GunBodyContainer, R_GunBreechblockContainer, R_GunMagazineContainer;
  Ref<SceneObject> L_GunBodyContainer, L_GunBreechblockContainer, L_GunMagazineContainer;
  bool gunContainersLoaded = false;
  std::vector<Ref<kv_NetworkGun>> NetworkGuns;  // one for each gun that was ever in hand
  Ref<SceneObject> CurrenGun;                   // the one in hand

  void IsFire(const std::string& m_type, float t_spread, Vec3 pos, Quat rot);  // tells the others of a shot

  bool ValidAnim() const;     // the figure can be animated
  bool CanSetupGun() const;   // and has hands
  bool CheckKnife() const;    // it strikes
  bool CheckGrenade() const;  // it throws
  void LoadGunContainers();
  static void SetupGunParts(SceneObject& ng, SceneObject* bcont, SceneObject* mcont);
  void SetupGun(int useSaw, bool setupOnly, int primaryGunId, float knifeSwitchTime);
  void ChangeSkin(const std::string& skinPrefix, const std::string& typeOfGun);
  void SetAnimatorController(kv_NetworkGun& ng);
  void SyncOffAmmoGrenade(bool active);
  void SetActiveGrenade(bool) {}

  void GetTeamRemote();
  void TeamMate();
  void Enemy();
  void ShowMiniMapEnemyItem();  // for 5 s
  void ShowMiniMapAllyItem();

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;
  void WriteStream(StreamWriter& out) override;
  void ReadStream(StreamReader& in) override;
  void ListCalls(CallList& calls) override;
  virtual void FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot);  // somebody else's shot
  void OnCharacterChanged(const std::string& characterName);
  void CheckShotGunReloading();

  PoseSync<Vec3> m_PositionControl;
  PoseSync<Quat> m_RotationControl;
  bool m_ReceivedNetworkUpdate = false;
  Ref<kv_PlayerMovement> Controller;
  Ref<kv_PlayerSettings> Settings;
  Ref<kv_PlayerDamageManager> PDM;
  Ref<kv_MiniMapItem> miniMapItem;

  bool isQUORL = false;   // a character with its hands swapped, whose melee weapon always shows
  bool SendInfo = false;  // has been a teammate
  bool teamMateIconVisible = false;
  float showKnifeTime = 0;  // seconds left of drawing the knife
  int spentBullets = 0;     // or 1 while a knife strikes
  bool meleeIsFinishing = false, grenadeIsThrown = false, reloaded = false, subGunUsed = false;
  Vec3 HeadPos{0};
  Quat HeadRot = kNoTurn;
  std::string RemotePlayerName;
  int LastNetGun = 0, CurNetGun = 0;  // ids in the catalogue
  std::string skinPrefix, sawSkinPrefix, lastSkinPrefix, lastSawSkinPrefix;
  bool sawSkinPrefixSent = false;
  std::string currentLoadoutSet;
};

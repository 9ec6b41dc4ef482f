// How an avatar is seen by the others: the stream of where it stands, what it looks like and does, and the
// guns in its hands. Bots derive from it.
#pragma once

#include "game/match/photon_helper.h"
#include "game/weapons/gun_hands.h"
#include "services/rooms/pose_sync.h"

class Animator;
class Customization;
class Material;
class kv_GunManager;
class kv_MiniMapItem;
class kv_NetworkGun;
class kv_PlayerAnimator;
class kv_PlayerDamageManager;
class kv_PlayerMovement;
class kv_PlayerSettings;
struct AnimatorState;

class kv_PlayerSync : public kv_PhotonHelper {
 public:
  static constexpr float kAimDistance = 8;  // metres from the eyes to HeatTarget, in everybody's game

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

  GunHands hands;                               // of the figure
  std::vector<Ref<kv_NetworkGun>> NetworkGuns;  // one for each weapon that was ever in them
  Ref<kv_NetworkGun> CurrenGun;                 // the one in use, a blade or a grenade, too

  void IsFire(const std::string& m_type, float t_spread, Vec3 pos, Quat rot);  // tells the others of a shot

  void ChangeSkin(const std::string& skinPrefix, const std::string& typeOfGun);  // of all in its hands
  void SyncOffAmmoGrenade(bool active);

  void TeamMate();
  void Enemy();
  void ShowMiniMapEnemyItem();  // for 5 s
  void ShowMiniMapAllyItem();
  bool CheckKnife() const;  // it strikes

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void EachFrame() override;
  void WriteStream(StreamWriter& out) override;
  void ReadStream(StreamReader& in) override;
  void ListCalls(CallList& calls) override;
  virtual void FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot);  // somebody else's shot

  bool ValidAnim() const;     // the figure can be animated
  bool CanSetupGun() const;   // and has hands
  bool CheckGrenade() const;  // it throws
  void ShowWeaponState(bool canReload = true);
  std::string NowAndThen(const std::string& look);  // in the first messages of a life, then in a few; or none
  bool MayChangeLook();                             // by what others say: now and then
  int SpentBullets(const kv_Gun& held) const;       // tells how far it has loaded, or that a blade strikes

  PoseSync<Vec3> m_PositionControl;
  PoseSync<Quat> m_RotationControl;
  bool m_ReceivedNetworkUpdate = false;
  Ref<kv_PlayerMovement> Controller;
  Ref<kv_PlayerSettings> Settings;
  Ref<kv_PlayerDamageManager> PDM;
  Ref<kv_MiniMapItem> miniMapItem;

  float showKnifeTime = 0;  // seconds left of drawing the knife
  int spentBullets = 0;     // or 1 while a knife strikes
  bool meleeIsFinishing = false, grenadeIsThrown = false, reloaded = false, subGunUsed = false;
  Vec3 HeadPos{0};
  Quat HeadRot = kNoTurn;
  std::string RemotePlayerName;
  int LastNetGun = 0, CurNetGun = 0;  // ids in the catalogue
  std::string skinPrefix, sawSkinPrefix;

 private:
  struct StreamData;
  void OnCharacterChanged(const std::string& characterName);
  void Apply(const StreamData& received);
  void Crouch(Vec3 root, Vec3 target, Quat view);

  // The steps of a frame.
  void AnimateOwn();
  void Follow();
  void GetTeamRemote();
  void TakeSide();
  void ShowGuns();
  void ThrowWhenPutAway();
  void CheckShotGunReloading();

  // What is in its hands.
  kv_NetworkGun* Replica(int gunId, const std::string& skin);
  kv_NetworkGun* AddReplica(int gunId);
  void SetupGun(float knifeSwitchTime);
  void StartStroke(kv_NetworkGun& blade, float switchTime);
  void FinishStroke(kv_NetworkGun& blade);
  bool IsGrenade(const kv_NetworkGun& gun) const;
  void SetAnimatorController(kv_NetworkGun& ng);
  Animator& Figure() const;
  AnimatorState Arms() const;

  bool isQUORL = false;   // a character with its hands swapped, whose melee weapon always shows
  bool SendInfo = false;  // has been a teammate
  bool teamMateIconVisible = false;
  int passableFor_ = -1;  // the view of the local avatar that walks through this one
  int primaryGun_ = -1, saw_ = -1;
  bool sawSkinPrefixSent = false;
  Ref<kv_NetworkGun> animatedFor_;  // the one whose clips the figure plays
  std::set<int> missingGuns_;       // have no template; asked for once
  int messages_ = 0;                // written so far
  double nextLook_ = 0;
  std::string currentLoadoutSet;  // the look that was sent or received last
};

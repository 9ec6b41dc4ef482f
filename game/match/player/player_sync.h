// How other players see an avatar. Sends its pose, look, actions and weapons, and displays those received.
// Bots derive from this class.
#pragma once

#include "game/match/rules/photon_helper.h"
#include "game/match/weapons/gun_hands.h"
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
  static constexpr float kAimDistance = 8;  // metres from the eyes to HeatTarget

  // Set by the template.
  Ref<SceneObject> HeatTarget;  // the point that the figure looks and aims at
  Ref<::Customization> customization;
  Ref<kv_PlayerAnimator> m_PlayerAnimation;
  Ref<kv_GunManager> gunManager;  // only needed on the local player's avatar
  std::shared_ptr<Material> InvicibleMat;
  float SmoothingDelay = 8;  // how fast HeatTarget follows, per second

  std::string RemoteTeam;
  std::string WeaponState;  // "Firing", "Aimed", "Reloading", "Running" or "Idle"; set by the current gun
  bool grounded = true;

  GunHands hands;                               // the figure's hands
  std::vector<Ref<kv_NetworkGun>> NetworkGuns;  // one for each weapon that the avatar has held
  Ref<kv_NetworkGun> CurrenGun;                 // the one in use, including blades and grenades

  // Sends a shot to the other games.
  void IsFire(const std::string& m_type, float t_spread, Vec3 pos, Quat rot);

  // Changes the skin of everything in its hands.
  void ChangeSkin(const std::string& skinPrefix, const std::string& typeOfGun);
  void SyncOffAmmoGrenade(bool active);

  void TeamMate();
  void Enemy();
  void ShowMiniMapEnemyItem();  // shows it for 5 seconds
  void ShowMiniMapAllyItem();
  bool CheckKnife() const;  // true during a melee attack

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void EachFrame() override;
  void WriteStream(StreamWriter& out) override;
  void ReadStream(StreamReader& in) override;
  void ListCalls(CallList& calls) override;
  virtual void FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot);  // displays a received shot

  bool ValidAnim() const;     // whether the figure can be animated
  bool CanSetupGun() const;   // whether it also has hands
  bool CheckGrenade() const;  // true while it throws a grenade
  void ShowWeaponState(bool canReload = true);
  // Returns `look` for the first messages of a life, then for every tenth one. Otherwise returns an empty
  // text.
  std::string NowAndThen(const std::string& look);
  bool MayChangeLook();  // limits how often other players can change their look
  // For a shotgun that is loaded shell by shell, the number of missing shells. For a blade, 1 while it
  // strikes.
  int SpentBullets(const kv_Gun& held) const;

  PoseSync<Vec3> m_PositionControl;
  PoseSync<Quat> m_RotationControl;
  bool m_ReceivedNetworkUpdate = false;
  Ref<kv_PlayerMovement> Controller;
  Ref<kv_PlayerSettings> Settings;
  Ref<kv_PlayerDamageManager> PDM;
  Ref<kv_MiniMapItem> miniMapItem;

  float showKnifeTime = 0;  // seconds left for drawing the knife
  int spentBullets = 0;     // the last value received; see SpentBullets()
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
  void Rest();
  void GetTeamRemote();
  void TakeSide();
  void ShowGuns();
  void ThrowWhenPutAway();
  void CheckShotGunReloading();
  void ShowRecoil();

  // The weapons in its hands.
  kv_NetworkGun* Replica(int gunId, const std::string& skin);
  kv_NetworkGun* AddReplica(int gunId);
  void SetupGun(float knifeSwitchTime);
  void StartStroke(kv_NetworkGun& blade, float switchTime);
  void FinishStroke(kv_NetworkGun& blade);
  bool IsGrenade(const kv_NetworkGun& gun) const;
  void SetAnimatorController(kv_NetworkGun& ng);
  Animator& Figure() const;
  AnimatorState Arms() const;

  bool isQUORL = false;   // a character with swapped hands, whose melee weapon is always visible
  bool SendInfo = false;  // the avatar has been a teammate
  bool teamMateIconVisible = false;
  int passableFor_ = -1;  // the view id of the local avatar that can walk through this one
  int primaryGun_ = -1, saw_ = -1;
  bool sawSkinPrefixSent = false;
  Ref<kv_NetworkGun> animatedFor_;  // the weapon whose animations the figure plays
  std::set<int> missingGuns_;       // ids of weapons without a template, so that it looks for each only once
  int messages_ = 0;                // number of messages sent
  double nextLook_ = 0;
  std::string currentLoadoutSet;  // the last look that was sent or received
};

// Shows a bot in all games: the master's game animates it according to its behaviour, and sends its state to
// the others.
#include "engine/animation/animator.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_animator.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/weapon_factory.h"

namespace {

constexpr float kMayFireLater = 0.1f;  // seconds by which a shot in a burst may be late

}

struct kv_AISync::StreamData {
  std::string name;
  Vec3 headPosition{0};
  Quat headRotation = kNoTurn;
  bool grounded = true;
  int gunId = -1;
  int spentBullets = 0;
  std::string team, weaponState;
  Vec3 velocity{0};
  std::string look;
  Vec3 lookAt{0};  // zero: nothing
  std::string skinPrefix;
  FIELDS(StreamData, name, headPosition, headRotation, grounded, gunId, spentBullets, team, weaponState,
         velocity, look, lookAt, skinPrefix)
};

bool kv_AISync::IsAnimated() const {
  return m_PlayerAnimation && m_PlayerAnimation->ActiveAndEnabled();
}

void kv_AISync::EachFrame() {
  if (isLocalBot()) AnimateOnMaster();
  kv_PlayerSync::EachFrame();
  // To aim up or down, the bot tilts its root. Its visible body must stay upright, and bends its back
  // instead.
  const Vec3 ahead = ProjectOnPlane(Owner().Forward(), kUp);
  if (IsAnimated() && ahead != Vec3(0)) m_PlayerAnimation->Owner().SetRotation(LookRotation(ahead));
}

void kv_AISync::AnimateOnMaster() {
  if (!IsAnimated() || !m_PlayerAnimation->m_Update || !gun) return;
  CurNetGun = gun->GunID;
  spentBullets = SpentBullets(*gun);
  // After a burst, its behaviour turns to something else.
  if (WeaponState == "Firing" && Time::Now() > gun->nextFireTime + kMayFireLater) WeaponState = "Aimed";
  ShowWeaponState(!IsMorkin());
  m_PlayerAnimation->velocity = velocity;
  m_PlayerAnimation->mTarget = target;
  grounded = m_PlayerAnimation->Grounded();
}

void kv_AISync::WriteStream(StreamWriter& out) {
  m_PositionControl.Write(out, Owner().Position());
  m_RotationControl.Write(out, Owner().Rotation());
  const kv_Gun* held = Gun();
  if (!held) return;
  CurNetGun = held->GunID;
  StreamData data;
  data.name = Owner().name;
  if (HeatTarget) data.headPosition = HeatTarget->Position(), data.headRotation = HeatTarget->Rotation();
  data.grounded = grounded;
  data.gunId = CurNetGun;
  data.spentBullets = SpentBullets(*held);
  data.team = RemoteTeam;
  data.weaponState = WeaponState;
  data.velocity = velocity;
  data.look = NowAndThen(customizationSet);
  if (target) data.lookAt = target->Position();
  data.skinPrefix = held->skinPrefix;
  out.Write(data);
  if (IsMorkin()) out.Write(m_PlayerAnimation ? m_PlayerAnimation->JumpType : 0);
  SetupLocalGun();
}

void kv_AISync::ReadStream(StreamReader& in) {
  if (!m_PositionControl.Read(in) || !m_RotationControl.Read(in)) return;
  m_ReceivedNetworkUpdate = true;
  StreamData received;
  int jumpType = 0;
  if (in.AtEnd() || !in.Read(received) || (IsMorkin() && !in.Read(jumpType))) return;
  RemotePlayerName = received.name;
  HeadPos = received.headPosition;
  HeadRot = received.headRotation;
  grounded = received.grounded;
  if (!IsAnimated()) return;
  Apply(received);
  m_PlayerAnimation->JumpType = jumpType;
}

void kv_AISync::Apply(const StreamData& received) {
  m_PlayerAnimation->SetGrounded(grounded);
  if (received.gunId != CurNetGun && WeaponFactory::GetAIGun(received.gunId))
    LastNetGun = std::exchange(CurNetGun, received.gunId);
  const int spentBefore = std::exchange(spentBullets, received.spentBullets);
  if (spentBefore == 0 && spentBullets == 1) meleeAttack = true;
  meleeIsFinishing = spentBefore == 1 && spentBullets == 0;
  skinPrefix = received.skinPrefix;
  RemoteTeam = received.team;
  WeaponState = received.weaponState;
  velocity = received.velocity;
  if (!received.look.empty() && received.look != customizationSet && MayChangeLook())
    SetCustomizationSet(received.look);

  ShowWeaponState(!IsMorkin());
  m_PlayerAnimation->velocity = velocity;
  m_PlayerAnimation->mTarget = {};  // may still be set if this game has controlled the bot until now
  if (received.lookAt != Vec3(0)) m_PlayerAnimation->target = received.lookAt;
  SetupLocalGun();
}

// Sends and displays an avatar's position, look and team. See player_sync_guns.cpp for its weapons.
#include "game/match/player/player_sync.h"

#include "engine/animation/animator.h"
#include "engine/physics/character_mover.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/match/hud/mini_map.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/network_gun.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kSway = 0.1f;  // metres; the eyes of a walking player move up and down by less
// Seconds without a message. Every avatar sends several per second, even while it stands still.
constexpr double kConnectionLost = 0.5;

}

// Sent after the pose, with the fields in this order.
struct kv_PlayerSync::StreamData {
  std::string name;
  Vec3 headPosition{0};
  Quat headRotation = kNoTurn;
  bool grounded = true;
  int gunId = -1, primaryGunId = -1;
  int spentBullets = 0;  // see SpentBullets()
  int saw = 0;           // id of a blade that is always in the other hand
  float knifeSwitchTime = 0;
  std::string team, weaponState;
  Vec3 velocity{0};
  std::string look, skinPrefix, sawSkinPrefix;
  FIELDS(StreamData, name, headPosition, headRotation, grounded, gunId, primaryGunId, spentBullets, saw,
         knifeSwitchTime, team, weaponState, velocity, look, skinPrefix, sawSkinPrefix)
};

void kv_PlayerSync::ListCalls(CallList& calls) {
  calls.Add("FireSync", &kv_PlayerSync::FireSync, From::Controller);
}

void kv_PlayerSync::WhenCreated() {
  if (!isConnected()) return Destroy(this);
  m_PositionControl.enabled = m_RotationControl.enabled = true;
  Controller = Get<kv_PlayerMovement>();
  Settings = Get<kv_PlayerSettings>();
  PDM = Get<kv_PlayerDamageManager>();
  if (isMine()) return;
  if (HeatTarget) HeatTarget->SetActive(true);
  miniMapItem = Owner().GetBelow<kv_MiniMapItem>(true);
}

void kv_PlayerSync::WhenEnabled() {
  if (customization) customization->OnCharacterChanged.Hear(this, &kv_PlayerSync::OnCharacterChanged);
}

// The weapons are destroyed together with the old figure.
void kv_PlayerSync::OnCharacterChanged(const std::string& characterName) {
  isQUORL = GunHands::AreSwapped(characterName);
  NetworkGuns.clear();
  CurrenGun = animatedFor_ = {};
  passableFor_ = -1;
  hands = GunHands::Find(*customization->networkModelContainer, characterName);
}

// --- sending and receiving ---

void kv_PlayerSync::WriteStream(StreamWriter& out) {
  m_PositionControl.Write(out, Owner().Position());
  m_RotationControl.Write(out, Owner().Rotation());
  StreamData data;
  data.name = Owner().name;
  if (HeatTarget) data.headPosition = HeatTarget->Position(), data.headRotation = HeatTarget->Rotation();
  data.grounded = Controller->grounded;
  const kv_GunManager* const manager = gunManager.Get();
  if (const kv_Gun* const gun = manager ? manager->CurrentGun() : nullptr) {
    data.gunId = gun->GunID;
    data.primaryGunId = manager->PrimaryGunId();
    data.spentBullets = SpentBullets(*gun);
    data.saw = manager->Saw();
    data.knifeSwitchTime = manager->KnifeSwitchTime();
    data.skinPrefix = gun->skinPrefix;
    if (!std::exchange(sawSkinPrefixSent, true)) data.sawSkinPrefix = manager->GetSawSkinPrefix();
  }
  data.team = EnumName(Settings->m_Team);
  data.weaponState = WeaponState;
  data.velocity = Controller->vel;
  const auto worn = manager ? manager->CurrentLoadout() : nullptr;
  currentLoadoutSet = worn ? worn->CustomizationSet : customization->CurrentLoadoutSet();
  data.look = NowAndThen(currentLoadoutSet);
  out.Write(data);
}

// The look is longer than all the other data together.
std::string kv_PlayerSync::NowAndThen(const std::string& look) {
  constexpr int kAtFirst = 20, kSeldom = 10;  // numbers of messages
  const int message = messages_++;
  return message < kAtFirst || message % kSeldom == 0 ? look : "";
}

// Creating a new figure slows down the current frame. Skipped looks aren't lost, because the sender repeats
// them.
bool kv_PlayerSync::MayChangeLook() {
  constexpr double kBetweenLooks = 1;  // seconds
  if (!Time::Reached(nextLook_)) return false;
  nextLook_ = Time::Now() + kBetweenLooks;
  return true;
}

int kv_PlayerSync::SpentBullets(const kv_Gun& held) const {
  if (held.Is(kv_Gun::weaponType::Shotgun) && held.reloadRepeat)
    return held.bulletsPerClip - held.bulletsLeft;
  return held.Is(kv_Gun::weaponType::Knife) && gunManager && gunManager->attackMelee ? 1 : 0;
}

void kv_PlayerSync::ReadStream(StreamReader& in) {
  StreamData received;
  if (!m_PositionControl.Read(in) || !m_RotationControl.Read(in) || !in.Read(received)) return;
  m_ReceivedNetworkUpdate = true;
  // Other code finds avatars by this name, so only accept the owner's own.
  const PlayerPtr owner = Rooms::FindPlayer(View()->OwnerId());
  if (owner && owner->nickname == received.name) RemotePlayerName = received.name;
  HeadPos = received.headPosition;
  HeadRot = received.headRotation;
  if (m_PlayerAnimation->ActiveAndEnabled()) Apply(received);
}

void kv_PlayerSync::Apply(const StreamData& received) {
  grounded = received.grounded;
  m_PlayerAnimation->SetGrounded(grounded);
  m_PlayerAnimation->velocity = received.velocity;
  Crouch(m_PositionControl.Received(), received.headPosition, received.headRotation);
  if (received.gunId != CurNetGun) LastNetGun = std::exchange(CurNetGun, received.gunId);
  primaryGun_ = received.primaryGunId;
  meleeIsFinishing = std::exchange(spentBullets, received.spentBullets) == 1 && spentBullets == 0;
  saw_ = received.saw;
  RemoteTeam = received.team;
  WeaponState = received.weaponState;
  skinPrefix = received.skinPrefix;
  if (!received.sawSkinPrefix.empty()) sawSkinPrefix = received.sawSkinPrefix;
  // Looks can only be shown once the account has loaded.
  if (!received.look.empty() && received.look != currentLoadoutSet && Own::Profile() && MayChangeLook()) {
    currentLoadoutSet = received.look;
    customization->Setup(received.look, false, true, false);
  }
  SetupGun(received.knifeSwitchTime);
  ShowWeaponState();
}

// The posture isn't sent. Works it out from the height of the eyes, which follows from the target and the
// view's direction.
void kv_PlayerSync::Crouch(Vec3 root, Vec3 target, Quat view) {
  const Vec3 eyes = target - view * kForward * kAimDistance;
  m_PlayerAnimation->crouch =
      InverseLerp(Controller->normalHeight - kSway, Controller->crouchHeight + kSway, eyes.y - root.y);
}

void kv_PlayerSync::ShowWeaponState(bool canReload) {
  m_PlayerAnimation->fire = WeaponState == "Firing";
  m_PlayerAnimation->readyAttack = m_PlayerAnimation->fire || WeaponState == "Aimed";
  if (WeaponState != "Reloading" || !canReload) {
    reloaded = false;
  } else if (ValidAnim() && !std::exchange(reloaded, true)) {
    Figure().SetTrigger("Reload");
    Figure().SetBool("Reload_Repeat", spentBullets > 0);
  }
}

// --- each frame ---

void kv_PlayerSync::EachFrame() {
  if (isMine()) return AnimateOwn();
  if (!View() || !isConnected()) return;
  if (!isLocalBot()) Follow();
  if (HeatTarget) {
    HeatTarget->SetPosition(Lerp(HeatTarget->Position(), HeadPos, Time::FrameTime() * SmoothingDelay));
    HeatTarget->SetRotation(HeadRot);
  }
  TakeSide();
  ShowGuns();
}

// The local player's own figure is only visible as a shadow, but its steps can be heard.
void kv_PlayerSync::AnimateOwn() {
  if (!Controller || !m_PlayerAnimation) return;
  grounded = Controller->grounded;
  m_PlayerAnimation->SetGrounded(grounded);
  m_PlayerAnimation->velocity = Controller->vel;
  if (HeatTarget) Crouch(Owner().Position(), HeatTarget->Position(), HeatTarget->Rotation());
}

void kv_PlayerSync::Follow() {
  if (m_ReceivedNetworkUpdate) {
    Owner().SetPosition(m_PositionControl.Shown());
    Owner().SetRotation(m_RotationControl.Shown());
  }
  if (m_PositionControl.Silence() > kConnectionLost) Rest();
  if (!RemotePlayerName.empty() && Owner().name != RemotePlayerName) Owner().name = RemotePlayerName;
  GetTeamRemote();
}

// Otherwise, the figure would repeat its last movement until the connection is back or the player is removed.
void kv_PlayerSync::Rest() {
  if (!m_PlayerAnimation) return;
  m_PlayerAnimation->velocity = Vec3(0);
  m_PlayerAnimation->fire = false;
  if (CurrenGun && Arms().tag == "melee" && std::exchange(subGunUsed, false)) FinishStroke(*CurrenGun);
}

void kv_PlayerSync::GetTeamRemote() {
  const Team team = EnumFrom<Team>(RemoteTeam).value_or(Team::All);
  if (Settings) Settings->m_Team = team == Team::None ? Team::All : team;
}

// --- teammate or enemy ---

void kv_PlayerSync::TakeSide() {
  IsOwnSide(RemoteTeam) ? TeamMate() : Enemy();
}

void kv_PlayerSync::Enemy() {
  if (PDM) PDM->SetDamageEnabled(true);
}

void kv_PlayerSync::TeamMate() {
  SendInfo = true;
  if (PDM) PDM->SetDamageEnabled(false);
  if (auto* const mover = Get<CharacterMover>()) mover->SetEnabled(false);
  if (PDM && PDM->mBodyManager &&
      std::exchange(passableFor_, kv_GameManager::m_view) != kv_GameManager::m_view)
    PDM->mBodyManager->IgnorePlayerCollider();
  ShowMiniMapAllyItem();
}

void kv_PlayerSync::ShowMiniMapEnemyItem() {
  if (SendInfo || !miniMapItem || !miniMapItem->WasCreated() || IsOwnSide(RemoteTeam)) return;
  miniMapItem->ShowIcon(0, true);
}

void kv_PlayerSync::ShowMiniMapAllyItem() {
  if (!teamMateIconVisible && miniMapItem && miniMapItem->WasCreated())
    teamMateIconVisible = miniMapItem->ShowIcon(1, false);
}

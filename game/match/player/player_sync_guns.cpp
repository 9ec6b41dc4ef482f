// The weapons in an avatar's hands, as others see them: switching, firing, reloading, melee attacks and
// throwing.
#include "engine/animation/animator.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_sync.h"
#include "game/match/weapons/network_gun.h"
#include "game/match/weapons/weapon_factory.h"

using Type = kv_Gun::weaponType;

namespace {

constexpr const char* kArms = "UpBodyLayer";
constexpr float kStrokeEnds = 0.72f;  // the attack ends at this share of its last animation

}

bool kv_PlayerSync::ValidAnim() const {
  return m_PlayerAnimation && m_PlayerAnimation->Anim();
}
bool kv_PlayerSync::CanSetupGun() const {
  return hands.right.body && hands.left.body && ValidAnim();
}
Animator& kv_PlayerSync::Figure() const {
  return *m_PlayerAnimation->Anim();
}
AnimatorState kv_PlayerSync::Arms() const {
  if (!ValidAnim() || !m_PlayerAnimation->Enabled()) return {};
  return Figure().State(Figure().Layer(kArms));
}
bool kv_PlayerSync::CheckKnife() const {
  const AnimatorState arms = Arms();
  return arms.tag == "melee" || (arms.tag == "finishMelee" && arms.time < kStrokeEnds);
}
bool kv_PlayerSync::CheckGrenade() const {
  return Arms().tag == "grenade";
}
// A staff is also a Launcher, but it's carried like a gun.
bool kv_PlayerSync::IsGrenade(const kv_NetworkGun& gun) const {
  return gun.Is(Type::Launcher) && !gun.Is(primaryGun_);
}

// --- the weapons in its hands ---

void kv_PlayerSync::SetupGun(float knifeSwitchTime) {
  if (!CanSetupGun()) return;
  if (saw_ > 0) Replica(saw_, sawSkinPrefix);
  kv_NetworkGun* const held = Replica(CurNetGun, skinPrefix);
  if (!held) return;
  if (IsGrenade(*held)) {
    if (!std::exchange(subGunUsed, true)) Figure().SetTrigger("UseGranede");
  } else if (held->Is(Type::Knife)) {
    if (!std::exchange(subGunUsed, true)) StartStroke(*held, knifeSwitchTime);
    if (std::exchange(meleeIsFinishing, false)) FinishStroke(*held);
  } else {
    if (std::exchange(subGunUsed, false) && Arms().tag == "melee") FinishStroke(*held);
    if (animatedFor_ != Ref<kv_NetworkGun>(held)) SetAnimatorController(*held);
  }
}

// Returns null if the weapon can't be shown.
kv_NetworkGun* kv_PlayerSync::Replica(int gunId, const std::string& skin) {
  if (gunId < 0 || missingGuns_.contains(gunId)) return nullptr;
  const auto known = std::find_if(NetworkGuns.begin(), NetworkGuns.end(),
                                  [gunId](const auto& one) { return one && one->Is(gunId); });
  kv_NetworkGun* const gun = known == NetworkGuns.end() ? AddReplica(gunId) : known->Get();
  if (!gun) {
    missingGuns_.insert(gunId);
  } else if (!gun->skinChanged && skin.starts_with("_skin")) {
    gun->skinChanged = true;
    for (const Ref<NetworkGunPart>& part : gun->Parts())
      ChangeGunSkin(part->Owner(), skin, std::string(EnumName(gun->WeaponType())));
  }
  return gun;
}

kv_NetworkGun* kv_PlayerSync::AddReplica(int gunId) {
  const auto model = WeaponFactory::GetNetworkGun(gunId);
  kv_Gun* const gun = model ? WeaponFactory::GunOf(gunId) : nullptr;
  if (!gun) return nullptr;
  const bool inLeft = gun->Is(Type::Knife) || (gun->Is(Type::Launcher) && gunId != primaryGun_);
  const GunHand& hand = inLeft ? hands.left : hands.right;
  SceneObject& made = Instantiate(*model, hand.body.Get());
  auto* const replica = made.Get<kv_NetworkGun>();
  if (!replica) return nullptr;
  replica->SetGun(gun);
  PutIntoHands(made, hands, hand);
  return NetworkGuns.emplace_back(replica).Get();
}

void kv_PlayerSync::SetAnimatorController(kv_NetworkGun& ng) {
  const std::string& name = customization->CurrentSetName();
  const auto named = customization->Sets.Get(name);
  const auto look = named ? *named : Customization::DeserializeSet(name);
  if (!look) return;
  const int group = look->AnimControllerGroup;
  const bool hasGroup = group >= 0 && group < static_cast<int>(ng.animControllers.size());
  const auto& male = hasGroup ? ng.animControllers[group].animController : ng.animController;
  const auto& female = hasGroup ? ng.animControllers[group].animControllerFemale : ng.animControllerFemale;
  animatedFor_ = &ng;
  const auto& clips = look->IsFemaleGender ? female : male;
  if (!clips) return;
  Figure().SetController(clips);
  Figure().Rebind();
}

void kv_PlayerSync::ChangeSkin(const std::string& skinPrefix, const std::string& typeOfGun) {
  if (typeOfGun.empty()) return;
  for (const GunHand& hand : {hands.right, hands.left}) {
    if (hand.body) ChangeGunSkin(*hand.body, skinPrefix, typeOfGun);
  }
}

void kv_PlayerSync::SyncOffAmmoGrenade(bool active) {
  if (CurrenGun) CurrenGun->DesactiveGrenade(active, InvicibleMat);
}

// --- melee attacks ---

void kv_PlayerSync::StartStroke(kv_NetworkGun& blade, float switchTime) {
  showKnifeTime = switchTime;
  auto* const own = blade.Owner().GetBelow<Animator>(true);
  if (const auto settings = FindItem<GunInitSettings>(blade.GunID())) {
    Figure().SetFloat("MeleeSpeedCoefficient", settings->MeleeSpeed);
    if (settings->MeleeTypeID >= 0) Figure().SetInt("MeleeType", settings->MeleeTypeID);
    if (own) own->SetFloat("MeleeSpeedCoefficient", settings->MeleeSpeed);
  }
  Figure().SetTrigger("UseStab");
  if (own) own->SetTrigger("UseStab");
}

void kv_PlayerSync::FinishStroke(kv_NetworkGun& blade) {
  Figure().SetTrigger("FinishStab");
  if (auto* const own = blade.Owner().GetBelow<Animator>(true)) own->SetTrigger("FinishStab");
}

// --- each frame ---

// During a throw or a melee attack, the gun stays in the right hand.
void kv_PlayerSync::ShowGuns() {
  if (CurNetGun < 0 || NetworkGuns.empty()) return;
  for (const Ref<kv_NetworkGun>& gun : NetworkGuns) {
    if (gun && gun->Is(CurNetGun)) CurrenGun = gun;
  }
  int shown = CurNetGun;
  bool strikes = false, throws = false;
  if (CurrenGun && IsGrenade(*CurrenGun)) {
    shown = LastNetGun;
    throws = CheckGrenade();
  } else {
    showKnifeTime = std::max(showKnifeTime - Time::FrameTime(), 0.0f);
    if (CurrenGun && CurrenGun->Is(Type::Knife)) {
      shown = LastNetGun;
      strikes = showKnifeTime == 0 && CheckKnife();
    }
    if (CurrenGun && CurrenGun->Is(Type::Shotgun)) CheckShotGunReloading();
    ThrowWhenPutAway();
  }
  for (const Ref<kv_NetworkGun>& gun : NetworkGuns) {
    if (!gun) continue;
    const bool isBlade = (strikes && gun->Is(CurNetGun)) || (isQUORL && gun->Is(saw_));
    gun->Owner().SetActive(gun->Is(shown) || isBlade);
    if (gun->Is(shown)) gun->ShowParts(!strikes && !throws, DoubleGunHelper::Hand::Left);
  }
}

// Starts the throwing animation once per grenade, at the latest when the avatar has switched back to its gun.
void kv_PlayerSync::ThrowWhenPutAway() {
  if (!CheckGrenade()) {
    grenadeIsThrown = false;
  } else if (!std::exchange(grenadeIsThrown, true)) {
    Figure().SetTrigger("ThrowGranade");
  }
}

// Plays the animation once for each shell.
void kv_PlayerSync::CheckShotGunReloading() {
  if (!ValidAnim() || !m_PlayerAnimation->Enabled() || !Figure().GetBool("Reload_Repeat")) return;
  if (spentBullets == 0) return Figure().SetBool("Reload_Repeat", false);
  const AnimatorState arms = Arms();
  if (arms.name != "Reload_Repeat_Idle" || arms.time < 1) return;
  Figure().Play(arms.name, Figure().Layer(kArms), 0);
  --spentBullets;
}

// --- shots ---

void kv_PlayerSync::IsFire(const std::string& m_type, float t_spread, Vec3 pos, Quat rot) {
  Call(&kv_PlayerSync::FireSync, To::Others, Kept::No, m_type, t_spread, pos, rot);
}

// A single shot may end before the next message about the avatar's state. Its own message may be late, so it
// doesn't interrupt a reload. The first half of the movement contains all shots of a burst, and the moment at
// which a staff fires.
void kv_PlayerSync::ShowRecoil() {
  const AnimatorState arms = Arms();
  const bool isEnding = arms.name == "Fire" && std::fmod(arms.time, 1.0f) > 0.5f;
  if (isEnding || arms.name == "Hold" || arms.name == "Aim") Figure().Play("Fire", Figure().Layer(kArms), 0);
}

// A shot from a weapon that isn't displayed was fired before this game switched to it, and is ignored.
void kv_PlayerSync::FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot) {
  if (!CurrenGun || !CurrenGun->Is(m_type)) return;
  ShowMiniMapEnemyItem();
  // Blades and grenades may be hidden at any moment, which would stop their sounds. So the avatar plays
  // these.
  const bool isBeside = CurrenGun->Is(Type::Knife) || IsGrenade(*CurrenGun);
  AudioSource* const source = isBeside ? Get<AudioSource>() : nullptr;
  if (!isBeside) ShowRecoil();
  if (!CurrenGun->Is(Type::Launcher)) return CurrenGun->Fire(m_spread, pos, rot, source);
  if (IsGrenade(*CurrenGun) && ValidAnim() && m_PlayerAnimation->Enabled()) {
    grenadeIsThrown = true;
    Figure().SetTrigger("ThrowGranade");
  }
  CurrenGun->GrenadeFire(m_spread, pos, rot, source);
}

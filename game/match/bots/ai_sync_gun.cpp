// A bot's guns, and how other players see its shots.
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/picture/renderers.h"
#include "game/account/playfab_manager.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/weapon_image.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/weapon_factory.h"
#include "services/rooms/network_view.h"

using Type = kv_Gun::weaponType;

namespace {

constexpr int kMonstersGun = 34, kHandGrenade = 3;  // ids in the catalogue

std::shared_ptr<GunInitSettings> SettingsOf(int gunId) {
  std::vector<std::shared_ptr<GunInitSettings>> all;
  // The account's catalogue has priority, and the factory's list is the fallback. If neither has
  // the gun, the result is null and SetUp goes on without settings.
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", all))
    all = WeaponFactory::GetGunSettings().value_or(all);
  const auto found =
      std::find_if(all.begin(), all.end(), [gunId](const auto& each) { return each->GunID == gunId; });
  return found == all.end() ? nullptr : *found;
}

}

void kv_AISync::ListCalls(CallList& calls) {
  kv_PlayerSync::ListCalls(calls);
  calls.Add("AIUseGrenade", &kv_AISync::AIUseGrenade, From::Controller);
}

std::string kv_AISync::WeaponImage() const {
  return WeaponImageOf(weaponType);
}

void kv_AISync::SetWeaponType(Type type) {
  weaponType = type;
  // If there is no gun of this type, CurNetGun keeps its value although weaponType has changed.
  if (const kv_Gun* first = WeaponFactory::GetGunByType(type)) CurNetGun = first->GunID;
}

kv_Gun* kv_AISync::Gun() {
  // Tried again at each call while there is no gun, for example because the body hasn't appeared
  // yet. Callers must expect null.
  if (!gun) SetupLocalGun();
  return gun.Get();
}

kv_Gun* kv_AISync::HandGrenade() {
  kv_Gun* grenade = FindOrBuild(kHandGrenade);
  if (!grenade) return nullptr;
  for (Renderer* renderer : grenade->Owner().GetAllBelow<Renderer>()) renderer->SetEnabled(false);
  return grenade;
}

// The name decides only while no gun is held; afterwards CurNetGun does, which ReadStream may have
// changed. For the name "AI", the characters add up to 65 + 73 = 138, and with four rifles 138 % 4
// = 2 selects the third.
void kv_AISync::SetupLocalGun() {
  if (IsMorkin()) CurNetGun = kMonstersGun;
  // The bot's name determines its gun, so that it is the same in every game and after each respawn.
  if (!gun && !rifles.empty())
    CurNetGun = rifles[std::accumulate(aiName.begin(), aiName.end(), 0u) % rifles.size()];
  // If the wanted gun can't be built, the bot keeps the one it has.
  if (kv_Gun* wanted = FindOrBuild(CurNetGun)) gun = wanted;
  if (gun) ShowHeldItem();
}

kv_Gun* kv_AISync::FindOrBuild(int gunId) {
  // Guns are reused until ShowCharacter empties the list, so switching back and forth doesn't
  // create copies.
  const auto built = std::find_if(Guns.begin(), Guns.end(),
                                  [gunId](const Ref<kv_Gun>& each) { return each && each->GunID == gunId; });
  if (built != Guns.end()) return built->Get();
  // A negative id means no gun. Just the latest failure is remembered.
  return gunId < 0 || gunId == gunThatFailed_ ? nullptr : Build(gunId);
}

kv_Gun* kv_AISync::Build(int gunId) {
  if (!HeatAnimator()) return nullptr;
  const GunHands hands = GunHands::Find(HeatAnimator()->Owner(), curCharacterName);
  // A missing body or hand isn't recorded as a failure, unlike a missing model below, so the gun
  // is tried again once the character is there.
  if (!hands.right.body || !hands.left.body) return nullptr;
  const auto model = WeaponFactory::GetAIGun(gunId);
  kv_Gun* made = nullptr;
  if (model) {
    // The callback hands out the copy's gun through made, which stays null if the copy has no
    // kv_Gun.
    Instantiate(*model, hands.right.body.Get(), [&](SceneObject& copy) {
      made = copy.Get<kv_Gun>();
      if (!made) return;
      made->isAIGun = true;
      made->localPlayer = false;
      made->skinPrefix = skinPrefix;
    });
  }
  if (!made) {
    gunThatFailed_ = gunId;
    Log::Warning("There is no bot's variant of gun " + std::to_string(gunId));
    return nullptr;
  }
  SetUp(*made);
  PutIntoHands(*made, hands);
  return Guns.emplace_back(made).Get();
}

void kv_AISync::SetUp(kv_Gun& made) {
  // Requires an animator; Build has checked this before.
  Animator& animator = *HeatAnimator();
  if (const auto settings = SettingsOf(made.GunID)) {
    ::WeaponState state;
    state.GunID = made.GunID;
    state.ItemID = settings->ItemID;
    made.SetUp(*settings, state, &animator, false);
  } else {
    Log::Warning("itemInitSettings = null");
  }
  // Grenades are thrown with the other hand, so the bot's posture still depends on its gun.
  const auto clips = made.GunID == kHandGrenade ? nullptr : made.AnimController(false);
  if (clips) {
    animator.SetController(clips);
    animator.Rebind();
  }
  made.SetupFireSound(MorkinType);
}

// --- using the guns ---

void kv_AISync::Trigger(const char* name) {
  if (HeatAnimator()) HeatAnimator()->SetTrigger(name);
}

// Plays the animations for taking out and putting away a grenade or a blade, each only once.
void kv_AISync::ShowHeldItem() {
  // Runs after each setup of the gun, so also with each stream update. subGunUsed remembers that
  // the taking-out animation has started and keeps it from being triggered again.
  if (gun->Is(Type::Launcher)) {
    if (!std::exchange(subGunUsed, true)) Trigger("UseGranede");
  } else if (!gun->Is(Type::Knife)) {
    // The exchange stands first so that the flag is cleared even if CheckKnife then prevents the
    // animation.
    if (std::exchange(subGunUsed, false) && CheckKnife()) Trigger("FinishStab");
  } else if (meleeAttack) {
    if (!std::exchange(subGunUsed, true)) {
      Trigger("UseStab");
      if (gunManager) showKnifeTime = gunManager->KnifeSwitchTime();
    }
    // Apply starts a melee attack when the received spentBullets go from 0 to 1, and marks its end
    // when they go from 1 to 0. Until that end, the blade stays out.
    if (!meleeIsFinishing) return;
    subGunUsed = meleeIsFinishing = meleeAttack = false;
    Trigger("FinishStab");
  }
}

void kv_AISync::SetUseGrenade(bool value) {
  useGrenade = value;
  if (value) Trigger("UseGranede");
}
void kv_AISync::SetThrowGrenade(bool value) {
  throwGrenade = value;
  if (value) Trigger("ThrowGranade");
}
void kv_AISync::SetUseStab(bool value) {
  useStab = value;
  if (value) Trigger("UseStab");
}

void kv_AISync::RPCUseGrenade() {
  Call(&kv_AISync::AIUseGrenade, To::All, Kept::Yes, View()->Id());
}
void kv_AISync::AIUseGrenade(int viewID) {
  // The id ties the call to this bot's own view; other ids are ignored.
  if (viewID == View()->Id()) Trigger("UseGranede");
}

// Called for each shot in the master's game. A bot can throw grenades no matter which gun it holds.
void kv_AISync::FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot) {
  const auto type = EnumFrom<Type>(m_type);
  // Rejects text that names no type. Gun() also fills gun, which the next lines use without a
  // check.
  if (!type || *type == Type::Count || !Gun()) return;
  const bool isGrenade = *type == Type::Launcher;
  // A bot with a machinegun that throws a grenade uses its additional hand grenade here. Any other
  // shot must match the type of the held gun, or it is dropped below.
  kv_Gun* fired = isGrenade && !gun->Is(Type::Launcher) ? HandGrenade() : gun.Get();
  if (!fired || !fired->Is(*type)) return;
  ShowMiniMapEnemyItem();
  if (!isGrenade) return fired->AIFire(m_spread, pos, rot);
  grenadeIsThrown = true;
  Trigger("ThrowGranade");
  fired->AIGrenadeFire(m_spread, pos, rot);
}

// Sets up a gun from the catalogue, and draws it or puts it away.
#include "engine/animation/animator_controller.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/picture/light.h"
#include "engine/picture/renderers.h"
#include "engine/sound/audio_source.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/account/character/customization.h"
#include "game/account/character/upgrades.h"
#include "game/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/event_handler.h"
#include "game/match/player/delay_smooth.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/sync_weapon.h"

using Hand = DoubleGunHelper::Hand;

// Copies the catalogue's values into the gun. An entry for another gun changes nothing and returns
// false. It has to run before WhenStarted(), which saves the spread values as the defaults.
bool kv_Gun::SetUp(const GunInitSettings& info, const WeaponState& st, Ref<Animator> animator,
                   bool tournament) {
  if (info.GunID != GunID) return false;
  Animat = animator;
  GunUpgradeSettings upgrade;
  if (!tournament) {
    const int levels = static_cast<int>(info.Upgrade.size());
    upgradeLevel = st.TrialTimestamp == 0 ? st.UpgradeLevel : levels;  // guns on trial are fully upgraded
    upgrade = UpgradeOf(info, st);
  }
  meleeSpeed = info.MeleeSpeed;
  meleeTypeID = info.MeleeTypeID;
  previewIcon = info.PreviewIcon;
  rarity = info.Rarity;
  infinite = info.Infinite;
  GunName = info.GunName;

  // Returns false if the catalogue has no value. Then the template's value is kept.
  const auto take = [&](auto& field, auto stat) {
    // A negative number means that there is no value, so 0 is a real one. With a base of 30 and an
    // upgrade of 5, the field becomes 35. In a tournament with a special value of 40, it becomes
    // 40, and no upgrade is added.
    const auto special = info.Tournament.*stat, base = info.*stat;
    if (tournament && special >= 0) return field = special, true;
    if (base >= 0) return field = base + upgrade.*stat, true;
    return false;
  };
  take(damage, &GunStats::Damage);
  take(minDamage, &GunStats::MinDamage);
  // The template's clip size is not kept here: without a value in the catalogue, the clip holds
  // one round.
  if (!take(bulletsPerClip, &GunStats::BulletsPerClip)) bulletsPerClip = 1;
  // A negative number means that the clips were not counted yet. Another setup therefore keeps the
  // player's clips, although it fills the current one again below.
  if (clipsLeft < 0) take(clipsLeft, &GunStats::Clips);
  take(range, &GunStats::Range);
  take(effectiveRange, &GunStats::EffectiveRange);
  take(reloadTime, &GunStats::ReloadTime);
  take(fireRate, &GunStats::FireRate);
  take(baseSpread, &GunStats::BaseSpread);
  take(maxSpread, &GunStats::MaxSpread);
  take(spreadPerSecond, &GunStats::SpreadPerSecond);
  take(decreaseSpreadPerSec, &GunStats::DecreaseSpreadPerSec);
  bulletsLeft = bulletsPerClip;
  // Up to here, the damage is that of the whole shot. Each pellet gets its share: 80 with 8
  // pellets becomes 10. The test for pellets also prevents a division by zero.
  if (typeOfGun == weaponType::Shotgun && pelletsPerShot > 0) {
    damage /= static_cast<float>(pelletsPerShot);
    minDamage /= static_cast<float>(pelletsPerShot);
  }
  return true;
}

// Finds the speed at which the blow's animation lasts exactly fireRate: a clip of 0.9 seconds and
// a fireRate of 0.6 give 1.5. If it returns false, meleeSpeed keeps its value from the catalogue.
bool kv_Gun::CalcMeleeSpeed() {
  const Override clips = typeOfGun == weaponType::Knife ? AnimController(false) : nullptr;
  if (!clips) return false;
  const std::string blow = std::to_string(meleeTypeID) + "_loop";
  float length = 0;
  for (const auto& clip : clips->Clips()) {
    // The search goes on after a match, so the last matching clip counts.
    if (ToLower(clip->Name()).find(blow) != std::string::npos) length = clip->length;
  }
  if (length <= 0 || fireRate <= 0) return false;
  meleeSpeed = length / fireRate;
  return true;
}

// Chooses by outfit group, gender and preview. Without an outfit, it uses the gun's own
// controllers that aren't for female characters. The result can be null, so callers have to test
// it.
kv_Gun::Override kv_Gun::AnimController(bool isPreview) const {
  const GunAnimatorControllers own{animController, animControllerPreviewUI, animControllerFemale,
                                   animControllerPreviewUIFemale};
  const auto choose = [isPreview](const Override& played, const Override& shown) {
    // A missing preview controller is replaced by the one used in play.
    return isPreview && shown ? shown : played;
  };
  const kv_GunManager* const manager = GunManager();
  const Customization* const looks = manager ? manager->Customization().Get() : nullptr;
  const auto* const set = looks ? looks->Sets.Find(looks->CurrentSetName()) : nullptr;
  if (!set) return choose(own.animController, own.animControllerPreviewUI);
  const int index = (*set)->AnimControllerGroup;
  // Outfits whose group has no entry for this gun, such as index -1, use the gun's own
  // controllers.
  const bool hasGroup = index >= 0 && index < static_cast<int>(animControllers.size());
  const GunAnimatorControllers& group = hasGroup ? animControllers[index] : own;
  return (*set)->IsFemaleGender ? choose(group.animControllerFemale, group.animControllerPreviewUIFemale)
                                : choose(group.animController, group.animControllerPreviewUI);
}

void kv_Gun::OnSkinChanged() {
  // Cleared first, so that no early return below leaves the prefix of the previous skin.
  skinPrefix.clear();
  const auto profile = Own::Profile();
  const auto weapon = profile ? profile->WeaponOf(GunID) : nullptr;
  const auto skin = weapon ? FindItem<SkinDataItem>(isAIGun ? AnySkin() : weapon->SkinUid) : nullptr;
  if (!skin) return;
  skinPrefix = skin->Prefix;
  const std::string type(EnumName(typeOfGun));
  bool found = false;
  for (const Hand hand : {Hand::Right, Hand::Left}) {
    // The operator |= doesn't stop at the first success, so the remaining parts get the skin too.
    for (const Ref<SceneObject>& part : PartsOf(hand)) found |= ChangeGunSkin(*part, skinPrefix, type);
  }
  // Guns without separate parts, or whose parts took no skin, are changed as a whole.
  if (!found) ChangeGunSkin(Owner(), skinPrefix, type);
}

// Bots use a random skin of their weapon.
std::string kv_Gun::AnySkin() const {
  const auto weapon = FindItem<GunInitSettings>(GunID);
  return weapon && !weapon->Skins.empty() ? Random::Shared().Pick(weapon->Skins) : "";
}

void kv_Gun::SetupFireSound(MorkinType kind) {
  if (kind == MorkinType::Male) FireSound = FireMSound;
  if (kind == MorkinType::Female) FireSound = FireFSound;
  if (kind == MorkinType::Monster1) FireSound = FireMonserSound;
}
std::shared_ptr<AudioClip> kv_Gun::GetFireSound() const {
  if (FireSound.empty()) return nullptr;
  return Random::Shared().Pick(FireSound);
}
// Varies the clip, spread and pitch so that repeated shots don't sound identical. The draws come
// from the shared random numbers, so changing their number or order also changes later draws.
void kv_Gun::PlayFireSound() {
  if (FireSound.empty() || !Source) return;
  Source->clip = GetFireSound();
  Source->spread = Random::Shared().Between(1.0f, 1.5f);
  Source->pitch = Random::Shared().Between(1.0f, 1.05f);
  Source->Play();
}

kv_GunManager* kv_Gun::GunManager() const {
  // Only a successful search is remembered. While there is no manager above the gun's avatar root,
  // each call searches again.
  if (!gunManager) gunManager = Owner().Root().GetBelow<kv_GunManager>(true);
  return gunManager.Get();
}
kv_PlayerMovement* kv_Gun::controller() const {
  return Owner().Root().Get<kv_PlayerMovement>();
}
kv_PlayerSync* kv_Gun::m_playersync() const {
  return Owner().Root().Get<kv_PlayerSync>();
}

// Searches from the root, so the gun must already be attached to its avatar. Outside a match,
// Cross stays unset.
void kv_Gun::WhenCreated() {
  const SceneObject& avatar = Owner().Root();
  m_mouse = avatar.GetBelow<kv_MouseLook>(true);
  SwayGun = avatar.GetBelow<kv_DelaySmooth>(true);
  Sync = Get<kv_SyncWeapon>();
  syncAI = avatar.Get<kv_AISync>();
  Source = Get<AudioSource>();
  if (const kv_GameManager* const match = kv_UtilityHelper::GetGameManager())
    Cross = match->Get<kv_Crosshair>();
}

void kv_Gun::WhenEnabled() {
  // The event only reports later changes, so the current skin is applied directly.
  OnSkinChanged();
  Customization::OnSkinChanged.Hear(this, &kv_Gun::OnSkinChanged);
  kv_EventHandler::OnKitAmmo.Hear(this, &kv_Gun::OnPickUpAmmo);
  kv_EventHandler::OnRoundEnd.Hear(this, &kv_Gun::OnRoundEnd);
  // PartsOf() has no parts for this hand, so this only plays the sound and resets the flags,
  // without showing any parts.
  EnableWeapon(Hand::Unknow);
}

// By now, the values from the catalogue are set: guns stay hidden from their setup until they are first
// drawn.
void kv_Gun::WhenStarted() {
  DefaultSpreat = baseSpread;
  DefaultMaxSpread = maxSpread;
  if (SwayGun) {
    DeafultSmoothSway_ = SwayGun->smooth;
    DefaultAmountSway = SwayGun->amount;
  }
  CanAim = true;
  HideFlashes();
}

void kv_Gun::WhenDisabled() {
  Rest();
}

void kv_Gun::EnableWeapon(Hand hand) {
  ActivateDoubleGun(hand, true);
  // After a stroke, the left hand isn't back in view yet, so the right one fires first.
  if (hand == Hand::Left) currentDoubleGunHelperId = 0;
  const bool isPlaying = AppController::Instance()->PlayerCamera();
  if (isPlaying && TakeSound && Source) Source->PlayOnce(TakeSound);
  CanFire = CanAim = true;
  if (localPlayer && Cross) Cross->movementScale = CrossHairScale;
}

void kv_Gun::DisableWeapon(Hand hand, bool hideDoubleGun) {
  if (hideDoubleGun) ActivateDoubleGun(hand, false);
  Rest();
  // This must follow Rest(): interrupting a reload sets both flags to true, and the gun could then
  // fire while it is put away.
  CanAim = CanFire = false;
}

void kv_Gun::BeforeMeleeAttack() {
  Rest();
  CanAim = CanFire = false;
}

// Ends whatever the gun is doing. If isReloading stayed set, reload() would refuse every later
// reload.
void kv_Gun::Rest() {
  StopReloading();
  isBursting = grenadeFired = alreadyKnife = isFiring = false;
  // This also ends a reload still waiting for its delay, which StopReloading() ignores because
  // isReloading isn't set yet.
  StopRoutines();
  // A stopped MuzzleFlash() routine can no longer switch off its flash and light, so this has to
  // come after StopRoutines().
  HideFlashes();
  if (!isAmed) return;
  isAmed = false;
  TakeStance();
}

void kv_Gun::HideFlashes() {
  const auto hide = [](const Ref<Renderer>& muzzle, const Ref<Light>& light) {
    if (muzzle) muzzle->Owner().SetActive(false);
    if (light) light->SetEnabled(false);
  };
  hide(muzzleFlash, lightFlash);
  // CheckGun() copies the flash of one hand only, so the other hand's may still be lit.
  for (const Ref<DoubleGunHelper>& hand : doubleGunHelpers) {
    if (hand) hide(hand->muzzleFlash, hand->lightFlash);
  }
}

// Leaves out missing parts, so callers can use each one without a test. For Unknow, the list is
// empty.
std::vector<Ref<SceneObject>> kv_Gun::PartsOf(Hand hand) const {
  std::vector<Ref<SceneObject>> parts;
  if (hand == Hand::Right) parts = {R_GunBody, R_GunBreechblock, R_GunMagazine};
  if (hand == Hand::Left) parts = {L_GunBody, L_GunBreechblock, L_GunMagazine};
  std::erase_if(parts, [](const Ref<SceneObject>& part) { return !part; });
  return parts;
}
void kv_Gun::ActivateDoubleGun(Hand hand, bool active) {
  for (const Ref<SceneObject>& part : PartsOf(hand)) part->SetActive(active);
}

// Makes the current half's points and flashes those of the gun, so the firing code needn't know
// about two halves. currentDoubleGunHelperId must be a valid index. If that entry is empty, the
// previous values stay.
void kv_Gun::CheckGun() {
  const Ref<DoubleGunHelper> hand = doubleGunHelpers[currentDoubleGunHelperId];
  if (!hand) return;
  muzzleFlash = hand->muzzleFlash;
  lightFlash = hand->lightFlash;
  muzzlePoint = hand->muzzlePoint;
  ejectPoint = hand->ejectPoint;
  mountPoint = hand->mountPoint;
}

/*
 * Builds a character's weapons from a catalogue and keeps one of them in the hands. LoadGuns()
 * fills allGuns; TakeCurrentWeapon() hides the gun drawn before and passes the next one to
 * TakeWeapon(), which attaches and shows it. The loadout's PrimaryWeaponID says what is in use,
 * while primaryGunId remembers what was drawn last. Stab() changes the first during an attack and
 * restores it, and EndActions() does so if the attack is cut short. WhenStarted() must have found
 * the animator and hands before a weapon can be drawn.
 */
#include "game/match/weapons/gun_manager.h"

#include "engine/animation/animator.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/player/player_settings.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/network_gun.h"
#include "game/match/weapons/trajectory_path.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/widgets/gameplay_timer.h"
#include "services/rooms/client.h"

using Hand = DoubleGunHelper::Hand;

namespace {

std::array<Ref<SceneObject>, 6> PartsOf(const kv_Gun& gun) {
  return {gun.R_GunBreechblock, gun.R_GunMagazine, gun.R_GunBody,
          gun.L_GunBreechblock, gun.L_GunMagazine, gun.L_GunBody};
}

// Returns the player's saved state of a weapon and creates it if necessary. The profile itself is
// changed: a new or completed state is appended to its list, so later calls find it there.
std::shared_ptr<WeaponState> StateOf(PlayerSettingsData& profile, const GunInitSettings& info) {
  auto state = profile.WeaponOf(info.GunID);
  if (state && !state->ItemID.empty()) return state;
  if (state) {
    // The state is appended again below, so it has to leave the list first, or it would be there
    // twice. The local pointer keeps it alive meanwhile.
    std::erase(profile.Weapons, state);
  } else {
    state = std::make_shared<WeaponState>();
    state->GunID = info.GunID;
  }
  state->ItemID = info.ItemID;
  return profile.Weapons.emplace_back(state);
}

}

// --- the weapons carried ---

kv_Gun* kv_GunManager::CurrentGun() const {
  return Gun(CurrentGunID());
}
int kv_GunManager::CurrentGunID() const {
  const auto loadout = CurrentLoadout();
  if (!loadout) return -1;
  const int id = loadout->PrimaryWeaponID;
  const bool isSubGun = id == loadout->Melee || id == loadout->Grenade;
  // A figure in a menu goes on showing its last gun when the loadout names the blade or grenade.
  // With PrimaryWeaponID 4, Melee 4 and primaryGunId 2, a preview gets 2 and an avatar in a match
  // gets 4.
  return isPreview && primaryGunId >= 0 && isSubGun ? primaryGunId : id;
}
void kv_GunManager::SetCurrentGunID(int id) {
  if (const auto loadout = CurrentLoadout()) loadout->PrimaryWeaponID = id;
}
kv_Gun* kv_GunManager::Gun(int id) const {
  const Ref<kv_Gun>* gun = allGuns.Find(id);
  return gun ? gun->Get() : nullptr;
}
std::shared_ptr<PlayerSettingsData::LoadoutData> kv_GunManager::CurrentLoadout() const {
  return worn ? worn : Own::Loadout();
}
bool kv_GunManager::HoldsGun() const {
  const kv_Gun* const gun = CurrentGun();
  return gun && !gun->Is(kv_Gun::weaponType::Knife) && CurrentGunID() != CurrentLoadout()->Grenade;
}
float kv_GunManager::KnifeSwitchTime() const {
  const kv_Gun* const gun = CurrentGun();
  // Half of the time between two strokes: a fireRate of 0.8 gives 0.4 seconds. The result depends
  // on the current gun, so Stab() makes the blade current before it asks.
  return gun ? gun->fireRate * 0.5f : SwichTime;
}
std::string kv_GunManager::GetSawSkinPrefix() const {
  const kv_Gun* const saw = Gun(useSaw);
  return saw ? saw->skinPrefix : "";
}
GamePlayHUDController* kv_GunManager::GameplayHUD() {
  if (!gameplayHUD && gameManager) {
    if (const auto* const menu = gameManager->Get<kv_RoomMenu>()) gameplayHUD = menu->GamePlayHUD;
  }
  return gameplayHUD.Get();
}

// Figures in menus can show any weapon.
bool kv_GunManager::HasInLoadout(int id) const {
  if (!gameManager) return true;
  const auto profile = Own::Profile();
  if (!profile) return false;
  return std::any_of(profile->Loadouts.begin(), profile->Loadouts.end(), [&](const auto& loadout) {
    return id == primaryGunId || id == loadout->PrimaryWeaponID || id == loadout->Melee ||
           id == loadout->Grenade;
  });
}

int kv_GunManager::CanUseSubGun(int id) const {
  const kv_Gun* const gun = !gunActivated || id == CurrentGunID() ? nullptr : Gun(id);
  if (!gun || !gun->Ready()) return -1;
  const kv_Gun* const current = CurrentGun();
  return current && current->inFrontOfTheWall ? -1 : id;
}

// --- creating weapons ---

bool kv_GunManager::LoadGuns() {
  std::vector<std::shared_ptr<GunInitSettings>> catalogue;
  // The packaged list is the fallback. If that is missing too, the method returns before anything
  // is removed, so the old weapons stay as they are.
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", catalogue)) {
    const auto packaged = WeaponFactory::GetGunSettings();
    if (!packaged) return false;
    catalogue = *packaged;
  }
  // This must precede the next two steps: it stops routines that still use the old guns, and it
  // writes primaryGunId back into the old loadout, which worn may replace.
  EndActions();
  RemoveGuns();
  if (!isPreview) worn = Own::Loadout();
  // Create them below an inactive object: otherwise, each one would play the sound of being drawn.
  SceneObject& rack = Owner().AddChild("Rack");
  rack.SetActive(false);
  const auto loadout = CurrentLoadout();
  for (const auto& info : catalogue) {
    const bool isForTutorial = isTutor && info->GunID == tutorGunID;
    // Grenades can be thrown although they aren't visible in menus.
    const bool isGrenade = loadout && info->GunID == loadout->Grenade;
    if (!info->Visible && !isGrenade && info->GunID != CurrentGunID()) continue;
    if (HasInLoadout(info->GunID) || isForTutorial) AddGun(*info, rack);
  }
  // The rack is empty by now, since AddGun() moves each weapon it creates below this object.
  Destroy(&rack);
  return true;
}

// The parts of the weapons are below the hands, so they must be destroyed separately.
void kv_GunManager::RemoveGuns() {
  for (kv_Gun* const gun : Owner().GetAllBelow<kv_Gun>(true)) {
    for (const Ref<SceneObject>& part : PartsOf(*gun)) {
      if (part) Destroy(part.Get());
    }
    gun->Owner().SetActive(false);
    Destroy(&gun->Owner());
  }
  allGuns = {};
  useSaw = -1;
}

std::shared_ptr<Template> kv_GunManager::ModelOf(int id) const {
  return WeaponFactory::GetGun(id);
}

void kv_GunManager::AddGun(const GunInitSettings& info, SceneObject& rack) {
  const auto model = ModelOf(info.GunID);
  const auto profile = Own::Profile();
  if (!model || !WeaponFactory::GunOf(info.GunID) || (!profile && !isPreview)) return;
  kv_Gun& gun = *Instantiate(*model, &rack).Get<kv_Gun>();
  // Switched off before it leaves the inactive rack, since otherwise the move would make it active
  // and play the sound.
  gun.Owner().SetActive(false);
  gun.Owner().SetParent(&Owner(), Keep::LocalPose);
  gun.m_enabled = gun.localPlayer = !isPreview;
  allGuns.Set(info.GunID, &gun);
  if (!profile) return;

  gun.SetUp(info, *StateOf(*profile, info), m_HeatAnimator, profile->Tournament.TournamentMode());
  if (!isPreview) gun.CalcMeleeSpeed();
  // Without rounds the training couldn't be finished: the player can't walk to a dropped magazine there.
  if (isTutor) gun.infinite = true;
  if (isTutor && info.GunID == tutorGunID) SetCurrentGunID(tutorGunID);
  const auto loadout = CurrentLoadout();
  if (isQUORL && loadout && loadout->Melee == info.GunID) ShowSaw(info.GunID);
}

// --- drawing a weapon ---

bool kv_GunManager::TakeCurrentWeapon() {
  if (allGuns.Empty() && !LoadGuns()) return false;
  const auto loadout = CurrentLoadout();
  if (loadout && isQUORL && useSaw >= 0 && useSaw != loadout->Melee) {
    HideGun(useSaw);
    ShowSaw(loadout->Melee);
  }
  const int id = CurrentGunID();
  kv_Gun* const gun = Gun(id);
  // The ID alone isn't enough: after a change of character it can be the same although the gun is
  // a new object. OnCharacterChanged() clears gunActivated so that it is drawn nevertheless.
  if (!gun || (primaryGunId == id && gunActivated)) return false;
  // primaryGunId still names the previous gun here; TakeWeapon() overwrites it at its end. The
  // test avoids the warning in SwitchGunParts() if that gun isn't carried any more.
  if (Gun(primaryGunId)) SwitchGunParts(primaryGunId, false);
  SwitchGunParts(id, true);
  TakeWeapon(*gun);
  return true;
}

void kv_GunManager::TellOthers(const kv_Gun& gun) {
  if (isPreview || isTutor || !Rooms::IsConnected()) return;
  Rooms::LocalPlayer()->SetProperties({{PropiertiesKeys::WeaponKey, gun.previewIcon},
                                       {PropiertiesKeys::WeaponLevelKey, gun.upgradeLevel},
                                       {PropiertiesKeys::WeaponRarityKey, gun.rarity}});
}

void kv_GunManager::TakeWeapon(kv_Gun& gun) {
  if (!m_HeatAnimator) return;
  TellOthers(gun);
  gunActivated = CanSwich = true;
  gun.m_enabled = !isPreview;
  if (const auto moves = gun.AnimController(isPreview)) {
    m_HeatAnimator->SetController(moves);
    m_HeatAnimator->Rebind();
    if (isPreview) MakePreview(gun);
    PutIntoHands(gun.Owner(), hands, hands.right);
  }
  gun.Owner().SetActive(true);
  DrawWithHands();
  SetupNetworkGun(gun);
  if (kv_Gun* const saw = Gun(useSaw)) SetupNetworkGun(*saw);
  primaryGunId = CurrentGunID();
}

void kv_GunManager::MakePreview(kv_Gun& gun) const {
  if (!lightProbesOff) return;
  for (Renderer* const renderer : gun.Owner().GetAllBelow<Renderer>(true)) renderer->lightProbes = false;
}

void kv_GunManager::DrawWithHands() const {
  for (Renderer* const part : animatorContainer->GetAllBelow<Renderer>(true))
    part->Owner().layer = animatorContainer->layer;
}

bool kv_GunManager::HideGun(int id) {
  kv_Gun* const gun = Gun(id);
  if (gun) gun->Owner().SetActive(false);
  return gun;
}

void kv_GunManager::SwitchGunParts(int id, bool active) {
  if (id < 0) return;
  kv_Gun* const gun = Gun(id);
  if (!gun) return Log::Warning("SwitchGunParts() can't find gunID = " + std::to_string(id) + " in allGuns");
  // Without a right body nothing is switched, not even the gun's own object. Otherwise the parts
  // need their own loop: they hang below the hands, where switching the gun's object doesn't reach
  // them.
  if (!gun->R_GunBody) return;
  for (const Ref<SceneObject>& part : PartsOf(*gun)) {
    if (part) part->SetActive(active);
  }
  gun->Owner().SetActive(active);
}

void kv_GunManager::ShowSaw(int id) {
  kv_Gun* const saw = Gun(id);
  if (!saw || !hands.left.body) return;
  PutIntoHands(saw->Owner(), hands, hands.left);
  saw->Owner().SetActive(true);
  // kv_Gun::EachFrame() returns at once for a disabled gun, so the blade is visible but doesn't
  // react to input until Stab() enables it.
  saw->m_enabled = false;
  useSaw = id;
  if (isPreview) MakePreview(*saw);
  DrawWithHands();
}

void kv_GunManager::SetupNetworkGun(kv_Gun& gun) {
  if (!playerSync) return;
  const GunHands& places = playerSync->hands;
  const GunHand& hand = gun.Is(kv_Gun::weaponType::Knife) ? places.left : places.right;
  const auto model = WeaponFactory::GetNetworkGun(gun.GunID);
  if (!hand.body || !model) return;
  const kv_NetworkGun* held = hand.body->GetBelow<kv_NetworkGun>(true);
  // Clears held in the same step, so that the next block creates the new replica. A replica of the
  // same gun is kept.
  if (held && !held->Is(gun.GunID)) DestroyNow(&std::exchange(held, nullptr)->Owner());
  if (!held) {
    SceneObject& replica = Instantiate(*model, hand.body.Get());
    replica.Get<kv_NetworkGun>()->SetGun(&gun);
    PutIntoHands(replica, places, hand);
  }
  playerSync->ChangeSkin(gun.skinPrefix, std::string(EnumName(gun.typeOfGun)));
  if (auto* const settings = playerSync->Get<kv_PlayerSettings>()) settings->HideBody();
}

// --- lifecycle and input ---

void kv_GunManager::WhenCreated() {
  // In a match, players keep the weapons with which they spawned, and the ammunition in them, no matter what
  // they buy during a pause. So only previews are updated.
  if (settingsStorage && isPreview) settingsStorage->OnDataLoaded.Add(this, &kv_GunManager::OnDataLoaded);
  playerControls = kv_UtilityHelper::PlayerControls();
  gameManager = kv_UtilityHelper::GetGameManager();
  isTutor = gameManager && gameManager->IsTutor;
}

void kv_GunManager::WhenEnabled() {
  if (customization) customization->OnCharacterChanged.Hear(this, &kv_GunManager::OnCharacterChanged);
  kv_EventHandler::OnShowPlayerWeapon.Hear(this, &kv_GunManager::OnShowPlayerWeapon);
  if (GamePlayHUDController* const hud = GameplayHUD())
    hud->GrenadeTimer->OnTimerTimeout.Hear(this, &kv_GunManager::OnGrenadeTimerTimeout);
}

void kv_GunManager::WhenDisabled() {
  EndActions();
}

// If a melee attack or a throw is interrupted, makes the previous gun the current one again.
void kv_GunManager::EndActions() {
  StopRoutines();
  // While CanSwich is false, the loadout names the blade or the grenade as current. If it stayed
  // so, the next TakeCurrentWeapon() would draw that instead of the gun.
  if (!CanSwich) {
    if (!isPreview && primaryGunId >= 0) SetCurrentGunID(primaryGunId);
    StopGrenadeTimer();
    if (trajectoryPath && trajectoryPath->ActiveAndEnabled()) trajectoryPath->Hide();
  }
  CanSwich = true;
  // A stopped routine doesn't reach its own last lines, so its flags are reset here.
  attackMelee = drawsBlade = grenadeWasThrown = grenadeTimeout = false;
}

void kv_GunManager::WhenStarted() {
  if (!animatorContainer) animatorContainer = &Owner();
  const auto& figures = animatorContainer->Children();
  // Takes the first figure that has an animator and whose name contains the character's name. If
  // none fits, the animator and hands keep their values.
  const auto shown = std::find_if(figures.begin(), figures.end(), [this](const SceneObject* figure) {
    return figure->name.find(curCharacterName) != std::string::npos && figure->GetBelow<Animator>(true);
  });
  if (shown == figures.end()) return;
  m_HeatAnimator = (*shown)->GetBelow<Animator>(true);
  hands = GunHands::Find(**shown, curCharacterName);
  DrawWithHands();  // needed for empty hands, too
}

void kv_GunManager::OnCharacterChanged(std::string characterName) {
  isQUORL = GunHands::AreSwapped(characterName);
  if (!Owner().Active()) return;
  curCharacterName = characterName;
  gunActivated = false;
  // Hands and animator come first, because AddGun() passes the animator to the guns and ShowSaw()
  // needs the left hand.
  WhenStarted();
  LoadGuns();
  if (!isTutor) TakeCurrentWeapon();
}

void kv_GunManager::OnDataLoaded(std::shared_ptr<PlayerSettingsData>) {
  LoadGuns();
  // TakeCurrentWeapon() would do nothing here if the ID is unchanged and gunActivated still set,
  // though LoadGuns() has replaced the object.
  OnShowPlayerWeapon();
}

void kv_GunManager::OnShowPlayerWeapon() {
  if (kv_Gun* const gun = CurrentGun()) TakeWeapon(*gun);
}

void kv_GunManager::EachFrame() {
  if (allGuns.Empty() || isPreview) return;
  // Stab() reads this in its loop. drawsBlade holds it true until the first stroke; afterwards
  // releasing the button ends the attack.
  attackMelee = drawsBlade || CrossPlatformInputManager::GetButton("AttackMelee");
  if (!CurrentLoadout()) return;
  // One frame starts at most one action here: the blade is considered if the grenade button wasn't
  // used.
  if (CanSwich && !HandleGrenadeButton()) HandleMeleeButton();
  HandleGrenadeRelease();
}

void kv_GunManager::HandleMeleeButton() {
  if (!CrossPlatformInputManager::GetButtonDown("AttackMelee")) return;
  const int melee = CanUseSubGun(CurrentLoadout()->Melee);
  if (melee >= 0) StartRoutine(Stab(CurrentGunID(), melee));
}

// --- melee attacks ---

Routine kv_GunManager::Stab(int currentId, int meleeId) {
  const Ref<kv_Gun> current = Gun(currentId), melee = Gun(meleeId);
  const Ref<Animator> own = melee->Owner().GetBelow<Animator>(true);
  const auto trigger = [&](const char* name) {
    for (const Ref<Animator>& animator : {m_HeatAnimator, own}) {
      if (animator) animator->SetTrigger(name);
    }
  };
  attackMelee = drawsBlade = melee->m_enabled = true;
  SetCurrentGunID(meleeId);
  CanSwich = false;
  const float switchTime = KnifeSwitchTime();  // the value for the blade, which is now the current gun
  for (const Ref<Animator>& animator : {m_HeatAnimator, own}) {
    if (!animator) continue;
    if (melee->meleeTypeID >= 0) animator->SetInt("MeleeType", melee->meleeTypeID);
    // The factor is meleeSpeed divided by the whole time between strokes, as switchTime is
    // normally half of it: with meleeSpeed 1.2 and a fireRate of 0.8, switchTime is 0.4 and the
    // factor 1.5. A time of zero is left out, as it would be the divisor.
    if (switchTime > 0) animator->SetFloat("MeleeSpeedCoefficient", melee->meleeSpeed / (2 * switchTime));
  }
  trigger("UseStab");
  if (current) current->DisableWeapon(Hand::Left, false);
  PutIntoHands(melee->Owner(), hands, hands.left);
  co_await NextFrame();

  SwitchGunParts(meleeId, true);
  if (current) current->ActivateDoubleGun(Hand::Left, false);
  co_await Seconds(switchTime);
  co_await NextFrame();

  // Knife_Fire() checks itself whether a stroke is due, so calling it in each frame of the loop
  // still keeps fireRate between strokes.
  melee->Knife_Fire();
  drawsBlade = false;
  while (attackMelee) {
    co_await NextFrame();
    melee->Knife_Fire();
  }
  trigger("FinishStab");
  co_await Seconds(switchTime);

  melee->DisableWeapon(Hand::Unknow, true);
  if (useSaw < 0) SwitchGunParts(meleeId, false);
  if (current) current->EnableWeapon(Hand::Left);
  // The loadout must name the gun again before CanSwich is true, because EndActions() no longer
  // restores it from then on.
  SetCurrentGunID(currentId);
  melee->m_enabled = false;
  CanSwich = true;
  if (current) current->CheckReloading();
}

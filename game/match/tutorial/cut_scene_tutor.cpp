#include "game/match/tutorial/cut_scene_tutor.h"

#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/picture/light.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/tutorial.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/camera_fade.h"
#include "game/match/event_handler.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/tutorial/tutorial_pointers.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun_manager.h"
#include "services/rooms/client.h"

namespace {

constexpr float kForever = std::numeric_limits<float>::infinity();
constexpr float kArrived = 1.3f;  // metres on the ground between the marker and the avatar: the ring's edge
// Degrees between the view's direction and the direction from the marker to the player.
constexpr float kFacing = 120;
constexpr Vec3 kOverTarget{0, 1.3f, 0};  // offset of the marks from their targets
constexpr Vec2 kBirdsDelay{0.1f, 0.3f};  // seconds
constexpr Vec4 kClothData{1, 1, 0.05f, 0.05f};
constexpr std::array kWalking{"Horizontal", "Vertical", "SuperRun"};

InputSettings& Choices() {
  return AppController::Instance()->Model()->InputSettings();
}

}

// --- the film ---

void CutScene_Tutor::WhenCreated() {
  Choices().SetIsTournament(false);
  StartRoutine(Fade(0, kForever, 0));
  roomMenu = gameManager->Get<kv_RoomMenu>();
  gameManager->SetBotCanSpawn(false);
  GUICamera->SetEnabled(false);
  // The ring appears later, so its lamp can't be part of the level's light map.
  Part_Source.BaseTargetGlow->SetActive(false);
  for (Light* lamp : Part_Source.BaseTargetGlow->GetAllBelow<Light>(true)) lamp->inLightMap = false;
  // Players with a mouse learn to aim and fire by themselves.
  Choices().tutorialAssists = CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch;
}

void CutScene_Tutor::WhenStarted() {
  KSZone->SetTutor(this);
  KSZone->OnStart();
  Part_Source.PlayerControlCamera->SetEnabled(false);
  Part_Source.GameAIM->SetActive(false);
  for (TouchButton* button : Part_Source.PlayerControlPanel->GetAllBelow<TouchButton>(true))
    PlayerControlButton.emplace_back(button);
  Part_Source.PlayerControlJoystick_Right->Owner().SetActive(false);
  LetWalk(false);
  PrepareCloth();
  StartRoutine(AfterStart(EndTimeIntroClip));
}

// Copies the cloth's mesh before changing it, since other objects may share it.
void CutScene_Tutor::PrepareCloth() const {
  const auto& cloth = Part_Source.BannetMesh;
  if (!cloth || !cloth->SharedMesh()) return;
  cloth->SetMesh(cloth->SharedMesh()->Copy());
  cloth->bonesPerVertex = 2;
  Part_Source.BannetTatoo->SetMeshRender(cloth.Get());
  Part_Source.BannetTatoo->DataVector = kClothData;
  Part_Source.BannetDecal->AddSkinnedMeshes(*cloth, Part_Source.BannetTatoo.Get(),
                                            cloth->SharedMesh()->VertexCount());
}

Routine CutScene_Tutor::AfterStart(float t) {
  co_await NextFrame();
  HideButtons();
  Part_Source.GameHUD_Weapons->SetActive(false);
  Part_Source.ResultPanel->SetActive(false);
  co_await Seconds(t);
  GUICamera->SetEnabled(true);
  Part_Source.PlayerControlCamera->SetEnabled(true);
}

void CutScene_Tutor::OnFinishIntro() {
  roomMenu->AllowSpawnPlayer = true;
  // Otherwise, players who skip the film early would have to wait for the match's countdowns.
  CrossPlatformInputManager::Touch().Tap("resume");
  GUICamera->SetEnabled(true);
  Part_Source.PlayerControlCamera->SetEnabled(true);
  KSZone->Owner().SetActive(false);
  StartRoutine(MusicSourcePlay(2));
  Part_Source.ShowDevice->SetActive(true);
  // Any key closes this page. The back key mustn't open the pause as well.
  roomMenu->GamePlayHUD->OnBackKeyEvent.Remove(roomMenu.Get(), &kv_RoomMenu::ShowPause);
}

Routine CutScene_Tutor::MusicSourcePlay(float t) {
  co_await Seconds(t);
  MusicSource->Play();
}

void CutScene_Tutor::WhenDestroyed() {
  for (const char* axis : kWalking) CrossPlatformInputManager::EnableEvent(axis);
  if (AppController::IsAlive()) Choices().tutorialAssists.reset();
}

// --- what the player does ---

void CutScene_Tutor::MoveHelp(bool shown) {
  if (_cutScenePart != CutScenePart::Part_2 && _cutScenePart != CutScenePart::Part_3)
    Part_Source.MoveHelp->SetActive(shown);
}

// The help isn't shown again after the first part: by then, the player knows how to look around.
void CutScene_Tutor::RotationHelp(bool shown) {
  if (_cutScenePart == CutScenePart::Part_0) Part_Source.RotationHelp->SetActive(shown);
  useRotation = true;
}

void CutScene_Tutor::HideDivice() {
  Part_Source.ShowDevice->SetActive(false);
}

// --- each frame ---

void CutScene_Tutor::EachFrame() {
  if (!FindAvatar() || KSZone->Owner().ActiveSelf()) return;
  switch (_cutScenePart) {
    case CutScenePart::Part_0:
      if (!std::exchange(Part_0, true)) StartRoutine(_part_0_start(0));
      break;
    case CutScenePart::Part_1:
      if (!std::exchange(Part_1, true)) StartRoutine(_part_1_start(0));
      FollowWalk();
      break;
    case CutScenePart::Part_2:
      if (!std::exchange(Part_2, true)) StartRoutine(_part_2_start(0));
      FollowShots();
      break;
    case CutScenePart::Part_3:
      if (!std::exchange(Part_3, true)) StartRoutine(_part_3_start(2.5f));
      break;
    case CutScenePart::Part_WeitPlayer:
      break;
  }
}

// Also finds the next avatar if the player has been killed by their own grenade. It appears at the start, so
// the player may walk again to get back to the targets.
bool CutScene_Tutor::FindAvatar() {
  if (m_movement) return true;
  const auto& avatar = gameManager->OurPlayer;
  if (avatar && AppController::Instance()->PlayerCamera()) m_movement = avatar->Get<kv_PlayerMovement>();
  if (!m_movement) return false;
  m_gunManager = m_movement->Owner().GetBelow<kv_GunManager>(true);
  if (m_gunManager && m_gunManager->animatorContainer)
    m_gunManager->animatorContainer->SetActive(false);  // otherwise, the hands would hold an invisible gun
  const auto sources = m_movement->Owner().GetAllBelow<AudioSource>(true);
  temp.assign(sources.begin(), sources.end());
  if (!part_0) SetVolume(0);
  if (part_2) LetWalk(true);
  _cutScenePart = _oldPart;
  return true;
}

void CutScene_Tutor::GiveGun() const {
  if (m_gunManager && m_gunManager->animatorContainer) m_gunManager->animatorContainer->SetActive(true);
  kv_EventHandler::ShowPlayerWeaponEvent();
  kv_EventHandler::UpdateSlotEvent("Grenade", -1);  // -1 hides the counters: grenades are unlimited here
}

void CutScene_Tutor::SetVolume(float volume) const {
  for (const auto& source : temp) {
    if (source) source->volume = volume;
  }
}

void CutScene_Tutor::FollowWalk() {
  Part_Source.MoveHelp->SetLocalScale(Vec3(Part_Source.target0->IsShown() ? 0 : 1));
  Vec3 way = Part0_Source.MoveTarget_01->Position() - m_movement->Owner().Position();
  way.y = 0;
  if (!part_1 || Length(way) >= kArrived) return;
  _cutScenePart = _oldPart = CutScenePart::Part_2;
}

void CutScene_Tutor::FollowShots() {
  if (Part_Source.Crosshair && Part_Source.Crosshair->Target()) {
    Part_Source.Crosshair = nullptr;
    if (Part_Source.LandingSpotScene) Part_Source.LandingSpotScene->Scare(kBirdsDelay.x, kBirdsDelay.y);
  }
  // A new avatar has no gun yet.
  if (part_2 && m_gunManager && !m_gunManager->GunActivated()) GiveGun();
  const auto& next = Part2_Source.target1 ? Part2_Source.target1 : Part2_Source.target2;
  if (part_2) Part_Source.target0->SwitchTarget(next.Get());  // shows the arrow if the target is out of view
  if (!next) _cutScenePart = CutScenePart::Part_3;
}

// --- the steps ---

bool CutScene_Tutor::FacesMarker() const {
  const Camera* view = AppController::Instance()->PlayerCamera();
  if (!view || !m_movement) return false;
  const Vec3 back = m_movement->Owner().Position() - Part0_Source.MoveTarget_01->Position();
  return Angle(view->Owner().Forward(), back) >= kFacing;
}

Routine CutScene_Tutor::_part_0_start(float t) {
  co_await Seconds(t);
  StartRoutine(Fade(0, 0, 1));
  co_await Until([this] {
    HideButtons();  // repeated in each frame, because the avatar's controls appear later
    return !Part_Source.ShowDevice->ActiveSelf();
  });
  Part_Source.BaseTargetGlow->SetPosition(Part0_Source.MoveTarget_01->Position());
  SetVolume(1);
  co_await Seconds(1);
  roomMenu->GamePlayHUD->OnBackKeyEvent.Add(roomMenu.Get(), &kv_RoomMenu::ShowPause);
  StartRoutine(TopHint(0, Part0_Source.CurTopHint));
  Part_Source.PlayerControlJoystick_Right->Owner().SetActive(true);
  Part_Source.RotationHelp->SetActive(true);
  co_await Seconds(1);
  Part_Source.target0->SwitchTarget(Part_Source.BaseTargetGlow.Get());
  co_await Until([this] { return useRotation && FacesMarker(); });
  co_await Seconds(0.5f);
  Part_Source.BaseTargetGlow->SetActive(true);
  LetWalk(true);
  Part_Source.GameAIM->SetActive(true);
  Part_Source.MoveHelp->SetActive(true);
  part_0 = true;
  co_await Seconds(0.5f);
  _cutScenePart = _oldPart = CutScenePart::Part_1;
}

Routine CutScene_Tutor::_part_1_start(float t) {
  Part_Source.RotationHelp->SetActive(false);
  Part_Source.BaseTargetGlow->SetActive(true);
  StartRoutine(TopHint(t, Part1_Source.CurTopHint));
  co_await Seconds(0.2f);
  Part_Source.target1->SwitchTarget(Part_Source.BaseTargetGlow.Get());
  part_1 = true;
}

Routine CutScene_Tutor::_part_2_start(float t) {
  LetWalk(false);  // immediately: a few steps further, a tree hides the targets
  Part_Source.MoveHelp->SetActive(false);
  Part_Source.target1->SwitchTarget(nullptr);
  Part_Source.target0->SwitchTarget(nullptr);
  co_await Seconds(t);
  Part_Source.BaseTargetGlow->SetActive(false);
  StartRoutine(TopHint(1, Part2_Source.CurTopHint));
  co_await Seconds(0.5f);
  Part_Source.GameHUD_Weapons->SetActive(true);
  GiveGun();
  co_await Seconds(0.5f);
  Part_Source.target1->SetOffset(kOverTarget);
  Part_Source.target2->SetOffset(kOverTarget);
  Part_Source.target1->SwitchTarget(Part2_Source.target1.Get());
  Part_Source.target2->SwitchTarget(Part2_Source.target2.Get());
  part_2 = true;
}

Routine CutScene_Tutor::_part_3_start(float t) {
  StartRoutine(TopHint(0, ""));
  Part_Source.Endscreen->SetActive(true);
  co_await Seconds(t);
  StartRoutine(Fade(1, kForever, 0));
  if (m_gunManager) m_gunManager->SetGunActivated(false);
  HideButtons();
  co_await Seconds(1.5f);
  Rooms::SetNickname(" ");  // makes the menu sign in again
  roomMenu->LeftOfRoom();
  Tutorial::SetDone();
  AnalyticsManager::Instance()->TrackTutorialComplete();
}

// --- the tools ---

// Waits a frame: FadeBlack is enabled after this component, and that would cancel the fade.
Routine CutScene_Tutor::Fade(float in, float hold, float out) {
  co_await NextFrame();
  Part_Source.FadeBlack->StartFade(in, hold, out);
}

// Changes the banner's text. An empty `hint` hides the banner.
Routine CutScene_Tutor::TopHint(float t, std::string hint) {
  WidgetAnimator& banner = *Part_Source.TopHint;
  if (!banner.Owner().ActiveSelf()) {
    banner.Owner().SetActive(true);
    Part_Source.TopHintText->SetLocalizationKey(hint);
    co_return;
  }
  co_await Seconds(t);
  banner.SetTrigger(hint.empty() ? "Ending" : "Switch");
  co_await Seconds(hint.empty() ? 1.5f : 0.4f);
  if (hint.empty()) {
    banner.Owner().SetActive(false);
  } else {
    Part_Source.TopHintText->SetLocalizationKey(hint);
  }
}

// Enables or disables walking, with the stick and with keys.
void CutScene_Tutor::LetWalk(bool can) const {
  Part_Source.PlayerControlJoystick_Left->Owner().SetActive(can);
  for (const char* axis : kWalking) {
    can ? CrossPlatformInputManager::EnableEvent(axis) : CrossPlatformInputManager::DisableEvent(axis);
  }
}

// Hides all touch buttons: the gun fires automatically, and the lessons don't need the others.
void CutScene_Tutor::HideButtons() const {
  for (const auto& button : PlayerControlButton) {
    if (button) button->Owner().SetActive(false);
  }
}

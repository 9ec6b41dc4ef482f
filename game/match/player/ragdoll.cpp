/*
 * Carries a death through to the respawn. RespawnAfter picks one of three courses: it cleans up at
 * once if the match is finished, leaves the kill camera running until the round ends in
 * GameMode::GV, or starts Wait, which leads to the pause panel. End removes the camera and this
 * object, and is reached from Wait as well as from OnRoundEnd. RespawnAfter also stores the push
 * that WhenStarted applies, so it has to run before the object starts.
 */
#include "game/match/player/ragdoll.h"

#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/kill_cam.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

void kv_Ragdoll::WhenCreated() {
  if (const kv_GameManager* const match = kv_UtilityHelper::GetGameManager())
    m_roomMenu = match->Get<kv_RoomMenu>();
}
void kv_Ragdoll::WhenEnabled() {
  kv_EventHandler::OnRoundEnd.Hear(this, &kv_Ragdoll::End);
}

// By now, the body has been moved to this object.
void kv_Ragdoll::WhenStarted() {
  // Collects the bodies only now because they have to be below this object to be found.
  std::vector<Ref<RigidBody>> bodies;
  for (RigidBody* const body : Owner().GetAllBelow<RigidBody>()) bodies.emplace_back(body);
  PushBodies(bodies, m_velocity * m_ForceFactor);
  for (SkinnedRenderer* const mesh : Owner().GetAllBelow<SkinnedRenderer>()) mesh->updatesOffScreen = true;
}

void kv_Ragdoll::End() {
  Destroy(KillCamera.Get());
  Destroy(&Owner());
}

void kv_Ragdoll::SeeOnFrom(const Camera& eyes) {
  KillCamera->SetPose(eyes.Owner().Position(), eyes.Owner().Rotation());
  KillCamera->Get<Camera>()->fieldOfView = eyes.fieldOfView;
}

void kv_Ragdoll::RespawnAfter(float seconds, const std::string& killer, const std::string& weapon, int rarity,
                              int level, Vec3 push) {
  // This test comes first because the event that would call End has already passed, so waiting for
  // it would leave the ragdoll in the scene.
  if (m_roomMenu && m_roomMenu->IsFinish) {  // OnRoundEnd was raised before this death
    m_roomMenu->Stop();
    m_roomMenu->GameManager()->RoomCameraActivated(true);
    return End();
  }
  // A null clock also stands for a missing menu, so the next condition can use m_roomMenu without
  // testing it again.
  const auto clock = m_roomMenu ? m_roomMenu->RoundTime() : nullptr;
  if (clock && m_roomMenu->GetGameMode() == GameMode::GV) {  // players watch the others until the round ends
    PlayerProperties::PostTime(Rooms::LocalPlayer(), clock->TimeSinceRoundStart());
    KillCamScript->SetEnabled(true);
    KillCamScript->Send_Target(killer, seconds, weapon, rarity, level, 0, 0, "", "", "");
    // No Wait is started here, so the ragdoll stays until OnRoundEnd calls End.
    return;
  }
  m_velocity = push;
  if (m_roomMenu) m_roomMenu->Stop();
  // A killer who isn't listed gives an empty table, which lets the same call serve both cases.
  const PlayerPtr player = m_roomMenu ? m_roomMenu->FindListed(killer) : nullptr;
  const Properties card = player ? player->Table() : Properties();
  const auto text = [&card](const char* key) { return Property<std::string>(card, key); };
  KillCamScript->SetEnabled(true);
  KillCamScript->Send_Target(
      killer, seconds, weapon, rarity, level, Property<std::int64_t>(card, PropiertiesKeys::RatingKey),
      Property<int>(card, PropiertiesKeys::LevelKey), text(PropiertiesKeys::KillSignKey),
      text(PropiertiesKeys::KillSignColorKey), text(PropiertiesKeys::AvatarUrlKey));
  StartRoutine(Wait(seconds));
}

// Ends early if the player opens the panel.
Routine kv_Ragdoll::Wait(float seconds) {
  if (m_roomMenu) {
    // Counts against a fixed end, so uneven frames add no error: with 5 seconds from time 100, the
    // end is 105, and at 102 RespawnIn is 3.
    const double end = Time::Now() + seconds;
    while (!Time::Reached(end) && !m_roomMenu->showMenu) {
      m_roomMenu->RespawnIn = static_cast<float>(end - Time::Now());
      co_await NextFrame();
    }
    // A closed panel means that the time ran out. If the player opened it himself, RespawnIn keeps
    // the remainder, and the panel can still make him wait for it.
    if (!m_roomMenu->showMenu) {
      m_roomMenu->RespawnIn = 0;
      m_roomMenu->ShowPause();
    }
  } else {
    co_await Seconds(seconds);
  }
  End();
}

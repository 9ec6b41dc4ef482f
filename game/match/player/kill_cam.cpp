#include "game/match/player/kill_cam.h"

#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/spectator.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

constexpr float kLookAroundEach = 0.5f;  // seconds between two updates of OtherList
constexpr float kBodyStays = 1.35f;      // seconds until a body has burnt away

bool IsAlive(const SceneObject& avatar) {
  const auto* health = avatar.Get<kv_PlayerDamageManager>();
  return !health || !health->IsDead();
}

}

void kv_KillCam::WhenCreated() {
  if (const auto* match = kv_UtilityHelper::GetGameManager()) roomMenu = match->Get<kv_RoomMenu>();
  isGV = roomMenu && roomMenu->GetGameMode() == GameMode::GV;
}

// By now, the ragdoll contains the body.
void kv_KillCam::WhenEnabled() {
  const SceneObject* const ragdoll = Owner().Parent();
  flight_.RiseFrom(ragdoll ? ragdoll->GetBelow<RigidBody>() : nullptr);
  diedAt_ = Time::Now();
  // Against monsters, players watch until the end of the match, but the ragdoll is destroyed earlier.
  if (isGV) Owner().SetParent(nullptr);

  if (!spectator && roomMenu) spectator = roomMenu->Spectator;
  if (spectator) spectator->View().OnBtnSwitchClickEvent.Hear(this, &kv_KillCam::FollowNext);
  kv_EventHandler::OnRoundEnd.Hear(this, &kv_KillCam::End);
  StartTimer("LookAround", kLookAroundEach, kLookAroundEach, &kv_KillCam::LookAround);
}

// Players who aren't in play see the arena from above.
void kv_KillCam::WhenDisabled() {
  StopTimer("LookAround");
  if (spectator) spectator->Hide();
  if (auto* const camera = Get<Camera>()) camera->SetEnabled(false);
  const auto match = roomMenu ? roomMenu->GameManager() : nullptr;
  const bool isInPlay = match && match->OurPlayer && IsAlive(*match->OurPlayer);
  if (match && !isInPlay) match->RoomCameraActivated(true);
}

void kv_KillCam::ShowOverview() {
  auto& camera = *Get<Camera>();
  if (!roomMenu || !camera.Enabled()) return;
  camera.SetEnabled(false);
  roomMenu->GameManager()->RoomCameraActivated(true);
}

void kv_KillCam::End() {
  Destroy(&Owner());
}

void kv_KillCam::Send_Target(const std::string& t_target, float t_time, const std::string& weapon,
                             int weaponRarity, int weaponLevel, std::int64_t killerRating, int killerLevel,
                             const std::string& killSign, const std::string& killSignColor,
                             const std::string& avatarUrl) {
  Follow = Killer = t_target;
  Weapon = weapon;
  RenewList();
  if (isGV && OtherList.empty() && roomMenu->RoundTime()) {
    StopTimer("LookAround");
    ShowOverview();  // or this camera would flash up for a single frame
    return roomMenu->RoundTime()->FinishRoundNow();
  }
  const auto killer = std::ranges::find(OtherList, Killer, [](const auto& other) { return other->name; });
  if (killer != OtherList.end()) {
    CurrentOther = static_cast<int>(killer - OtherList.begin());
    watched_ = *killer;
  } else if (CurrentOther < std::ssize(OtherList)) {
    Follow = OtherList[CurrentOther]->name;
    if (isGV) watched_ = OtherList[CurrentOther];
  }
  if (!spectator) return;
  if (isGV) {
    spectator->ShowSwitchButton(OtherList.size() > 1);
    spectator->Show(t_time, false);
    spectator->ChangeFollowInfo(Follow);
  } else {
    spectator->Show(Killer, Weapon, weaponRarity, weaponLevel, t_time, killerRating, killerLevel, killSign,
                    killSignColor, avatarUrl);
  }
}

// Monsters can't be watched.
void kv_KillCam::RenewList() {
  OtherList.clear();
  for (const char* tag : {"AI", "Enemy"}) {
    if (isGV && tag == std::string_view("AI")) continue;
    for (SceneObject* const other : FindAllByTag(tag)) {
      if (IsAlive(*other)) OtherList.emplace_back(other);
    }
  }
}

void kv_KillCam::LookAround() {
  RenewList();
  if (!isGV) return;
  if (!Rooms::InRoom()) return End();
  if (OtherList.empty()) {
    StopTimer("LookAround");
    if (roomMenu->RoundTime()) roomMenu->RoundTime()->FinishRoundNow();
    return;
  }
  if (spectator) spectator->ShowSwitchButton(OtherList.size() > 1);
  const auto same = std::ranges::find(OtherList, watched_);
  if (same == OtherList.end()) return Watch(CurrentOther);
  CurrentOther = static_cast<int>(same - OtherList.begin());
}

void kv_KillCam::FollowNext() {
  RenewList();
  if (isGV && !OtherList.empty()) Watch(CurrentOther + 1);
}

void kv_KillCam::Watch(int index) {
  CurrentOther = index % static_cast<int>(OtherList.size());
  watched_ = OtherList[CurrentOther];
  Follow = watched_->name;
  if (spectator) spectator->ChangeFollowInfo(Follow);
}

// Returns the player to show. Null: a dead body, first of all the player's own.
SceneObject* kv_KillCam::Subject() const {
  const bool isWithBody = Time::Now() - diedAt_ < kBodyStays;
  return isWithBody || !watched_ || !IsAlive(*watched_) ? nullptr : watched_.Get();
}

// If the watched player dies, the camera shows their body. The dead player's own has burnt away by then.
// After that, there is only bare ground left to see, so show the arena instead; but against monsters,
// LookAround() soon finds another survivor.
void kv_KillCam::AfterFrame() {
  SceneObject* const subject = Subject();
  if (!subject && !isGV && flight_.SecondsOverBody() > kBodyStays) return ShowOverview();
  flight_.Follow(subject);
}

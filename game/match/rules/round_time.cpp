#include "game/match/rules/round_time.h"

#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/event_handler.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/last_match.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

using Keys = PropiertiesKeys;

constexpr int kMinute = 60;
constexpr int kUsualRound = 600;         // seconds, if the room doesn't define a length
constexpr int kTutorialRound = 2592000;  // seconds: a month
constexpr int kTournamentOpen = 20;      // seconds during which others may join
constexpr int kMonstersOpen = 30;        // seconds; the same for matches against monsters
// Seconds after loading the scene during which an expired clock doesn't end the match.
constexpr double kSceneIsYoung = 10;
// Seconds between the end of the time and the result. The last points arrive meanwhile, so that all games see
// the same winner.
constexpr float kLastPointsArrive = 0.5f;
// Seconds that bots remain after the end, because other games' clocks may be late and still list them.
constexpr float kBotsStay = 1;

bool IsFromSquad(const PlayerPtr& player) {
  return Property<bool>(player->Table(), Keys::JoinedFromLobbyKey);
}

void CreateTutorialRoom() {
  Rooms::SetNickname("Player 1");
  const std::string& scene = Scenes::Active().name;
  RoomOptions options;
  options.maximum = 3;
  options.properties = {{Keys::TimeRoomKey, kTutorialRound},
                        {Keys::GameModeKey, std::string(EnumName(GameMode::FFA))},
                        {Keys::SceneNameKey, scene},
                        {Keys::CustomSceneName, scene},
                        {Keys::FirstBlood, 0},
                        {Keys::RoomClosed, false},
                        {Keys::MasterLevel, 0},
                        {Keys::Tournament, false},
                        {Keys::Waiting, false},
                        {Keys::MatchLobby, false}};
  for (const auto& [key, value] : options.properties) options.lobbyKeys.push_back(key);
  Rooms::Create(scene, options);
}

int DurationOfRound() {
  const RoomInfo* room = Rooms::Room();
  const int seconds = room ? Property<int>(room->properties, Keys::TimeRoomKey) : 0;
  return seconds > 0 ? seconds : kUsualRound;
}

}

void kv_RoundTime::WhenCreated() {
  GM = Get<kv_GameManager>();
  RoomMenu = Get<kv_RoomMenu>();
  Rooms::SetOffline(GM->IsTutor);
  if (Rooms::IsOffline()) CreateTutorialRoom();
  // The connection was lost while this scene was loading. The menu that handles this was already destroyed,
  // so load it again.
  if (!kv_PhotonHelper::isConnected()) {
    LastMatch::IsDisconnected = true;
    return Scenes::Load(0);
  }

  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabStore().match = this;
  const auto profile = backend.PlayerSettings();
  if (profile && profile->Tournament.TournamentMode()) {
    closeRoomTime = kTournamentOpen;
    EnterTournament();
  } else if (RoomMenu->GetGameMode() == GameMode::GV) {
    closeRoomTime = kMonstersOpen;
  }
  CurrentTime = static_cast<float>(RoundDuration = DurationOfRound());
  backend.PlayFabGameService().OnLeaderboardListLoaded.Add(this, &kv_RoundTime::OnLeaderboardListLoaded);
}

void kv_RoundTime::WhenDestroyed() {
  if (PlayFabManager::IsAlive())
    PlayFabManager::Instance()->PlayFabGameService().OnLeaderboardListLoaded.Remove(
        this, &kv_RoundTime::OnLeaderboardListLoaded);
}

// --- the start ---

void kv_RoundTime::SetReady(bool value) {
  ready = value;
  if (ready) Refresh();
}

// Uses the start time stored in the room, if there is one: it also applies to a new master.
void kv_RoundTime::Refresh() {
  if (!Rooms::InRoom()) {
    if (Rooms::IsConnected()) Rooms::Disconnect();
    return;
  }
  const float start = Property<float>(Rooms::Room()->properties, Keys::StartTimeRoomKey);
  if (start > 0) {
    m_Reference = start;
  } else if (Rooms::IsMaster()) {
    StartRound();
  }
}

void kv_RoundTime::StartRound() {
  m_Reference = static_cast<float>(Rooms::Time());
  Rooms::SetRoomProperties({{Keys::StartTimeRoomKey, m_Reference}});
  if (roomClosed || Rooms::IsOffline()) return;
  roomClosed = PlayFabManager::Instance()->InTraining(RoomMenu->GetGameMode());
  // The hint is about bots, so it isn't shown in matches against monsters.
  showTrainingMatchHintNeeded = roomClosed && RoomMenu->GetGameMode() != GameMode::GV;
  Rooms::SetRoomProperties({{Keys::RoomClosed, roomClosed}});
}

void kv_RoundTime::TryToShowTrainingMatchHint() {
  if (std::exchange(showTrainingMatchHintNeeded, false) && trainingMatchHint)
    trainingMatchHint->SetActive(true);
}

// --- the clock ---

void kv_RoundTime::EachPhysicsStep() {
  if (!ready || RoomMenu->IsFinish) return;
  const bool isKnown = m_Reference > 0;
  const float passed = static_cast<float>(Rooms::Time()) - m_Reference;
  const float left = static_cast<float>(RoundDuration) - passed;
  const bool isOver = isKnown && left <= 0 && Time::SinceLoad() > kSceneIsYoung;
  const float wait = Rooms::Players().size() > 1 ? kLastPointsArrive : 0;
  awaitsLastPoints = isOver && !finishNow && left > -wait;
  if (awaitsLastPoints) {
    CurrentTime = 0;
  } else if (finishNow || isOver) {
    FinishRound();
  } else if (isKnown && left > 0) {
    CurrentTime = left;
    timeSinceRoundStart = passed;
  } else {
    Refresh();
  }
}

void kv_RoundTime::EachFrame() {
  const int left = static_cast<int>(std::ceil(CurrentTime));
  if (std::exchange(lastSeconds, left) == left) return;
  TellTime(left);
  if (!roomClosed && IsTimeToClose()) CloseRoom();
}

// Against monsters, shows how long the players have survived.
void kv_RoundTime::TellTime(int secondsLeft) const {
  const int told =
      RoomMenu->GetGameMode() == GameMode::GV ? static_cast<int>(timeSinceRoundStart) : secondsLeft;
  kv_EventHandler::OnRoundTimeEvent(kv_UtilityHelper::GetTimeFormat(
      static_cast<float>(told / kMinute % kMinute), static_cast<float>(told % kMinute)));
}

bool kv_RoundTime::IsTimeToClose() const {
  if (CurrentTime <= static_cast<float>(RoundDuration - closeRoomTime)) return true;
  const RoomInfo* room = Rooms::Room();
  return room && RoomMenu->GetGameMode() == GameMode::GV &&
         std::ssize(Rooms::Players()) + std::ssize(GM->PlayersLeft) >= room->maximum;
}

// A squad's room may close before its match starts. With MatchLobby, it would count as gathering again.
void kv_RoundTime::CloseRoom() {
  if (!Rooms::IsMaster()) return;
  roomClosed = true;
  Rooms::SetRoomProperties({{Keys::RoomClosed, true}, {Keys::MatchLobby, false}});
}

// --- the end ---

void kv_RoundTime::FinishRound() {
  RoomMenu->IsFinish = true;
  CurrentTime = 0;
  if (RoomMenu->GetGameMode() != GameMode::GV) {
    if (TreesController::IsAlive()) TreesController::Instance()->DisableAllTrees();
    StartTimer("ForbidBots", kBotsStay, 0, &kv_RoundTime::ForbidBots);
  }
  ShowHUD();
  TrackKindOfMatch();
  SaveStatistics();
  Own::Store().match = nullptr;
  kv_EventHandler::OnRoundEndEvent();
}

void kv_RoundTime::ForbidBots() {
  GM->SetBotCanSpawn(false);
}

void kv_RoundTime::ShowHUD() {
  if (RoomMenu->PausePanel) RoomMenu->PausePanel->Owner().SetActive(false);
  if (RoomMenu->GamePlayHUD) RoomMenu->GamePlayHUD->Owner().SetActive(true);
}

// Only the master reports it, on behalf of all players.
void kv_RoundTime::TrackKindOfMatch() const {
  auto& analytics = *AnalyticsManager::Instance();
  const bool monsters = RoomMenu->GetGameMode() == GameMode::GV;
  if (monsters)
    analytics.SetLaunchMorkinModeCountForPromoIap(analytics.LaunchMorkinModeCountForPromoIap() + 1);
  if (!Rooms::IsMaster()) return;

  const auto& players = Rooms::Players();
  const bool withFriends =
      std::ranges::count_if(players, IsFromSquad) + std::ranges::count_if(GM->PlayersLeft, IsFromSquad) > 1;
  if (!monsters) {
    analytics.TrackAllPlayersBattle();
    if (players.size() > 1) analytics.TrackRealPlayersBattle();
    if (withFriends) analytics.TrackFriendsMatch();
  } else if (players.size() == 1) {
    if (withFriends) {
      analytics.TrackMorkinFriendsMatchCoope();
    } else if (GM->PlayersLeft.empty()) {
      analytics.TrackMorkinMatchAlone();
    } else {
      analytics.TrackMorkinMatchCoope();
    }
  }
}

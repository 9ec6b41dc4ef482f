// From a wish to play to the scene of a room.
#include "engine/base/random.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "game/backend/account/own.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/screens/splash.h"
#include "game/framework/services/localization.h"
#include "game/hub/main_scene_connection.h"
#include "game/match/player_properties.h"
#include "game/menu/squad/match_lobby.h"
#include "game/tournament/game_mode_popup.h"
#include "game/tournament/tournament_popups.h"
#include "services/rooms/client.h"

namespace {

using Keys = PropiertiesKeys;

constexpr const char* kMapForTests = "TEST";
constexpr int kWinsForTeams = 3;  // before them a quick battle is always free for all
constexpr int kLongRound = 3600;  // seconds; the monster mode ends by itself
constexpr int kSeats = 8, kMonsterSeats = 4;
constexpr float kLongestWithoutLevel = 15;  // seconds in another's room
constexpr const char* kWithoutLevel = "WithoutLevel";

int Wins() {
  return PlayFabManager::Instance()->GetStatistics("NumOfWins");
}

// Nobody else may write what the lobby shows. The first blood is whoever's it is.
std::vector<std::string> KeysOfMaster(const Properties& room) {
  std::vector<std::string> keys{Keys::StartTimeRoomKey};
  for (const auto& [key, value] : room) {
    if (key != Keys::FirstBlood) keys.push_back(key);
  }
  return keys;
}

}

// --- what the player asks for ---

void MainSceneConnection::BattleNow() {
  if (enterMatch) return;
  std::vector<int> maps;
  for (int number = 1; number <= std::ssize(m_scenes); ++number) {
    if (m_scenes[number - 1].m_name != kMapForTests) maps.push_back(number);
  }
  if (maps.empty()) return Log::Warning("BattleNow() there is no map.");
  const int mapNumber = Random::Shared().Pick(maps);
  const bool teams = Random::Shared().Below(0, 2) == 1 && Wins() >= kWinsForTeams;
  const GameMode mode = teams ? GameMode::TDM : GameMode::FFA;

  if (!gameOnManager || !Own::IsInTournament()) {
    CheckRoom(mapNumber, false, mode, false);
  } else if (!ShowTournamentPopup()) {
    EnterTournamentMatch(mapNumber, mode);
  }
}

// Whether something has to be said before the match; a popup that the menu lacks says nothing.
bool MainSceneConnection::ShowTournamentPopup() {
  const auto know = [this](auto& popup) {
    popup.photonConnection = this;
    if constexpr (requires { popup.gameOnManager; }) popup.gameOnManager = gameOnManager;
  };
  const auto& tournament = gameOnManager->currentTournamentInfo;
  if (!tournament) return ShowPopup<PopupGameModeView>(know), true;  // the way back into the career
  if (tournament->IsOver()) return ShowPopup<PopupTournamentFinishedView>(know);
  if (tournament->IsTooLate()) return ShowPopup<PopupTournamentExpiredView>(know);
  return Settings::GetInt("showTournamentControlsInfo", 1) >= 1 &&
         ShowPopup<PopupTournamentControlsView>(know);
}

// Nobody goes shopping meanwhile: the match would take him away from a purchase.
void MainSceneConnection::WaitForEntry(bool waits) {
  enterMatch = waits;
  ShowPending(waits);
}

void MainSceneConnection::EnterTournamentMatch(int mapNumber, GameMode mode) {
  WaitForEntry(true);
  const auto entered = [this, mapNumber, mode = CheckGameModeForTournament(mode)] {
    WaitForEntry(false);
    CheckRoom(mapNumber, false, mode, false);
  };
  const auto refused = [this] {
    WaitForEntry(false);
    Log::Warning("BattleNow() cannot enter the match.");
    PlatformUtil::ShowAlert("", Localization::GetValue(LocalizationServiceKeys::alertInternetErrorText, {}));
  };
  gameOnManager->EnterMatch(IfAlive(this, entered), IfAlive(this, refused));
}

// It is entered like the first one. When the menu opens without knowing how the tournament stands, he stays
// there: nothing takes him away later.
Routine MainSceneConnection::NextTournamentMatch() {
  co_await Until([this] { return Rooms::InLobby() && !gameOnManager->StartGameOn() && !IsLoaderShown(); });
  if (gameOnManager->currentTournamentInfo) BattleNow();
}

GameMode MainSceneConnection::CheckGameModeForTournament(GameMode mode) const {
  const auto& metadata = gameOnManager->currentTournamentInfo->metadata;
  return metadata ? EnumFrom<GameMode>(metadata->gameMode).value_or(mode) : mode;
}

// In a tournament he would wait for others in vain, and what monsters bring would count in it.
void MainSceneConnection::OwnGame(int mapNumber, GameMode mode) {
  if (mode == GameMode::GV && PlaysOnlyWithOthers())
    return PlatformUtil::ShowAlert("", Localization::GetValue("cup_no_monsters", {}));
  CheckRoom(mapNumber, true, mode, false);
}

void MainSceneConnection::MatchLobbyJoin() {
  CheckRoom(currentMatchId, false, currentGameMode, true);
}

void MainSceneConnection::CheckRoom(int mapNumber, bool ownGame, GameMode mode, bool matchLobby) {
  if (!Rooms::InLobby()) {
    if (Rooms::InRoom()) Rooms::Leave();
    CheckConnection(false);
    return;
  }
  RoomIsCheking = true;
  currentMatchId = mapNumber;
  wasOwnGame = ownGame;
  currentGameMode = mode;
  StartRoutine(JoinOrCreateRoom(matchLobby));
}

bool MainSceneConnection::RepeatRequest() {
  if (nextMatchId < 1) return false;
  CheckRoom(nextMatchId, wasOwnGame, currentGameMode, false);
  return true;
}

bool MainSceneConnection::SetRoundTime(int seconds) {
  if (r_Time < 0 || r_Time >= std::ssize(RoomTime)) return false;
  RoomTime[r_Time] = seconds;
  return true;
}

void MainSceneConnection::LoadTutor() {
  ShowLoading(1);
  LeaveMenu([] {
    if (Rooms::IsConnected()) Rooms::Disconnect();
    Scenes::Load(SplashController::TutorSceneName);
  });
}

void MainSceneConnection::LoadOldRoom() {
  Scenes::Load("MainScene_QRTX");
}

// --- the search ---

Routine MainSceneConnection::JoinOrCreateRoom(bool matchLobby) {
  co_await NextFrame();
  if (!Rooms::InLobby()) co_return;  // whatever has taken him out of it leads on
  if (matchLobby) {
    JoinMatchLobby();
  } else if (std::exchange(wantsOwnRoom, false)) {
    CreateRoom(NewRoomName(), false);
  } else if (SquadGathersFirst()) {
    GatherSquad();
  } else if (const RoomInfo* room = FindRoom()) {
    JoinRoom(*room);
  } else if (PlaysOnlyWithOthers()) {
    CreateSharedRoom();
  } else {
    CreateRoom(NewRoomName(), false);
  }
}

// No bots come into a cup's match on a server.
bool MainSceneConnection::PlaysOnlyWithOthers() {
  return Own::IsInTournament() && Rooms::OthersCanCome();
}

// Whoever else asks in this moment makes the same one, and so comes into it. Who chooses a map looks for its
// number.
void MainSceneConnection::CreateSharedRoom() {
  const std::string prefix = Format(RoomNamePrefix, wasOwnGame ? ToText(currentMatchId) : "Cup") + "_";
  int number = 1;
  while (std::ranges::count(Rooms::List(), prefix + ToText(number), &RoomInfo::name)) ++number;
  if (CreateRoom(prefix + ToText(number), false)) AskAgainForOwnRoom();
}

std::string MainSceneConnection::NewRoomName() const {
  const int number = Random::Shared().Below(1, std::numeric_limits<int>::max());
  return Format(RoomNamePrefix, currentMatchId) + "_" + std::to_string(number);
}

// The nearest to the player's level of those that he may join.
const RoomInfo* MainSceneConnection::FindRoom() const {
  const auto profile = Own::Profile();
  const std::int64_t level = profile ? profile->Progress.CurrentLevel : 0;
  const auto distance = [level](const RoomInfo& room) {
    const std::int64_t ofMaster = Property<int>(room.properties, Keys::MasterLevel);
    return std::abs(std::abs(ofMaster) - level);
  };
  const std::string map = wasOwnGame ? ToText(currentMatchId) + "_" : "";  // a quick battle takes any
  const std::string name = Format(RoomNamePrefix, map);
  const RoomInfo* nearest = nullptr;
  for (const RoomInfo& room : Rooms::List()) {
    const bool fits = room.players < room.maximum && room.name.find(name) != room.name.npos && MayJoin(room);
    if (fits && (!nearest || distance(room) < distance(*nearest))) nearest = &room;
  }
  return nearest;
}

bool MainSceneConnection::MayJoin(const RoomInfo& room) const {
  if (Property<bool>(room.properties, Keys::RoomClosed)) return false;
  const auto profile = Own::Profile();
  const Value* tournament = room.properties.Find(Keys::Tournament);
  if (tournament && (!profile || *tournament != Value(Own::IsInTournament()))) return false;
  if (const Value* mode = room.properties.Find(Keys::GameModeKey)) {
    const bool isWanted = wasOwnGame ? *mode == Value(std::string(EnumName(currentGameMode)))
                                     : *mode != Value(std::string(EnumName(GameMode::GV)));
    if (!isWanted) return false;
  }
  return !PlayFabManager::Instance()->InTraining();
}

void MainSceneConnection::JoinRoom(const RoomInfo& room) {
  ShowLoading(GetMatchId(room));
  LeaveMenu([this, name = room.name] {
    if (!Rooms::Join(name)) return HideLoading();  // he has lost his line, and been told
    AskAgainForOwnRoom();
  });
}

// Back in the lobby, because the other one has ended or filled up meanwhile.
void MainSceneConnection::AskAgainForOwnRoom() {
  nextMatchId = currentMatchId;
  wantsOwnRoom = true;
}

bool MainSceneConnection::CreateRoom(const std::string& roomName, bool matchLobby) {
  const bool hasMap = currentMatchId >= 1 && currentMatchId <= std::ssize(m_scenes);
  if (hasMap && !matchLobby && !LoadingPrefab->ActiveSelf()) ShowLoading(currentMatchId);

  if (hasMap) {
    RoomOptions options;
    options.maximum = currentGameMode == GameMode::GV ? kMonsterSeats : kSeats;
    options.properties = NewRoomProperties(matchLobby);
    options.lobbyKeys = KeysOfMaster(options.properties);
    if (Rooms::Create(roomName, options)) return true;
  }
  Log::Warning(Format("CreateRoom() cannot create a room for map {0}", currentMatchId));
  RoomIsCheking = false;
  HideLoading();
  return false;
}

Properties MainSceneConnection::NewRoomProperties(bool matchLobby) const {
  const AllScenes& map = m_scenes[currentMatchId - 1];
  const auto profile = Own::Profile();
  return {{Keys::TimeRoomKey, currentGameMode == GameMode::GV ? kLongRound : RoomTime.at(r_Time)},
          {Keys::GameModeKey, std::string(EnumName(currentGameMode))},
          {Keys::SceneNameKey, map.m_SceneName},
          {Keys::CustomSceneName, map.m_name},
          {Keys::FirstBlood, 0},
          {Keys::RoomClosed, matchLobby || PlayFabManager::Instance()->InTraining()},
          {Keys::MasterLevel, profile ? profile->Progress.CurrentLevel : 0},
          {Keys::Tournament, Own::IsInTournament()},
          {Keys::Waiting, true},
          {Keys::MatchLobby, matchLobby}};
}

int MainSceneConnection::GetMatchId(const RoomInfo& room) const {
  const auto scene = Property<std::string>(room.properties, Keys::SceneNameKey);
  const auto map = std::ranges::find(m_scenes, scene, &AllScenes::m_SceneName);
  return map == m_scenes.end() ? 1 : static_cast<int>(map - m_scenes.begin()) + 1;
}

// --- in the room ---

// The others follow the master into the scene.
void MainSceneConnection::OnCreatedRoom() {
  const RoomInfo* room = Rooms::Room();
  // The squad's page opens with the service's answer.
  if (room && IsSquadGathering(room->properties)) return ShowPending(!OpenMatchLobby());
  LeaveMenu([this] {
    RoomIsCheking = false;
    if (!Rooms::InRoom()) return HideLoading();
    Rooms::LoadLevel(m_scenes[GetMatchId(*Rooms::Room()) - 1].m_SceneName);
  });
}

void MainSceneConnection::WhenRoomJoined() {
  SetPlayerLastRoomName();
  nextMatchId = 0;
  wantsOwnRoom = false;
  // Everybody has left it, and with them went what was to be played.
  if (Rooms::IsMaster() && Rooms::Room()->properties.Empty()) {
    nextMatchId = currentMatchId;
    Rooms::Leave();
  }
  if (Rooms::IsMaster() || OpenMatchLobby()) return;
  ShowLoading(GetMatchId(*Rooms::Room()));  // which map he plays is another's choice
  StartTimer(kWithoutLevel, kLongestWithoutLevel, 0, &MainSceneConnection::LeaveIdleMaster);
}

void MainSceneConnection::WhenRoomLeft() {
  StopTimer(kWithoutLevel);
}

// The master has gone before the match began: the next one starts it, so whoever is left stays together.
void MainSceneConnection::WhenMasterSwitched(const PlayerPtr&) {
  if (Rooms::IsMaster() && !OpenMatchLobby()) OnCreatedRoom();
}

// He never starts the match: the same one begins in a room of one's own.
void MainSceneConnection::LeaveIdleMaster() {
  if (Rooms::IsMaster()) return;
  RememberMatch();
  AskAgainForOwnRoom();
  Rooms::Leave();
}

// The room's, which another one may have chosen: "Next match" repeats it.
void MainSceneConnection::RememberMatch() {
  if (!Rooms::InRoom()) return;
  const RoomInfo& room = *Rooms::Room();
  currentMatchId = GetMatchId(room);
  currentGameMode = Property<GameMode>(room.properties, Keys::GameModeKey, currentGameMode);
  wasOwnGame |= currentGameMode == GameMode::GV;  // no quick battle leads there
}

void MainSceneConnection::SetPlayerLastRoomName() {
  if (Rooms::InRoom()) Own::Login().SetPlayerLastRoomName(Rooms::Room()->name);
}

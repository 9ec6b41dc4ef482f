// Finds or creates a room for the match that the player wants, and loads its scene.
#include "engine/base/random.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/hub/splash.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/tournament_popups.h"
#include "services/rooms/client.h"

namespace {

using Keys = PropiertiesKeys;

constexpr const char* kMapForTests = "TEST";
constexpr int kWinsForTeams = 3;  // with fewer wins, quick battles are always free-for-all
constexpr int kLongRound = 3600;  // seconds, for the monster mode, which ends by itself
constexpr int kSeats = 8, kMonsterSeats = 4;
constexpr float kLongestWithoutLevel = 15;  // seconds in another player's room before its match starts
constexpr const char* kWithoutLevel = "WithoutLevel";

int Wins() {
  return PlayFabManager::Instance()->GetStatistics("NumOfWins");
}

// The lobby shows these properties, so only the master may change them. FirstBlood isn't among them, because
// any player can set it.
std::vector<std::string> KeysOfMaster(const Properties& room) {
  std::vector<std::string> keys{Keys::StartTimeRoomKey};
  for (const auto& [key, value] : room) {
    if (key != Keys::FirstBlood) keys.push_back(key);
  }
  return keys;
}

}

// --- what the player asks for ---

int MainSceneConnection::AnyMap() const {
  std::vector<int> maps;
  for (int number = 1; number <= std::ssize(m_scenes); ++number) {
    if (m_scenes[number - 1].m_name != kMapForTests) maps.push_back(number);
  }
  return maps.empty() ? 0 : Random::Shared().Pick(maps);
}

void MainSceneConnection::BattleNow() {
  if (enterMatch) return;
  const int mapNumber = IsNextMatchDue() ? currentMatchId : AnyMap();
  if (mapNumber == 0) return Log::Warning("BattleNow() there is no map.");
  const bool teams = Random::Shared().Below(0, 2) == 1 && Wins() >= kWinsForTeams;
  const GameMode mode = teams ? GameMode::TDM : GameMode::FFA;

  if (!gameOnManager || !Own::IsInTournament()) {
    CheckRoom(mapNumber, false, mode, false);
  } else if (!ShowTournamentPopup()) {
    EnterTournamentMatch(mapNumber, mode);
  }
}

// Shows a popup if the player must know something before the match. Returns false if there is none to show.
bool MainSceneConnection::ShowTournamentPopup() {
  const auto know = [this](auto& popup) {
    popup.photonConnection = this;
    if constexpr (requires { popup.gameOnManager; }) popup.gameOnManager = gameOnManager;
  };
  const auto& tournament = gameOnManager->currentTournamentInfo;
  if (!tournament) return ShowPopup<PopupGameModeView>(know), true;  // offers to return to the career
  if (tournament->IsOver()) return ShowPopup<PopupTournamentFinishedView>(know);
  if (tournament->IsTooLate()) return ShowPopup<PopupTournamentExpiredView>(know);
  return Settings::GetInt("showTournamentControlsInfo", 1) >= 1 &&
         ShowPopup<PopupTournamentControlsView>(know);
}

// Blocks the menu while waiting, because the match would interrupt a purchase.
void MainSceneConnection::WaitForEntry(bool waits) {
  enterMatch = waits;
  ShowPending(waits);
}

void MainSceneConnection::EnterTournamentMatch(int mapNumber, GameMode mode) {
  ShowLoading(mapNumber);
  WaitForEntry(true);
  const auto entered = [this, mapNumber, mode = CheckGameModeForTournament(mode)] {
    WaitForEntry(false);
    CheckRoom(mapNumber, false, mode, false);
  };
  const auto refused = [this] {
    WaitForEntry(false);
    HideLoading();
    Log::Warning("BattleNow() cannot enter the match.");
    PlatformUtil::ShowAlert("", Localization::GetValue(LocalizationServiceKeys::alertInternetErrorText, {}));
  };
  gameOnManager->EnterMatch(IfAlive(this, entered), IfAlive(this, refused));
}

// Enters the next match in the same way as the first, but shows a prize that the player has just won before
// that. If the tournament's state couldn't be loaded when the menu opened, the player stays in the menu.
Routine MainSceneConnection::NextTournamentMatch() {
  co_await Until([this] { return Rooms::InLobby() && !gameOnManager->StartGameOn() && !IsLoaderShown(); });
  if (!gameOnManager->currentTournamentInfo) co_return;
  const auto begin = [this] {
    BattleNow();
    StopRoutine(nextTournamentMatch);
  };
  PopupQueue::Add(PopupQueue::Turn::NextMatch, IfAlive(this, begin));
  // If the player opens a page in the meantime, they no longer expect the match.
  co_await Until([this] {
    const auto* pages = Get<MenuPages>();
    return pages && !pages->IsHome();
  });
  PopupQueue::Drop(PopupQueue::Turn::NextMatch);
}

GameMode MainSceneConnection::CheckGameModeForTournament(GameMode mode) const {
  const auto& metadata = gameOnManager->currentTournamentInfo->metadata;
  return metadata ? EnumFrom<GameMode>(metadata->gameMode).value_or(mode) : mode;
}

// On a server, tournaments don't allow matches against monsters, because no other player would join.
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
  // The game may have connected again by itself. Then the message must not cover the squad's page.
  if (auto* lost = PopupManager::Instance()->GetRegisteredPopup<PopupLostConnectionView>())
    lost->Owner().SetActive(false);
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

// Not the loading screen for matches, which says that a battle is about to start.
void MainSceneConnection::LoadTutor() {
  ShowLoading(true, false);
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
  if (!Rooms::InLobby()) co_return;  // the player has left the lobby in another way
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

// On a server, tournament matches have no bots.
bool MainSceneConnection::PlaysOnlyWithOthers() {
  return Own::IsInTournament() && Rooms::OthersCanCome();
}

// Uses the next free number as the name. Players who ask at the same moment choose the same name, and so meet
// in one room. If the player chose the map, the name contains its number, because FindRoom searches for that,
// and the mode, so that players who want different modes don't meet.
void MainSceneConnection::CreateSharedRoom() {
  const std::string wanted =
      wasOwnGame ? ToText(currentMatchId) + "_" + std::string(EnumName(currentGameMode)) : "Cup";
  const std::string prefix = Format(RoomNamePrefix, wanted) + "_";
  int number = 1;
  while (std::ranges::count(Rooms::List(), prefix + ToText(number), &RoomInfo::name)) ++number;
  if (CreateRoom(prefix + ToText(number), false)) AskAgainForOwnRoom();
}

std::string MainSceneConnection::NewRoomName() const {
  const int number = Random::Shared().Below(1, std::numeric_limits<int>::max());
  return Format(RoomNamePrefix, currentMatchId) + "_" + std::to_string(number);
}

// Among the rooms that the player may join, the one closest to their level. Null if there is none.
const RoomInfo* MainSceneConnection::FindRoom() const {
  const auto profile = Own::Profile();
  const std::int64_t level = profile ? profile->Progress.CurrentLevel : 0;
  const auto distance = [level](const RoomInfo& room) {
    const std::int64_t ofMaster = Property<int>(room.properties, Keys::MasterLevel);
    return std::abs(std::abs(ofMaster) - level);
  };
  const std::string map = wasOwnGame ? ToText(currentMatchId) + "_" : "";  // a quick battle accepts any map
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
  return !PlayFabManager::Instance()->InTraining(currentGameMode);
}

void MainSceneConnection::JoinRoom(const RoomInfo& room) {
  ShowLoading(GetMatchId(room));
  LeaveMenu([this, name = room.name] {
    if (!Rooms::Join(name)) return HideLoading();  // the connection is lost, and a popup has said so
    AskAgainForOwnRoom();
  });
}

// If the player can't join a room, because it is full or has ended, they return to the lobby. This makes them
// create a room for the same match there.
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
          {Keys::RoomClosed, matchLobby || PlayFabManager::Instance()->InTraining(currentGameMode)},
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

// Only the master loads the scene. The other players follow automatically.
void MainSceneConnection::OnCreatedRoom() {
  const RoomInfo* room = Rooms::Room();
  // The squad's page opens when the service has answered.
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
  // All others have left, and the room has lost its properties. Leave it, and request the match again.
  if (Rooms::IsMaster() && Rooms::Room()->properties.Empty()) {
    nextMatchId = currentMatchId;
    Rooms::Leave();
  }
  if (Rooms::IsMaster() || OpenMatchLobby()) return;
  ShowLoading(GetMatchId(*Rooms::Room()));  // the master chose the map, which may be a different one
  StartTimer(kWithoutLevel, kLongestWithoutLevel, 0, &MainSceneConnection::LeaveIdleMaster);
}

void MainSceneConnection::WhenRoomLeft() {
  StopTimer(kWithoutLevel);
}

// If the master leaves before the match, the new master starts it, so that the others stay together.
void MainSceneConnection::WhenMasterSwitched(const PlayerPtr&) {
  if (Rooms::IsMaster() && !OpenMatchLobby()) OnCreatedRoom();
}

// Called if the master doesn't start the match. Leaves, and starts the same match in a new room.
void MainSceneConnection::LeaveIdleMaster() {
  if (Rooms::IsMaster()) return;
  RememberMatch();
  AskAgainForOwnRoom();
  Rooms::Leave();
}

// Remembers the room's map and mode, which another player may have chosen. "Next match" repeats them.
void MainSceneConnection::RememberMatch() {
  if (!Rooms::InRoom()) return;
  const RoomInfo& room = *Rooms::Room();
  currentMatchId = GetMatchId(room);
  currentGameMode = Property<GameMode>(room.properties, Keys::GameModeKey, currentGameMode);
  wasOwnGame |= currentGameMode == GameMode::GV;  // quick battles never use this mode
}

void MainSceneConnection::SetPlayerLastRoomName() {
  if (Rooms::InRoom()) Own::Login().SetPlayerLastRoomName(Rooms::Room()->name);
}

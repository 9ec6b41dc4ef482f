// The menu's way into a match: signs the player in, connects him to the rooms, shows the menu, finds or makes
// a room and loads its scene. It sits on the root of the menu's screen.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "game/match/game_modes.h"
#include "services/rooms/network_component.h"
#include "services/rooms/room_info.h"

class GameOnManager;
class MatchLobbyController;
class MenuHUDController;
class PlayerNamePopupController;
class PlayerSettingsStorage;
class PopupNotificationView;
class ProtectionRegulationPopupController;
class Sprite;

class MainSceneConnection : public NetworkComponent {
 public:
  struct AllScenes {  // a map; its number is its place in the list, from 1 on
    std::string m_name, m_SceneName;
    std::shared_ptr<Sprite> m_Preview;
  };

  // Set when the menu is put together.
  std::string RoomNamePrefix = "PellinorRoom {0}";  // and the map's number
  std::vector<int> RoomTime;                        // lengths of a round to choose from, seconds
  int r_Time = 0;                                   // the chosen one
  std::vector<AllScenes> m_scenes;                  // a battle never draws the one named "TEST"
  Ref<SceneObject> careerGO, tournamentGO;          // what only one of the two modes shows
  Ref<SceneObject> LoadingPrefab, LoadingMatchPrefab, LoadingGameModeStartPrefab, LoadingGameModeEndPrefab;
  Ref<MenuHUDController> _menuHUDController;
  Ref<PlayerNamePopupController> _namePopupController;
  Ref<ProtectionRegulationPopupController> _protectionRegulationPopupController;
  Ref<PlayerSettingsStorage> _playerSettingsStorage;
  Ref<PopupNotificationView> popupNotification;
  Ref<SceneObject> RoomNameTmp;

  bool RoomIsCheking = false;        // a room is being joined or made
  Ref<GameOnManager> gameOnManager;  // on the same object
  Event<> OnJoinedLobbyEvent;        // after everything else that the lobby brings
  Event<> OnMenuShown;               // its loader has gone

  // Kept between a match and the next visit of the menu.
  inline static int currentMatchId = 0;                    // the map of the latest request
  inline static GameMode currentGameMode = GameMode::FFA;  // of that request
  inline static bool wasOwnGame = false;                   // likewise
  inline static int nextMatchId = 0;                       // the map to ask for again in the lobby; 0: none
  inline static bool isShowRateUsPopup = false;            // asked for already
  inline static bool showGameModeLoading = false;          // the loader of a game mode covers the menu
  inline static bool playersNotFound = false;              // a tournament match lacked players
  inline static bool IsDisconnected = false;               // the connection dropped during a match
  inline static int LastDisconnectCause = 0;               // 0: the backend's

  // Connecting.
  void ConnectPhoton();
  bool CheckConnection(bool roomIsCheking);  // whether a room can be asked for; otherwise it connects
  void Reconnection(float seconds);
  void ShowPopupLostConnection();
  void ShowUI();  // the menu

  // Into a match.
  void BattleNow();
  void OwnGame(int mapNumber, GameMode mode);
  void MatchLobbyJoin();  // the squad's room
  void CheckRoom(int mapNumber, bool ownGame, GameMode mode, bool matchLobby);
  void OnCreatedRoom();                        // loads the room's scene, unless a squad gathers in it
  int GetMatchId(const RoomInfo& room) const;  // its map's number; 1 when unknown
  void AcceptInvitation(const std::string& inviter);
  bool ResetInvitation(std::function<void()> onReset, bool applyLast);  // true: it answers later
  void LoadTutor();
  void LoadOldRoom();
  bool SetRoundTime(int seconds);

  // Loaders stay for 2.5 s at least.
  void ShowLoading(int mapNumber);  // 0: the general one
  void ShowLoading(bool state, bool main);
  void ShowGameModeLoading(bool start);
  void HideLoading();                         // then comes what the player is to be told
  void LeaveMenu(std::function<void()> how);  // behind one, whatever else happens; the last call counts
  void ShowPending(bool state);               // it stays until the answer when he has accepted a friend
  bool IsIdle() const;                        // he has the menu before him, and has asked for nothing

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void WhenPaused(bool paused) override;
  void WhenLobbyJoined() override;
  void WhenRoomCreated() override { OnCreatedRoom(); }
  void WhenRoomJoined() override;
  void WhenRoomLeft() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void WhenConnectFailed(int cause) override { OnConnectionLost(cause); }
  void WhenConnectionFailed(int cause) override { OnConnectionLost(cause); }

 private:
  // Signing in.
  void OnUserInfoLoaded();
  std::string UpdatePlayerName();  // empty: he has none yet
  void ShowProtectionRegulationPopup(bool newUser);
  void GDPREnd(bool newUser);
  void OnReadyConnectToPhoton(const std::string& userName, const std::string& authToken);
  void EnterLobby(const std::string& userName, const std::string& authToken);
  void OnPlayFabDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings);
  void OnLinkChanged();
  void OnBackendFailed();
  void OnStoreFailed();
  void OnConnectionLost(int cause);
  Routine CheckConnectionSoon();
  Routine ReconnectionC(float seconds);
  void UpdateRegionText();

  // Finding a room.
  bool RepeatRequest();  // whether one was waiting for the lobby
  GameMode CheckGameModeForTournament(GameMode mode) const;
  bool ShowTournamentPopup();
  void EnterTournamentMatch(int mapNumber, GameMode mode);
  void WaitForEntry(bool waits);
  Routine NextTournamentMatch();
  Routine JoinOrCreateRoom(bool matchLobby);
  static bool PlaysOnlyWithOthers();
  void CreateSharedRoom();
  const RoomInfo* FindRoom() const;  // none fits: make one
  bool MayJoin(const RoomInfo& room) const;
  void JoinRoom(const RoomInfo& room);
  void AskAgainForOwnRoom();
  bool CreateRoom(const std::string& roomName, bool matchLobby);
  std::string NewRoomName() const;
  Properties NewRoomProperties(bool matchLobby) const;
  void SetPlayerLastRoomName();
  void LeaveIdleMaster();
  void RememberMatch();

  // The squad's room.
  MatchLobbyController* MatchLobby() const;      // none: the menu has no such page
  MatchLobbyController* OpenMatchLobby() const;  // none unless a squad gathers there
  void ShowMatchLobby();
  void CheckMatchLobbyRoom();
  bool SquadGathersFirst() const;
  void GatherSquad();
  void JoinMatchLobby();
  void OnInvitationReceived();
  void OnFriendInvitationReceived(const PlayFabLogin::FriendList& friends);
  void OnAcceptInvitationResult(const PlayFabLogin::MaybeInvitation& invitation, int error);

  bool isReturning = false;   // from a match
  bool enterMatch = false;    // a tournament's match is being entered
  bool isAccepting = false;   // a friend's invitation, without an answer yet
  bool wantsOwnRoom = false;  // another's is no use: it has filled up, ended or never begun

  // Loaders.
  std::array<Ref<SceneObject>, 4> Loaders() const;
  bool IsLoaderShown() const;
  void CoverMenu();
  void HideLoaders();
  void EndLoadingSoon();
  void EndLoading();
  bool IsBeingAsked() const;

  double loadingTimeStarted = 0;
  std::function<void()> wayOut;  // after the loader; none: the menu comes
};

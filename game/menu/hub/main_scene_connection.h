// Leads from the menu into a match: signs the player in, connects to the room service, shows the menu, finds
// or creates a room, and loads its scene. Belongs on the root object of the menu's screen.
#pragma once

#include "game/account/playfab_login.h"
#include "game/framework/rooms/game_modes.h"
#include "game/match/last_match.h"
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

class MainSceneConnection : public NetworkComponent, public LastMatch {
 public:
  struct AllScenes {  // a map; its number is its position in m_scenes, from 1
    std::string m_name, m_SceneName;
    std::shared_ptr<Sprite> m_Preview;
  };

  // Set when the menu is built.
  std::string RoomNamePrefix = "PellinorRoom {0}";  // {0}: the map's number
  std::vector<int> RoomTime;                        // possible lengths of a round, in seconds
  int r_Time = 0;                                   // index of the chosen length
  std::vector<AllScenes> m_scenes;                  // quick battles never choose the one named "TEST"
  Ref<SceneObject> careerGO, tournamentGO;          // shown only in the career or only in tournaments
  Ref<SceneObject> LoadingPrefab, LoadingMatchPrefab, LoadingGameModeStartPrefab, LoadingGameModeEndPrefab;
  Ref<MenuHUDController> _menuHUDController;
  Ref<PlayerNamePopupController> _namePopupController;
  Ref<ProtectionRegulationPopupController> _protectionRegulationPopupController;
  Ref<PlayerSettingsStorage> _playerSettingsStorage;
  Ref<PopupNotificationView> popupNotification;
  Ref<SceneObject> RoomNameTmp;

  bool RoomIsCheking = false;        // a room is being joined or created
  Ref<GameOnManager> gameOnManager;  // on the same object as this component
  Event<> OnJoinedLobbyEvent;        // raised after everything else has been updated
  Event<> OnMenuShown;               // raised when its loading screen has disappeared

  // These values survive scene changes, like those of LastMatch.
  inline static int currentMatchId = 0;                    // the map of the latest request
  inline static GameMode currentGameMode = GameMode::FFA;  // the mode of that request
  inline static bool wasOwnGame = false;                   // whether the player chose its map and mode
  inline static bool isShowRateUsPopup = false;            // whether the game has already asked for a rating
  inline static bool showGameModeLoading = false;  // whether a game mode's loading screen covers the menu

  // Connecting.
  void ConnectPhoton();
  bool CheckConnection(bool roomIsCheking);  // true if a room can be requested now; otherwise connects
  void Reconnection(float seconds);
  void ShowPopupLostConnection();
  void ShowUI();  // shows the menu

  // Entering a match.
  void BattleNow();
  void OwnGame(int mapNumber, GameMode mode);
  void MatchLobbyJoin();  // joins the squad's room
  void CheckRoom(int mapNumber, bool ownGame, GameMode mode, bool matchLobby);
  void OnCreatedRoom();                        // loads the room's scene, unless a squad is gathering in it
  int GetMatchId(const RoomInfo& room) const;  // number of the room's map; 1 if unknown
  void AcceptInvitation(const std::string& inviter);
  bool ResetInvitation(std::function<void()> onReset, bool applyLast);  // true if onReset will be called
  void LoadTutor();
  void LoadOldRoom();
  bool SetRoundTime(int seconds);

  // Loading screens stay for at least 2.5 s.
  void ShowLoading(int mapNumber);  // 0: the general loading screen
  void ShowLoading(bool state, bool main);
  void ShowGameModeLoading(bool start);
  void HideLoading();                         // then raises OnMenuShown
  void LeaveMenu(std::function<void()> how);  // runs behind a loading screen; only the last call counts
  void ShowPending(bool state);               // stays visible while an accepted invitation has no answer
  bool IsIdle() const;  // true if the player sees the menu and isn't waiting for anything
  // True after "Next match" in a tournament, until the match is entered or the player opens a page.
  bool IsNextMatchDue() const { return bool(nextTournamentMatch); }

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
  static bool HasNickname();
  std::string UpdatePlayerName();  // empty if the player has no name yet
  void ShowProtectionRegulationPopup(bool newUser);
  void GDPREnd(bool newUser);
  void OnReadyConnectToPhoton(const std::string& userName, const std::string& authToken);
  void EnterLobby(const std::string& userName, const std::string& authToken);
  void OnPlayFabDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings);
  void OnLinkChanged();

  // Losing and restoring the connection.
  void OnBackendFailed();
  void OnStoreFailed();
  void OnConnectionLost(int cause);
  Routine CheckConnectionSoon();
  bool RenewSession();  // true if it was necessary
  void CheckSession();
  Routine ReconnectionC(float seconds);

  // Finding a room.
  bool RepeatRequest();  // true if a request was waiting for the lobby
  int AnyMap() const;    // a random one for a quick battle; 0 if there is none
  GameMode CheckGameModeForTournament(GameMode mode) const;
  bool ShowTournamentPopup();
  void EnterTournamentMatch(int mapNumber, GameMode mode);
  void WaitForEntry(bool waits);
  Routine NextTournamentMatch();
  Routine JoinOrCreateRoom(bool matchLobby);
  static bool PlaysOnlyWithOthers();
  void CreateSharedRoom();
  const RoomInfo* FindRoom() const;  // null if no room fits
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
  MatchLobbyController* MatchLobby() const;      // null if the menu has no such page
  MatchLobbyController* OpenMatchLobby() const;  // null unless a squad is gathering there
  void ShowMatchLobby();
  void CheckMatchLobbyRoom();
  bool SquadGathersFirst() const;
  void GatherSquad();
  void JoinMatchLobby();
  void OnInvitationReceived();
  void OnFriendInvitationReceived(const PlayFabLogin::FriendList& friends);
  void OnAcceptInvitationResult(const PlayFabLogin::MaybeInvitation& invitation, int error);

  bool isReturning = false;   // the player is returning from a match
  bool enterMatch = false;    // the player is entering a tournament match
  bool isAccepting = false;   // the player has accepted an invitation, but there is no answer yet
  bool wantsOwnRoom = false;  // create a new room: the last one was full or had ended
  RoutineHandle nextTournamentMatch;

  // Loading screens.
  std::array<Ref<SceneObject>, 4> Loaders() const;
  bool IsLoaderShown() const;
  void CoverMenu();
  void HideLoaders();
  void EndLoadingSoon();
  void EndLoading();
  bool IsBeingAsked() const;

  double loadingTimeStarted = 0;
  std::function<void()> wayOut;  // what follows the loading screen; empty: the menu
};

// The page where up to four players gather before they enter a match together. The host invites the others.
// The backend stores who has which place in the squad.
#pragma once

#include "game/framework/rooms/game_modes.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/squad/match_lobby_friends.h"
#include "game/menu/squad/squad_member_item.h"

class LocalizationTextUI;
class MainSceneConnection;
class TabsController;

class MatchLobbyView : public MenuPageView {
 public:
  Event<> OnBtnStartClickEvent;

  Ref<LocalizationTextUI> globalModeText, gameModeText;  // "Ranked match", "Deathmatch"
  Ref<LocalizationTextUI> sidesText;                     // whether the squad's members play on the same side
  Ref<SceneObject> btnStart, btnWaiting;  // the host can start; guests see that they have to wait

  void OnBtnBackClick();  // asks before the player leaves the squad
  void OnBtnStartClick() { OnBtnStartClickEvent.Raise(); }
};

class MatchLobbyController : public MenuPageController<MatchLobbyView> {
 public:
  struct RoomSettings {
    std::string roomName;
    int matchId = 0;  // the map's number, from 1
    GameMode gameMode = GameMode::FFA;
    bool ownGame = false;
  };
  RoomSettings CurrentRoomSettings;  // set by MainSceneConnection when it requests a room
  int invitationAttempts = 0;        // number of invitations since the page was opened

  // Set when the menu is built.
  Ref<SceneObject> sidebar;            // the lists of players the host can invite
  Ref<TabsController> tabsController;  // switches between these lists
  // The rows of the two lists. The second one contains players from recent matches, and squad members who
  // aren't friends. The squad's places also take names and kill signs from these rows.
  MatchLobby::FriendItems friendItems;
  MatchLobby::FriendItems notFriendItems;
  Ref<SquadMemberItem> inviterItem;                 // the host's place
  std::array<Ref<SquadMemberItem>, 3> socketItems;  // the guests' places

  const std::string& Inviter() const { return inviter; }  // the host's account id
  bool IsHost() const { return inviter == currentPlayFabId; }
  bool Started() const { return way == Way::IntoMatch; }  // true if the match has been started from this page
  bool IsAlone() const;                                   // true if nobody else has a place in the squad
  bool IsFull() const;                                    // true if nobody else can be invited

  void Join();               // joins the host's room, after returning to the lobby if necessary
  void ForgetStart();        // call this when the player accepts another invitation
  void CheckRoom();          // closes the page if the invitation's room no longer exists
  void CancelMatch();        // closes the page and tells the player why
  void OnHostLeft();         // guests then wait a moment, since the host may return
  void OnJoinedLobby();      // continues what was waiting for the lobby
  void OnJoinLobbyFailed();  // call this if the room is full or no longer exists
  // Frees the places of guests who have left, if this player is the host. Returns false if it must be called
  // again.
  bool FreePlacesOf(const std::vector<std::string>& guests);

 protected:
  void _OnEnable() override;
  void _OnDisable() override;
  void OnBackBtn() override;

 private:
  using MaybeInvitation = PlayFabLogin::MaybeInvitation;
  using MaybeSocket = std::optional<PlayFabLogin::PlayerInvitation::PlayerSocket>;

  void HearEvents();
  void UpdateView();  // shows the page for the host or for a guest, depending on the current invitation
  void LeaveRoom();

  // Joining the host's room.
  void OnAcceptInvitationResult(const MaybeInvitation& invitation, int error);

  // Starting the match.
  void OnStartBtn();
  Routine StartOnceReady();
  bool IsSomebodyAwaited() const;
  bool AskWhetherToWait();
  void StartTogether();
  void StartAlone();
  void StartCustom();
  void TellAnalytics() const;

  // Leaving the squad.
  static constexpr float kHostMayReturn = 10;  // seconds until a guest's page closes if the host has left
  static constexpr float kRoomLostHost = 2;    // the same, if the room has already waited for the host
  void CloseWithin(float seconds);
  Routine CloseAfterMasterLeft(float seconds);

  // The squad's places.
  void OnSquadChanged(const MaybeInvitation& squad);
  void OnInvitationUpdated(const MaybeInvitation& invitation);
  void UpdateSockets(const MaybeInvitation& invitation);
  void UpdateHost(const MaybeInvitation& invitation);
  void UpdateSocket(const MaybeSocket& socket, int number);
  void UpdateGameMode();
  SquadMemberItemInfo OwnPlace() const;
  void FindOut(SquadMemberItemInfo& info, bool invited) const;  // fills in what is known about the player
  MatchLobby::FriendItem* FindRow(const std::string& playFabId) const;

  // The lists of players to invite.
  static constexpr float kLoadSeconds = 10;  // between requests for the friends list
  void LoadFriends();
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);
  void RemoveOldRows(const PlayFabLogin::FriendList& friends);  // those of former friends and blocked players
  void SendBlockedAway(const PlayFabLogin::FriendList& friends) const;  // only works for the host
  void FillRecentPlayerItems();
  MatchLobby::FriendItem& AddRow(MatchLobby::FriendItems& list,
                                 const PlayFabLogin::PlayFabFriendInfo& player);
  void CheckFriends();
  void CheckInvitationItems();
  bool AskForMember(const std::string& playFabId);
  void ForEachRow(const std::function<void(MatchLobby::FriendItem& row)>& call) const;
  void ForRowsOf(const std::string& playFabId,
                 const std::function<void(MatchLobby::FriendItem& row)>& call) const;
  void OnAnotherUserDataLoaded(const std::string& playFabId, const std::optional<AnotherPlayerInfo>& player);
  void OnUpdateUserOnlineStatus(const std::string& playFabId, const PlayFabLogin::UserOnlineStatusInfo& info);
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  // What the player is about to do. A new choice replaces the previous one.
  enum class Way {
    None,
    ToHost,    // returning to the lobby, to join the host's room from there
    ToMatch,   // waiting to start: until the room is created or, without guests, left
    IntoMatch  // the match has been started
  };
  Way way = Way::None;

  Ref<MainSceneConnection> mainSceneConnection;
  std::string inviter, currentPlayFabId;
  bool gameModeTextUpdated = false;  // guests only learn the mode in the host's room
  RoutineHandle closing;             // closes the page after the host has left
  double closesAt = 0;
  SquadMemberItemInfo inviterInfo;
  std::array<SquadMemberItemInfo, 3> socketInfo;
  std::size_t checkSocketItemId = 0;  // the member whose status a guest requests next
};

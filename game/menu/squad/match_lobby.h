// The page where up to four players gather before they enter a match together. The host invites the others;
// who has which place is what the backend holds of his squad.
#pragma once

#include "game/match/game_modes.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/squad/friend_item.h"
#include "game/menu/squad/squad_member_item.h"

class LocalizationTextUI;
class MainSceneConnection;
class TabsController;

class MatchLobbyView : public MenuPageView {
 public:
  Event<> OnBtnStartClickEvent;

  Ref<LocalizationTextUI> globalModeText, gameModeText;  // "Ranked match", "Deathmatch"
  Ref<LocalizationTextUI> sidesText;                     // whether the squad fights side by side
  Ref<SceneObject> btnStart, btnWaiting;                 // the host starts, the others wait for him

  void OnBtnBackClick();  // asks before he leaves his squad
  void OnBtnStartClick() { OnBtnStartClickEvent.Raise(); }
};

class MatchLobbyController : public MenuPageController<MatchLobbyView> {
 public:
  struct RoomSettings {
    std::string roomName;
    int matchId = 0;  // the number of the map
    GameMode gameMode = GameMode::FFA;
    bool ownGame = false;
  };
  RoomSettings CurrentRoomSettings;  // the hub writes what it asks a room for
  int invitationAttempts = 0;        // since the page was opened

  // Set when the page is put together.
  Ref<SceneObject> sidebar;                         // whom he may invite
  Ref<TabsController> tabsController;               // between the two lists of it
  MatchLobby::FriendItems friendItems;              // whose names and signs the places show, too:
  MatchLobby::FriendItems notFriendItems;           // players of his last matches, and the squad's strangers
  Ref<SquadMemberItem> inviterItem;                 // the host
  std::array<Ref<SquadMemberItem>, 3> socketItems;  // his guests

  const std::string& Inviter() const { return inviter; }  // the host's id at the service
  bool IsHost() const { return inviter == currentPlayFabId; }
  bool Started() const { return way == Way::IntoMatch; }  // the match, from this page
  bool IsAlone() const;                                   // nobody has been asked, or all have gone

  void Join();               // the host's room, as soon as he is in the lobby
  void ForgetStart();        // he has accepted a friend meanwhile
  void CheckRoom();          // goes back when the room of the invitation is gone
  void CancelMatch();        // goes back, and says why
  void OnHostLeft();         // the room: a guest waits a moment for what the backend says
  void OnJoinedLobby();      // who waited for it goes on
  void OnJoinLobbyFailed();  // the room is full or gone
  bool FreePlacesOf(const std::vector<std::string>& guests);  // the host's; false: it has to wait

 protected:
  void _OnEnable() override;
  void _OnDisable() override;
  void OnBackBtn() override;

 private:
  using MaybeInvitation = PlayFabLogin::MaybeInvitation;
  using MaybeSocket = std::optional<PlayFabLogin::PlayerInvitation::PlayerSocket>;

  void HearEvents();
  void UpdateView();  // as host or as guest, whatever the held invitation says
  void LeaveRoom();

  // Into the host's room.
  void OnAcceptInvitationResult(const MaybeInvitation& invitation, int error);

  // Into the match.
  void OnStartBtn();
  Routine StartOnceReady();
  bool IsSomebodyAwaited() const;
  bool AskWhetherToWait();
  void StartTogether();
  void StartAlone();
  void StartCustom();
  void TellAnalytics() const;

  // Out of the squad.
  static constexpr float kHostMayReturn = 10;  // seconds until a guest's page closes
  static constexpr float kRoomLostHost = 2;    // the same, once the room has given up a silent host
  void CloseWithin(float seconds);
  Routine CloseAfterMasterLeft(float seconds);

  // The places.
  void OnSquadChanged(const MaybeInvitation& squad);
  void OnInvitationUpdated(const MaybeInvitation& invitation);
  void UpdateSockets(const MaybeInvitation& invitation);
  void UpdateHost(const MaybeInvitation& invitation);
  void UpdateSocket(const MaybeSocket& socket, int number);
  void UpdateGameMode();
  SquadMemberItemInfo OwnPlace() const;
  void FindOut(SquadMemberItemInfo& info, bool invited) const;  // what is known of this player
  MatchLobby::FriendItem* FindRow(const std::string& playFabId) const;

  // The lists.
  static constexpr float kLoadSeconds = 10;  // between two looks at who is a friend
  void LoadFriends();
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);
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

  // Where he goes from here. His last wish counts.
  enum class Way {
    None,
    ToHost,    // once he is in the lobby
    ToMatch,   // he has pressed the start: once his room is made, or once he has left it to start alone
    IntoMatch  // it has begun
  };
  Way way = Way::None;

  Ref<MainSceneConnection> mainSceneConnection;
  std::string inviter, currentPlayFabId;
  bool gameModeTextUpdated = false;  // a guest learns the mode in the host's room
  RoutineHandle closing;             // the host has gone
  double closesAt = 0;
  SquadMemberItemInfo inviterInfo;
  std::array<SquadMemberItemInfo, 3> socketInfo;
  std::size_t checkSocketItemId = 0;  // whose status a guest asks for next
};

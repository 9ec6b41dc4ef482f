// Signing in, account links, display names, friends and invitations.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/backend/client.h"
#include "services/backend/records/player_settings_data.h"

class PlayFabLogin : public Component {
 public:
  struct AppVersionInfo {
    std::string version;
    FIELDS(AppVersionInfo, version)
  };
  struct PlayFabFriendInfo {
    PlayFabFriendInfo() = default;
    explicit PlayFabFriendInfo(std::string playFabId) : PlayFabId(std::move(playFabId)) {}
    std::string PlayFabId, Name, AvatarUrl;
    bool isFBFriend = false;
    std::vector<std::string> Tags;
    FIELDS(PlayFabFriendInfo, PlayFabId, Name, AvatarUrl, isFBFriend, Tags)
  };
  struct PlayerInvitation {
    struct PlayerSocket {
      std::string playFabId, state;  // "invited", "busy" or "accepted"
      FIELDS(PlayerSocket, playFabId, state)
    };
    std::string region, inviter, room;
    std::optional<PlayerSocket> socket1, socket2, socket3;
    FIELDS(PlayerInvitation, region, inviter, room, socket1, socket2, socket3)
  };
  struct UserOnlineStatusInfo {
    bool isOnline = false;
    std::string room;
    std::optional<AnotherPlayerInfo> playerInfo;
    bool isPlaying = false;  // the match in that room has begun
    FIELDS(UserOnlineStatusInfo, isOnline, room, playerInfo, isPlaying)
  };
  using FriendList = std::vector<PlayFabFriendInfo>;
  using MaybeInvitation = std::optional<PlayerInvitation>;
  using MaybePlayer = std::optional<PlayFabFriendInfo>;
  struct NameAnswer {
    bool available = false, changed = false;  // changed: the player has a new name
    int error = 0;                            // the service's error code if it refuses the name
  };

  Event<std::string> OnLoginSuccess;                  // session ticket
  Event<std::string> OnLinkSuccess, OnUnlinkSuccess;  // "GooglePlay", "GameCenter" or "Facebook"
  Event<FriendList> OnFriendsListLoaded;
  Event<std::string, UserOnlineStatusInfo> OnUpdateUserOnlineStatus;
  Event<int> OnFriendsNotificationCountChanged;
  Event<std::string> OnLoginFail;
  Event<std::string> OnPlayFabError;
  Event<std::string> OnPlayfabCallbackSuccess;
  Event<std::string, std::string> OnReadyConnectToPhoton;  // backend id, ticket
  Event<NameAnswer> OnUserNameChecked;
  Event<std::string, bool> OnRemoveFriendResult, OnBlockFriendResult, OnAcceptFriendResult, OnAddFriendResult;
  Event<MaybeInvitation> OnInvitePlayerResult, OnResetInvitationResult;
  Event<MaybeInvitation, int> OnAcceptInvitationResult;  // the squad, and the service's error code or 0
  Event<MaybePlayer> OnAnotherUserInfoLoaded;
  Event<> OnUserInfoLoaded;

  std::optional<AccountInfo> LoggedInUserInfo;
  std::string playFabId;
  bool FacebookLoggedIn = false;
  bool ReloginNeeded = false;  // set when the player switches accounts, so that LogIn signs in again
  std::optional<AppVersionInfo> ServerAppVersionInfo;
  int FriendsNotificationCount = 0;
  std::string PhotonAppId;  // the application ID at the realtime service, from the settings
  bool ShowDebug = true;

  // Signing in.
  void LogIn();  // does nothing while a valid session exists
  void StartSocialPlatformLogin();
  void LoginWithGoogle(const std::string& serverAuthCode);
  void OnLoginResult(const LoginAnswer& result);
  void OnLoginError(const BackendError& error);
  void OnPlayFabCallbackError(const BackendError& error);
  void ConnectToPhoton();  // the result is raised by OnReadyConnectToPhoton
  void GetVersionFromServer(std::function<void(std::string)> onVersion, std::function<void()> onFail);
  void CheckAlreadyLoggedIn(std::function<void(bool)> onChecked, const std::string& sessionTicket);

  // Other ways to sign in, which LogIn doesn't use.
  bool CheckForSupportedMobilePlatform() const;
  bool GetDeviceId();  // false, after raising OnPlayFabError, if the device has none
  void LoginWithDeviceId(bool createAcount);
  void StartLoginWithCustomID();
  void StartGameCenterLogin();
  void LoginWithGamecenter(const std::string& playerId);
  void CheckUserName(const std::string& name);
  void OnTestDeviceIdHasAccountError(const BackendError& error);
  static std::string RandomString(int length);

  // Accounts and names.
  void CheckFacebookLogin(std::function<void()> defaultCallback);
  void CheckFacebook(const std::string& facebookId, std::function<void(bool)> onChecked);
  void LoginWithFacebook(const std::string& accessToken, bool createAccount);
  void LinkFacebook(const std::string& accessToken);
  void UnlinkFacebook();
  void LinkGameCenterOrGooglePlay();
  void UnlinkGameCenterOrGooglePlay();
  void LinkGoogle(const std::string& serverAuthCode);
  void UnlinkGoogle();
  void LinkGamecenter(const std::string& gameCenterId);
  void UnlinkGamecenter();
  void GetAccountInfo();
  void GetAnotherAccountInfo(const std::string& titleDisplayName, const std::string& playFabId,
                             std::function<void(MaybePlayer)> onResult, Else onFail = {});
  // Both return 0 if the request was sent. Errors: -1 for the same name, -2 for a wrong length, -3 without an
  // account.
  int UpdateDisplayName(const std::string& displayName, bool force);
  int CheckDisplayName(const std::string& displayName);
  static bool HasNameLength(const std::string& name);
  void CanChangeNickname(std::function<void(int)> onResult);  // -2 without an answer
  static bool IsFacebookFriend(const std::optional<SocialInfo>& social);

  // Friends. Methods that return bool return whether the request was sent. GetFriendsList only logs errors if
  // it has no callback.
  void GetFriendsList(std::function<void(std::string requesterId, bool ok)> onLoaded,
                      const std::string& requesterId, bool fromCache);
  bool RemoveFriend(const std::string& friendPlayFabId, bool getFriendsList);
  // Withdraws the player's friend request or declines the other's. Does nothing if it has been accepted.
  // Raises OnRemoveFriendResult.
  bool DropRequest(const std::string& friendPlayFabId, bool getFriendsList);
  bool BlockFriend(const std::string& friendPlayFabId, bool getFriendsList);
  bool BlockPlayer(const std::string& friendPlayFabId, bool getFriendsList);
  bool UnblockPlayer(const std::string& friendPlayFabId, bool getFriendsList);
  bool AcceptFriend(const std::string& friendPlayFabId, bool getFriendsList);
  bool RequestFriend(const std::string& friendPlayFabId, bool getFriendsList);
  // Passes the new friend requests, or null if there are none. A request is repeated in each call until it is
  // passed to RequestsWereShown.
  void CheckFriendNotificationTags(std::function<void(const FriendList*)> onChecked);
  void RequestsWereShown(const FriendList& shown);
  bool ResetFriendNotificationTags(const std::vector<std::string>& friendIds, bool getFriendsList);

  // Invitations and online status.
  const MaybeInvitation& Invitation() const { return invitation; }
  // The squad that the player leads or has joined. Invitation() may be another player's, which still waits
  // for an answer.
  const MaybeInvitation& LastInvitation() const { return lastInvitation; }
  bool InvitePlayer(const std::string& playFabId, const std::string& room);
  // Accepts the invitation from `inviter`. If that is empty, accepts the current one, which may have changed
  // during the delay.
  void AcceptInvitation(int delay, std::function<void(bool)> onStart, const std::string& inviter = {});
  bool AcceptInvitation(const std::string& inviter = {});
  bool ApplyInvitation(const MaybeInvitation& inv, std::function<void()> onReset = {});
  bool ResetInvitation(bool allSockets, bool socket1, bool socket2, bool socket3,
                       std::function<void()> onReset = {}, bool applyLast = false,
                       bool isCurrentPlayer = false, const std::string& inviter = {});
  bool CheckInvitation(std::function<void(const MaybeInvitation&)> onChecked,
                       const std::string& inviter = {});
  bool SetPlayerLastRoomName(const std::string& name, bool isPlaying = false);
  void UserOnlineStatus(const std::string& playFabId);

 private:
  Routine StartSocialPlatformLoginC();
  void LoginWith(const Identity& identity, bool create);
  static void LogError(const BackendError& error);
  void Link(const Identity& identity, const std::string& platform);
  void Unlink(IdentityKind kind, const std::string& platform);
  int RefusedName(const std::string& displayName, bool force) const;  // 0 if it may be sent
  bool HoldName(const std::string& stored);
  void TakeName(const std::string& name, std::function<void(const std::string&)> then);
  void RestoreName(const std::string& previous, const std::string& probed);
  bool RunFriendScript(const char* script, const std::string& friendPlayFabId, bool getFriendsList,
                       Event<std::string, bool> PlayFabLogin::* result, Json arguments = Json::object());
  void CountNotifications(const std::vector<FriendEntry>& entries);
  bool AskForInvitation(const char* script, const char* logName, const Json& arguments,
                        std::function<void(const MaybeInvitation& squad, int error)> onResult);
  Routine AcceptInvitationC(int delay, std::function<void(bool)> onStart, std::string inviter);

  MaybeInvitation lastInvitation, invitation;
  FriendList friends;  // new requests, as of the last check
};

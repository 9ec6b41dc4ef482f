// The social network: login, friends, invitations, shares and profile pictures.
#pragma once

#include "engine/base/event.h"
#include "engine/base/json.h"
#include "engine/storage/picture.h"
#include "game/framework/core/singletons.h"
#include "services/social/social_network.h"

enum class FacebookRewardType { Login, Share, Like, Invite };

class FacebookController : public DontDestroyMonoSingleton<FacebookController> {
 public:
  struct FriendList {
    struct FriendListItem {
      std::string id, name;
      FIELDS(FriendListItem, id, name)
    };
    std::optional<std::vector<FriendListItem>> data;
    FIELDS(FriendList, data)
  };

  inline static Event<> OnInitialized, OnLoggedIn, OnInviteSuccess, OnShared, OnUploadScreenshot, OnAppLiked;
  inline static Event<FacebookRewardType> OnRewardSuccess;
  // Arguments: the address, and the picture or null.
  inline static Event<std::string, std::shared_ptr<Texture>> OnProfilePictureLoaded;

  FriendList Friends;
  std::string postTitle = "product_name";
  bool IsAppLiked = false;

  bool IsExecuting() const { return _isExecuting; }
  void Login();  // checks the connection first
  void Login2();
  void Logout();
  bool IsLoggedIn() const;
  std::string GetUserID() const;       // empty if not logged in
  std::string GetAccessToken() const;  // empty if not logged in; never log it
  void Invite();
  void SetLinkDescription(const std::string& text) { linkDescription = text; }
  void ShareLink();
  void FeedShare();
  void UploadScreenshot();
  void LikeApp();
  void LogAppEvent(const std::string& eventName, const OrderedMap<std::string, std::string>& parameters);
  std::string GetProfilePictureURL(const std::string& userID) const;
  // Only loads from the social network's own address: the URL comes from another player, and every game in
  // the room requests it.
  bool LoadFacebookProfilePicture(const std::string& url, bool updateMine, bool fromCache);
  const std::shared_ptr<Texture>& GetMyProfilePicture() const { return profilePicture; }
  void RemoveMyProfilePicture() { profilePicture = nullptr; }
  static bool IsFirstLogin();  // true if the reward is still available; the same for the next two
  static bool IsFirstShared();
  static bool IsFirstInvite();
  static bool IsLikeRecievedThroughApp();
  static void SetLikeRecievedThroughApp();

 protected:
  void OnCreate() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void WhenPaused(bool paused) override;

 private:
  void StartInitializing();
  void FetchFacebookData();
  void GetFriendList();
  void FetchUserLikes();
  void AuthCallback();
  void OnAppLikedHandler();
  void GiveOnce(const char* key, FacebookRewardType reward);

  // These check what an operation needs. If something is missing, the operation must return. It is called
  // again once everything is ready.
  void WhenOnline(void (FacebookController::*proceed)());
  bool IsInitialized(void (FacebookController::*again)());
  bool IsLogined(void (FacebookController::*again)());
  // Clears the busy flag before calling `then`.
  SocialNetwork::Answer Answered(std::function<void(const SocialResult&)> then);
  static bool IsCorrectResult(const SocialResult& result);
  static std::string ProductName();  // the game's name in the player's language

  bool CanShare(const char* name) const;
  void SendInvite();
  void SendLink();
  void SendFeed();
  void OpenAppPage();
  void SendScreenshot();
  Routine TakeScreenshot();
  Routine GetProfilePicture(std::string url, bool updateMine, bool fromCache);

  bool _isExecuting = false;  // a login, invitation, share or upload is in progress
  std::string linkDescription;
  OrderedMap<std::string, std::shared_ptr<Texture>> cachedProfilePictures;
  std::shared_ptr<Texture> profilePicture;
  int profilePictureSize = 128;
};

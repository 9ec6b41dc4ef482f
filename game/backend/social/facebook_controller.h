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
  // Address, picture or none.
  inline static Event<std::string, std::shared_ptr<Texture>> OnProfilePictureLoaded;

  FriendList Friends;
  std::string postTitle = "product_name";
  bool IsAppLiked = false;

  bool IsExecuting() const { return _isExecuting; }
  void Login();  // after a check of the connection
  void Login2();
  void Logout();
  bool IsLoggedIn() const;
  std::string GetUserID() const;       // empty without a login, here and below
  std::string GetAccessToken() const;  // never logged
  void Invite();
  void SetLinkDescription(const std::string& text) { linkDescription = text; }
  void ShareLink();
  void FeedShare();
  void UploadScreenshot();
  void LikeApp();
  void LogAppEvent(const std::string& eventName, const OrderedMap<std::string, std::string>& parameters);
  std::string GetProfilePictureURL(const std::string& userID) const;
  // Only from the network's own address: other players name theirs, and every game in the room asks for it.
  bool LoadFacebookProfilePicture(const std::string& url, bool updateMine, bool fromCache);
  const std::shared_ptr<Texture>& GetMyProfilePicture() const { return profilePicture; }
  void RemoveMyProfilePicture() { profilePicture = nullptr; }
  static bool IsFirstLogin();  // the reward is still due, here and below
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

  // What an operation needs first. Without it the operation ends here and runs anew once it is there.
  void WhenOnline(void (FacebookController::*proceed)());
  bool IsInitialized(void (FacebookController::*again)());
  bool IsLogined(void (FacebookController::*again)());
  SocialNetwork::Answer Answered(
      std::function<void(const SocialResult&)> then);  // clears the busy flag first
  static bool IsCorrectResult(const SocialResult& result);
  static std::string ProductName();  // in the player's language

  bool CanShare(const char* name) const;
  void SendInvite();
  void SendLink();
  void SendFeed();
  void OpenAppPage();
  void SendScreenshot();
  Routine TakeScreenshot();
  Routine GetProfilePicture(std::string url, bool updateMine, bool fromCache);

  bool _isExecuting = false;  // a login, invite, share or upload is under way
  std::string linkDescription;
  OrderedMap<std::string, std::shared_ptr<Texture>> cachedProfilePictures;
  std::shared_ptr<Texture> profilePicture;
  int profilePictureSize = 128;
};

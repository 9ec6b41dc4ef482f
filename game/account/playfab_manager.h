// The game's access to its backend: sign-in, the player's profile, the catalogue, balances, and regular
// checks while signed in.
#pragma once

#include "game/account/catalogue/playfab_game_service.h"
#include "game/account/playfab_store.h"
#include "game/framework/core/singletons.h"
#include "game/framework/rooms/game_modes.h"

class PlayFabManager : public DontDestroyMonoSingleton<PlayFabManager> {
 public:
  static constexpr const char* PackTournamentRewardsSkinsId = "TournamentRewardsPrizesSkins";

  // Raised after each answered check, even if there is no invitation.
  inline static Event<::PlayFabLogin::MaybeInvitation> OnInvitationUpdated;
  Event<> OnInvitationReceivedEvent;
  Event<::PlayFabLogin::FriendList> OnFriendInvitationReceivedEvent;

  // The parts, created on first use as children of this object.
  ::PlayFabLogin& PlayFabLogin();
  ::PlayFabStore& PlayFabStore();
  ::PlayFabGameService& PlayFabGameService();

  std::shared_ptr<PlayerSettingsData> PlayerSettings() const;  // null until the profile has loaded
  std::shared_ptr<PlayerSettingsData::LoadoutData> CurrentLoadout() const;  // null without a profile
  // True if the player only plays with bots, and nobody can join them. That lasts until they first win or end
  // the training. After a win, they can choose to continue it, but then fight monsters together with others.
  bool InTraining(GameMode mode) const;
  bool CanLogIn() const;
  bool IsClientAuthenticated() const;
  void LogIn();
  // Requests the server's version. If it is newer than the game, shows a popup that asks the player to
  // update, and calls neither function.
  void IfUpToDate(Callback then, Callback noAnswer);
  bool CanGetTime() const;

  // To change the profile, pass the changed record as JSON text. It is sent to the backend immediately, after
  // a delay, or with the next push.
  void SetUserData(const UserDataTexts& data, bool sendAfter);
  void SetUserData(const std::string& key, const std::string& value, bool sendAfter);
  void SetUserDataWDelay(const std::string& key, const std::string& value, float timeSec);
  void SendUserData(Callback onDataUpdated = {});
  void SetStatistics(const std::string& key, int value);  // only changes the value in this process
  int GetStatistics(const std::string& key) const;        // 0 when unknown

  void SendCredits(int amount, Callback onSuccess = {});
  void SendGolds(int amount, Callback onSuccess = {});
  // If the catalogue doesn't have the item, logs a warning and calls neither function.
  void BuyItem(const std::string& itemID, const std::string& currency, int price, Callback onSuccess = {},
               Else onFail = {});
  void ConsumeItem(const std::string& itemInstance, int count, Callback onSuccess = {});
  bool GetTime(Callback onSuccess = {});  // true if a request was sent now
  TimeSpan GetDiffTime() const;

  // Copies the list of records with a key such as "Weapon". Returns false if there is no such list.
  template <class T>
  bool TryGetItemInitSettings(const std::string& tag, std::vector<std::shared_ptr<T>>& settings) const {
    const auto* list = _playFabStore ? _playFabStore->ItemInitSettings<T>(tag) : nullptr;
    settings = list ? *list : std::vector<std::shared_ptr<T>>();
    return list != nullptr;
  }
  // These are in progress.cpp. With a negative rating, the first returns the player's own league.
  std::optional<LeagueData> TryGetLeague(std::int64_t rating) const;
  bool TryGetScoresToLevelUp(const std::vector<int>& levels, std::vector<std::int64_t>& scores) const;

  void RaiseOnUpdateUserOnlineStatus(const std::string& playFabId,
                                     const ::PlayFabLogin::UserOnlineStatusInfo& info);
  bool UpdateAvatarUrl(bool reset, Callback onCompleted = {});

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void StartUp();  // runs once: in the first frame, or earlier in LogIn
  void OnLoginSuccess(const std::string& ticket);
  void OnLoginFail();
  void CheckFriendNotificationTags();
  void CheckInvitation();
  void CheckAlreadyLoggedIn();
  Routine SetDataDelay(float timeSec);
  Routine SetTimeDelay(float timeSec);
  void SendOnSuccess();
  std::string CMDGetPlayerSettingsData() const;
  std::string CMDSetTrialTime(const std::vector<std::string>& words);

  Ref<::PlayFabLogin> _playFabLogIn;
  Ref<::PlayFabStore> _playFabStore;
  Ref<::PlayFabGameService> _playFabGameService;
  bool logined = false, started = false;
  std::string sessionTicket;
  bool _pushingNow = false, _timePushingNow = false;
  std::vector<Callback> onTimeSuccess;
};

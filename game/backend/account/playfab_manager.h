// The game's one entry to its backend: sign-in, the player's profile, the catalogue, balances and repeated
// checks.
#pragma once

#include "game/backend/account/playfab_store.h"
#include "game/backend/catalogue/playfab_game_service.h"
#include "game/framework/core/singletons.h"

class PlayFabManager : public DontDestroyMonoSingleton<PlayFabManager> {
 public:
  static constexpr const char* PackTournamentRewardsSkinsId = "TournamentRewardsPrizesSkins";

  // Each answered poll, with none too.
  inline static Event<::PlayFabLogin::MaybeInvitation> OnInvitationUpdated;
  Event<> OnInvitationReceivedEvent;
  Event<::PlayFabLogin::FriendList> OnFriendInvitationReceivedEvent;

  // The parts, made on first use as children of this object.
  ::PlayFabLogin& PlayFabLogin();
  ::PlayFabStore& PlayFabStore();
  ::PlayFabGameService& PlayFabGameService();

  std::shared_ptr<PlayerSettingsData> PlayerSettings() const;  // none before the profile has loaded
  std::shared_ptr<PlayerSettingsData::LoadoutData> CurrentLoadout() const;  // likewise
  bool InTraining() const;  // he hasn't won or ended it yet: he plays among bots, and nobody joins him
  bool CanLogIn() const;
  bool IsClientAuthenticated() const;
  void LogIn();
  // Asks for the server's version. One that is newer ends it here: the player reads that he must update.
  void IfUpToDate(Callback then, Callback noAnswer);
  bool CanGetTime() const;

  // Changing the profile: commit the changed record's text, and push it now, later or with the next push.
  void SetUserData(const UserDataTexts& data, bool sendAfter);
  void SetUserData(const std::string& key, const std::string& value, bool sendAfter);
  void SetUserDataWDelay(const std::string& key, const std::string& value, float timeSec);
  void SendUserData(Callback onDataUpdated = {});
  void SetStatistics(const std::string& key, int value);  // in this process only
  int GetStatistics(const std::string& key) const;        // 0 when unknown

  void SendCredits(int amount, Callback onSuccess = {});
  void SendGolds(int amount, Callback onSuccess = {});
  // What the catalogue lacks isn't asked for: neither callback runs, and a warning says so.
  void BuyItem(const std::string& itemID, const std::string& currency, int price, Callback onSuccess = {},
               Else onFail = {});
  void ConsumeItem(const std::string& itemInstance, int count, Callback onSuccess = {});
  bool GetTime(Callback onSuccess = {});  // true when a request was sent now
  TimeSpan GetDiffTime() const;

  // A new list of the shared records under a list key such as "Weapon"; false when there is none.
  template <class T>
  bool TryGetItemInitSettings(const std::string& tag, std::vector<std::shared_ptr<T>>& settings) const {
    const auto* list = _playFabStore ? _playFabStore->ItemInitSettings<T>(tag) : nullptr;
    settings = list ? *list : std::vector<std::shared_ptr<T>>();
    return list != nullptr;
  }
  std::optional<LeagueData> TryGetLeague(std::int64_t rating) const;
  bool TryGetScoresToLevelUp(const std::vector<int>& levels, std::vector<std::int64_t>& scores) const;

  void RaiseOnUpdateUserOnlineStatus(const std::string& playFabId,
                                     const ::PlayFabLogin::UserOnlineStatusInfo& info);
  bool UpdateAvatarUrl(bool reset, Callback onCompleted = {});

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void StartUp();  // once: at the first frame, or earlier from LogIn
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

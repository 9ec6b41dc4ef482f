// Shows another player's profile: level, league, statistics, where they are, and whether they are a friend.
#pragma once

#include "game/account/playfab_store.h"
#include "game/menu/parts/confirm_popups.h"

class Image;
class ItemStatistics;
class LocalizationTextUI;
class ScrollBar;
class Texture;
class TournamentBadge;

class PopupPlayerProfileView : public HidingPopupView {
 public:
  Ref<SceneObject> loading, list;  // only one of them is shown
  Ref<Text> Nickname, SystemTag, Country;
  Ref<Image> CurrentKillsign, fbImage;
  Ref<SceneObject> fbMask, fbIcon;
  Ref<Text> CurLevelText, CurTotalProgressText;
  Ref<ScrollBar> progressBar;
  Ref<Image> iconImage;  // the icon of the player's league
  Ref<LocalizationTextUI> leagueName;
  Ref<Text> ratingText;
  Ref<TournamentBadge> rank;
  std::vector<Ref<ItemStatistics>> stats;
  Ref<SceneObject> onlineStatus, offlineStatus, inLobbyStatus, inMatchStatus;
  Ref<SceneObject> AddToFriendsButton, RemoveFromFriendsButton, BlockFriendButton, UnblockFriendButton;
  Ref<LocalizationTextUI> removeText;

  using PlayerInfo = PlayFabStore::PlayerInfo;
  void Show(const std::string& playFabId);
  void Show(const std::string& playFabId, const PlayerInfo& info);  // doesn't ask the backend

  void OnBtnAddToFriendsClick();
  void OnBtnRemoveFromFriendsClick();
  void OnBtnBlockFriendClick();
  void OnBtnUnblockFriendClick();
  void OnBtnCopyNicknameClick();

 protected:
  void WhenEnabled() override;

 private:
  bool IsCurrentPlayer() const;
  void OnAnswer(const std::shared_ptr<PlayerInfo>& info);
  void ShowPlayer(const PlayerInfo& info);
  void ShowLevel(const PlayerSettingsData::PlayerProgress& progress);
  void UpdateOnlineStatus(const PlayFabLogin::UserOnlineStatusInfo& status);
  void SwitchButtons(bool isFriend, const std::vector<std::string>& tags);
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& list);
  void OnUpdateUserOnlineStatus(const std::string& id, const PlayFabLogin::UserOnlineStatusInfo& status);
  void OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  // Sends a change of the friendship, and shows the pending popup until the answer arrives.
  using Action = bool (PlayFabLogin::*)(const std::string& id, bool getFriendsList);
  void Do(Action action);
  Routine WaitForResponse();
  void HidePending();

  std::string PlayFabId, AvatarUrl;
  PlayerFace face;
  bool isRequest = false;  // there is an unanswered friend request, from either player
  bool waitingForResponse = false;
  RoutineHandle waiting;
};

// Does nothing if the id is empty or the scene has no such popup.
void ShowPlayerProfile(const std::string& playFabId);

// A player's location as their profile shows it.
std::string CountryText(const std::string& countryCode, const std::string& city);
// `rank` counts from 1; 0 means none yet. `rating25` is the 25th player's rating, or 0.
void ShowRank(TournamentBadge& badge, std::int64_t rank, std::int64_t rating, std::int64_t rating25);

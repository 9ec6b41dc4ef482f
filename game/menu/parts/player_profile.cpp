/*
 * Fills the profile popup and carries out the friendship actions on it. Show() remembers the
 * player's id and activates the popup, which resets it to its loading state; OnAnswer() then shows
 * the details or closes it. Pictures, online status and friend lists arrive later as events, and
 * are matched against the stored id or picture address. The buttons go through Do(), which allows
 * one request at a time and keeps a pending popup up until a result or a timeout.
 */
#include "game/menu/parts/player_profile.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/connection_popups.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/current_league.h"
#include "game/menu/parts/item_statistics.h"
#include "game/menu/parts/whereabouts.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/tournament_badge.h"
#include "services/device/dialogs.h"

namespace {

// How long the pending popup may block the player when no result arrives.
constexpr float kPatience = 15;  // seconds

// True if at least one of the wanted tags is present.
bool Has(const std::vector<std::string>& tags, std::initializer_list<const char*> any) {
  return std::ranges::any_of(any,
                             [&](const char* tag) { return std::ranges::find(tags, tag) != tags.end(); });
}

}

// "DE" and "Berlin" give "DE, Berlin"; a city without a country is not shown.
std::string CountryText(const std::string& countryCode, const std::string& city) {
  if (countryCode.empty()) return Localization::GetValue("unknown", {});
  return city.empty() ? countryCode : countryCode + ", " + city;
}

void ShowRank(TournamentBadge& badge, std::int64_t rank, std::int64_t rating, std::int64_t rating25) {
  // Without a rating to compare with, the badge gets 0 and 1 instead of a zero as the second
  // number. With 1200 and 3000 it gets just those.
  const bool hasShare = rating25 > 0;
  badge.SetTournamentLeaderboardRank(static_cast<int>(rank), hasShare ? static_cast<int>(rating) : 0,
                                     hasShare ? static_cast<int>(rating25) : 1);
}

void PopupPlayerProfileView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  auto& login = Own::Login();
  FacebookController::OnProfilePictureLoaded.Hear(this, &PopupPlayerProfileView::OnProfilePictureLoaded);
  // Whichever of the four requests is answered, the pending popup has to go.
  for (auto* result : {&login.OnAddFriendResult, &login.OnRemoveFriendResult, &login.OnBlockFriendResult,
                       &login.OnAcceptFriendResult})
    result->Hear(this, &PopupPlayerProfileView::HidePending);
  login.OnUpdateUserOnlineStatus.Hear(this, &PopupPlayerProfileView::OnUpdateUserOnlineStatus);
  login.OnFriendsListLoaded.Hear(this, &PopupPlayerProfileView::OnFriendsListLoaded);
  // A request from an earlier showing must not keep the buttons dead.
  waitingForResponse = false;
  loading->SetActive(true);
  list->SetActive(false);
}

void PopupPlayerProfileView::Show(const std::string& playFabId) {
  PlayFabId = playFabId;
  // The previous player's picture goes at once; with no address stored, a late one is ignored as
  // well.
  AvatarUrl.clear();
  ShowProfilePicture(nullptr, fbImage, fbMask, CurrentKillsign);
  Owner().SetActive(true);
  // Without a login the backend isn't asked: the player gets the same message as for a failed
  // answer, and the popup closes.
  if (!PlayFabManager::Instance()->IsClientAuthenticated()) return OnAnswer(nullptr);
  const auto answer = [this, playFabId](const std::shared_ptr<PlayerInfo>& info) {
    // By the time of the answer the popup may be closed or show someone else; this answer is
    // dropped then.
    if (Owner().Active() && playFabId == PlayFabId) OnAnswer(info);
  };
  Own::Store().GetPlayerInfo(playFabId, IfAlive(this, answer), false);
}

void PopupPlayerProfileView::Show(const std::string& playFabId, const PlayerInfo& info) {
  PlayFabId = playFabId;
  Owner().SetActive(true);
  // Comes after the activation, which would otherwise put the loading state back over the details.
  OnAnswer(std::make_shared<PlayerInfo>(info));
}

void PopupPlayerProfileView::OnAnswer(const std::shared_ptr<PlayerInfo>& info) {
  // ShowPlayer() reads these parts without checking them. Others, such as the country or the
  // online status, may be absent.
  if (!info || !info->titleInfo || !info->progress) {
    PlatformUtil::ShowAlert("", Localization::GetValue("Player profile is unavailable now.", {}));
    return Close();
  }
  ShowPlayer(*info);
  loading->SetActive(false);
  list->SetActive(true);
}

// --- the player's details ---

void PopupPlayerProfileView::ShowPlayer(const PlayerInfo& info) {
  // Kept for the confirmation popups and for copying the nickname. The picture is added when it
  // has loaded.
  face = {info.titleInfo->displayName, info.progress->KillSign, info.progress->KillSignColor, nullptr};
  Nickname->text = face.name;
  SystemTag->text = PlayFabId;
  fbIcon->SetActive(PlayFabLogin::IsFacebookFriend(info.facebookInfo));
  UpdateOnlineStatus(info.onlineStatus.value_or(PlayFabLogin::UserOnlineStatusInfo()));
  ShowLeague(info.rating, iconImage, leagueName, ratingText);
  // The service counts ranks from 1 for the player's own profile, and from 0 for others.
  ShowRank(*rank, IsCurrentPlayer() ? info.rank : info.rank + 1, info.rating, info.rating100);
  Country->text = info.info ? CountryText(info.info->CountryCode, info.info->City) : CountryText({}, {});
  ShowKillSign(CurrentKillsign, face.killSign, face.killSignColor);
  ShowLevel(*info.progress);
  // All tiles take their numbers from this one collection, and each picks its own by name.
  ItemStatistics::Statistics statistics;
  for (const StatisticValue& one : info.statistics) statistics.Set(one.name, one.value);
  for (const auto& tile : stats) {
    tile->InitCustom(statistics, info.progress->TimeInBattle);
    tile->UpdateView();
  }
  SwitchButtons(info.isFriend, info.friendTags);
  // Set before the loading starts, since OnProfilePictureLoaded() accepts a picture only for this
  // address.
  AvatarUrl = info.titleInfo->avatarUrl;
  if (!AvatarUrl.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(AvatarUrl, false, false);
}

void PopupPlayerProfileView::ShowLevel(const PlayerSettingsData::PlayerProgress& progress) {
  CurLevelText->text = Format("{0:00}", progress.CurrentLevel);
  CurTotalProgressText->text = ToText(progress.Experience);
  // Without a share the bar keeps its size. The level has at least two digits: 7 is shown as "07".
  if (const auto share = ShareOfLevel(progress)) progressBar->SetSize(*share);
}

void PopupPlayerProfileView::OnProfilePictureLoaded(const std::string& url,
                                                    const std::shared_ptr<Texture>& picture) {
  // The event also reports pictures loaded for other views, so the address must match.
  if (AvatarUrl.empty() || url != AvatarUrl) return;
  face.picture = picture;
  ShowProfilePicture(picture, fbImage, fbMask, CurrentKillsign);
}

void PopupPlayerProfileView::UpdateOnlineStatus(const PlayFabLogin::UserOnlineStatusInfo& status) {
  const Whereabouts where = WhereaboutsOf(status);
  offlineStatus->SetActive(where == Whereabouts::Offline);
  onlineStatus->SetActive(where == Whereabouts::Online);
  inLobbyStatus->SetActive(where == Whereabouts::InLobby);
  inMatchStatus->SetActive(where == Whereabouts::InMatch);
}

void PopupPlayerProfileView::OnUpdateUserOnlineStatus(const std::string& id,
                                                      const PlayFabLogin::UserOnlineStatusInfo& status) {
  // The status may be about some other player; only the one shown here matters.
  if (!PlayFabId.empty() && id == PlayFabId) UpdateOnlineStatus(status);
}

bool PopupPlayerProfileView::IsCurrentPlayer() const {
  return PlayFabId == Own::Id();
}

// --- friendship ---

void PopupPlayerProfileView::SwitchButtons(bool isFriend, const std::vector<std::string>& tags) {
  const bool isMe = IsCurrentPlayer();
  // A stranger can be blocked too, and then has both tags. For such a player nothing but the
  // unblock button is shown.
  const bool isBlocked = Has(tags, {"blocked"}), isBlockedStranger = isBlocked && Has(tags, {"notFriend"});
  const bool isOpen = !isMe && !isBlockedStranger;
  // Also read by OnBtnRemoveFromFriendsClick(), which must do what the button's text says.
  isRequest = Has(tags, {"outgoing", "incoming"});
  removeText->SetLocalizationKey(isRequest ? "player_drop_request" : "player_remove");
  // A friend with the tag "incoming" gets only the remove button, worded as dropping the request.
  // A blocked friend gets both remove and unblock. On the player's own profile all four are
  // hidden.
  AddToFriendsButton->SetActive(isOpen && !isFriend);
  RemoveFromFriendsButton->SetActive(isOpen && isFriend);
  BlockFriendButton->SetActive(isOpen && !isRequest && !isBlocked);
  UnblockFriendButton->SetActive(!isMe && (isBlockedStranger || (isFriend && isBlocked)));
}

void PopupPlayerProfileView::OnFriendsListLoaded(const PlayFabLogin::FriendList& friends) {
  const auto found = std::ranges::find(friends, PlayFabId, &PlayFabLogin::PlayFabFriendInfo::PlayFabId);
  const bool isFriend = found != friends.end();
  // Whoever isn't in the new list is treated as a stranger without tags, so add and block are
  // offered.
  SwitchButtons(isFriend, isFriend ? found->Tags : std::vector<std::string>());
}

void PopupPlayerProfileView::OnBtnAddToFriendsClick() {
  Do(&PlayFabLogin::RequestFriend);
}
void PopupPlayerProfileView::OnBtnUnblockFriendClick() {
  Do(&PlayFabLogin::UnblockPlayer);
}

void PopupPlayerProfileView::OnBtnBlockFriendClick() {
  // Nothing is sent before the player confirms. The popup may be gone by then, hence IfAlive.
  AskAbout<PopupBlockPlayerView>(face, IfAlive(this, [this] { Do(&PlayFabLogin::BlockPlayer); }));
}
void PopupPlayerProfileView::OnBtnRemoveFromFriendsClick() {
  // Dropping a request needs no confirmation, unlike ending a friendship.
  if (isRequest) return Do(&PlayFabLogin::DropRequest);
  AskAbout<PopupDeleteFriendView>(face, IfAlive(this, [this] { Do(&PlayFabLogin::RemoveFriend); }));
}

void PopupPlayerProfileView::OnBtnCopyNicknameClick() {
  Device::SetClipboard(face.name);
}

void PopupPlayerProfileView::Do(Action action) {
  // If the action returns false, no pending popup opens, as there would be no result to close it.
  // The `true` asks for the friends list as well; when it comes, OnFriendsListLoaded() switches
  // the buttons.
  if (waitingForResponse || !(Own::Login().*action)(PlayFabId, true)) return;
  waitingForResponse = true;
  ShowPopup<PopupPending>();
  // The handle is kept so that an answer in time can stop the countdown.
  waiting = StartRoutine(WaitForResponse());
}

Routine PopupPlayerProfileView::WaitForResponse() {
  co_await Seconds(kPatience);
  HidePending();
}

void PopupPlayerProfileView::HidePending() {
  // Results and the timeout both end here. The first one clears the flag; later calls find it
  // false and leave the popups alone.
  if (!std::exchange(waitingForResponse, false)) return;
  StopRoutine(waiting);
  if (auto* pending = PopupManager::Instance()->GetRegisteredPopup<PopupPending>()) pending->Close();
}

void ShowPlayerProfile(const std::string& playFabId) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupPlayerProfileView>();
  if (popup && !playFabId.empty()) popup->Show(playFabId);
}

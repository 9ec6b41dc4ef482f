// The link to the social network, and the list of friends on the player's own page.
#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "game/menu/friends/social_friends.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/profile.h"
#include "game/menu/social/social_link.h"

using namespace MenuLook;
using namespace SocialLook;

namespace {

constexpr float kFriend = 92;
// The statistics above the list are two rows of tiles 168 high, each followed by a gap. The 168
// must match kStat in profile.cpp, or the list would overlap the tiles or leave a hole.
constexpr float kBelowStatistics = 2 * (168 + Look::kGap);

void BuildSocialFriend(SceneObject& row) {
  PlaceOf(row) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFriend}};
  row.Add<Mask>();
  Plate(row, "Ground", Place());
  auto& item = row.Add<SocialFriendItem>();
  item.killsignIcon = &AddSign(row, {Anchor::Left, {10, 0}, {72, 72}}, 8).killSign;
  item.levelText = &Caption(row, "levelText", {Anchor::Left, {96, 0}, {60, 44}}, "", 32);
  item.levelText->color = Look::kAccent;
  // The insets keep the name clear of its neighbours: the level ends at 96 + 60 = 156, and on the
  // right the icon reaches 212 + 44 = 256 units in from the edge.
  item.nickNameText = &PlayerName(row, "nickNameText", Place::Fill({.left = 172, .right = 270}), 36);
  item.iconImage = &Picture(row, "iconImage", {Anchor::Right, {-212, 0}, {44, 44}}, "Sprites/league");
  item.ratingText = &Caption(row, "ratingText", {Anchor::Right, {-74, 0}, {130, 48}}, "", 38, Anchor::Right);
  const auto addDot = [&row](const char* name, Color color) {
    return &Picture(row, name, {Anchor::Right, {-24, 0}, {26, 26}}, "Sprites/circle", color).Owner();
  };
  item.onlineStatus = addDot("onlineStatus", Look::kGood);
  item.offlineStatus = addDot("offlineStatus", Look::kFaintText.WithAlpha(0.5f));
}

}

// The manager goes on the area itself, where AddSocialFriends later fetches it to bind its
// disconnect button. Only DisconnectedState is set here; a caller that offers a way to disconnect
// must set ConnectedState on the returned link.
LinkSocialButton& AddSocialLink(SceneObject& area) {
  auto& manager = area.Add<SocialPlatformManager>();
  SceneObject& object = area.AddChild("Link");
  PlaceOf(object) = Place();
  auto& link = object.Add<LinkSocialButton>();
  manager.FacebookButton = &link;
  Button& connect = PlainButton(object, "btnConnectFacebook", Place(), "social_connect");
  connect.Child<Text>("Label").wraps = true;
  connect.OnClick.Add(&manager, &SocialPlatformManager::OnLoginFacebookButtonClick);
  link.DisconnectedState = &connect.Owner();
  return link;
}

// Needs FillProfile to have run: the btnFBConnect holder, the tabs controller and the Overview
// panel come from there and are used at once.
void AddSocialFriends(const Menu& menu) {
  const PlayerProfileController& page = *menu.pages.Find<PlayerProfileController>();
  SceneObject& connect = *page.View().btnFBConnect;
  PlaceOf(connect).size.x = kColumn;
  LinkSocialButton& link = AddSocialLink(connect);
  Button& disconnect = PlainButton(link.Owner(), "btnDisconnectFacebook", Place(), "social_disconnect");
  disconnect.OnClick.Add(connect.Get<SocialPlatformManager>(),
                         &SocialPlatformManager::OnLogoutFacebookButtonClick);
  link.ConnectedState = &disconnect.Owner();

  SceneObject& overview = *page.tabsController->Owner().FindChild("Overview");
  SceneObject& area = overview.AddChild("SocialFriends");
  PlaceOf(area) = Place::Fill({.right = kColumn + Look::kGap, .top = kBelowStatistics});
  auto& list = area.Add<SocialFriendsList>();
  list.scrollRect = &Child<ScrollView>(area, "List");
  list.scrollRect->place = Place();
  list.scrollRect->MakeColumn(12);
  list.rows.row = std::make_shared<Template>(BuildSocialFriend);
  list.rows.content = list.scrollRect->content;
  list.rows.empty = &Empty(area, "friends", "profile_no_friends");
  list.rows.empty->SetActive(false);
  // Anchored by its right edge, a 64-wide arrow at 64 - kColumn has its left edge at -kColumn, one
  // gap to the right of the list.
  constexpr float kBeside = 64 - kColumn;
  // The arrows are children of the overview, since they stand outside the list's area. The lower
  // one is raised by kFinger and a gap to clear the connect button.
  AddScrollHints(overview, *list.scrollRect, {Anchor::TopRight, {kBeside, -kBelowStatistics}, kArrow},
                 {Anchor::BottomRight, {kBeside, kFinger + Look::kGap}, kArrow});
}

// The friends page: tabs on the left, and the lists and the search on the right.
#include "game/menu/friends/friends.h"
#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/friends/friend_list.h"
#include "game/menu/friends/recent_teams.h"
#include "game/menu/friends/search_friend.h"
#include "game/menu/parts/sleeping_rows.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/social_link.h"

using namespace MenuLook;
using namespace SocialLook;
using Friends::FriendItem;

namespace {

constexpr float kBetween = 12;
// Three sub-tabs and the two gaps between them fill exactly five columns.
constexpr float kSubTab = 84, kSubTabWidth = (Columns(5) - 2 * Look::kGap) / 3;
constexpr float kWide = 310, kJoin = 200, kHigh = 86;  // sizes of the buttons in a row
constexpr float kState = 690;                          // position of the text that says where the friend is

// --- a row ---

void AddIdentity(SceneObject& row, FriendItem& item) {
  const Sign sign = AddSign(row, {Anchor::Left, {14, 0}, {82, 82}}, 8);
  item.killsignIcon = &sign.killSign;
  item.fbProfilePicture = &sign.picture;
  item.fbProfilePictureMask = &sign.frame;
  item.fbIcon =
      &Picture(row, "fbIcon", {Anchor::Left, {74, -28}, {32, 32}}, "Sprites/friends", Look::kGood).Owner();
  item.nickNameText = &PlayerName(row, "nickNameText", {Anchor::TopLeft, {118, -12}, {540, 48}}, 38);
  // The lower line of the row, from left to right: the level ends at 118 + 60 = 178, the league
  // starts at 188, and the right-aligned rating ends at 540 + 110 = 650, before the state at
  // kState = 690.
  item.levelText =
      &Caption(row, "levelText", {Anchor::BottomLeft, {118, 12}, {60, 36}}, "", kSmallest, Anchor::Left);
  item.levelText->color = Look::kAccent;
  const SignedWords league =
      AddSignedWords(row, "League", {Anchor::BottomLeft, {188, 12}, {0, 36}}, "league", 32, "", 30);
  league.words.color = Look::kFaintText;
  item.iconImage = &league.sign;
  item.leagueName = &league.words.With<LocalizationTextUI>();
  item.ratingText =
      &Caption(row, "ratingText", {Anchor::BottomLeft, {540, 12}, {110, 36}}, "", kSmallest, Anchor::Right);
}

void AddStates(SceneObject& row, FriendItem& item) {
  // All six labels share this place, so they would cover each other if more than one were active.
  // Each is stored in item, so that they can be switched one by one.
  const Place state{Anchor::Left, {kState, 0}, {0, 44}};
  item.onlineStatus = AddState(row, "onlineStatus", state, "state_online", Look::kGood);
  item.offlineStatus = AddState(row, "offlineStatus", state, "state_offline", Look::kFaintText);
  item.inLobbyStatus = AddState(row, "inLobbyStatus", state, "state_lobby", kInSquad);
  item.inMatchStatus = AddState(row, "inMatchStatus", state, "state_match", Look::kGold);
  item.waitingForApproval = AddState(row, "waitingForApproval", state, "friends_waiting", Look::kFaintText);
  item.inBlackList = AddState(row, "inBlackList", state, "friends_is_blocked", Look::kFaintText);
}

// Adds the buttons of a row. They are aligned to the right edge, because their number differs.
void AddActions(SceneObject& row, FriendItem& item) {
  SceneObject& actions = row.AddChild("Actions");
  // Pinned at its right edge with a width of 0, the container gets its width from FitToContent and
  // so grows to the left. The height stays kFinger, as fitting it is turned off.
  PlaceOf(actions) = {Anchor::Right, {-8, 0}, {0, kFinger}};
  actions.Add<Row>().spacing = 4;
  actions.Add<FitToContent>().height = false;
  using Press = void (FriendItem::*)();
  // Makes the object that item keeps for one action. The buttons go inside it, so that showing or
  // hiding the holder covers its whole group, such as accept and decline.
  const auto addHolder = [&actions](const char* name, float width) {
    SceneObject& holder = actions.AddChild(name);
    PlaceOf(holder) = {Anchor::TopLeft, {0, 0}, {width, kFinger}};
    return Ref<SceneObject>(&holder);
  };
  const auto addGreen = [&](const Ref<SceneObject>& holder, const char* name, const char* key, float width,
                            Press press) {
    PlainButton(*holder, name, {Anchor::Left, {0, 0}, {width, kHigh}}, key, Look::kGood)
        .OnClick.Add(&item, press);
  };
  const auto addFaint = [&](const Ref<SceneObject>& holder, const char* name, const char* icon, Press press) {
    Button& button = BareButton(*holder, name, {Anchor::Right, {0, 0}, {kFinger, kFinger}});
    Picture(button.Owner(), "Icon", {Anchor::Center, {0, 0}, {46, 46}}, std::string("Sprites/") + icon,
            Look::kFaintText);
    button.OnClick.Add(&item, press);
  };
  item.JoinMatch = addHolder("JoinMatch", kJoin);
  addGreen(item.JoinMatch, "btnJoin", "friends_join", kJoin, &FriendItem::OnJoinMatchButtonClick);
  item.Add = addHolder("Add", kWide);
  addGreen(item.Add, "btnAdd", "player_add", kWide, &FriendItem::OnAddFriendButtonClick);
  item.BlackList = addHolder("BlackList", kWide);
  addGreen(item.BlackList, "btnUnblock", "player_unblock", kWide, &FriendItem::OnUnblockFriendButtonClick);
  // Wide enough for two buttons: the green one takes kWide at the left, the faint one kFinger at
  // the right, and 4 units stay between them, like the spacing of the row.
  item.Request = addHolder("Request", kWide + 4 + kFinger);
  addGreen(item.Request, "btnAccept", "friends_accept", kWide, &FriendItem::OnAcceptFriendButtonClick);
  addFaint(item.Request, "btnDecline", "close", &FriendItem::OnDeclineButtonClick);
  item.Outgoing = addHolder("Outgoing", kFinger);
  // Taking back one's own request goes through the same handler as declining someone else's.
  addFaint(item.Outgoing, "btnTakeBack", "close", &FriendItem::OnDeclineButtonClick);
  item.Delete = addHolder("Delete", kFinger);
  addFaint(item.Delete, "btnDelete", "close", &FriendItem::OnRemoveFriendButtonClick);
  item.Block = addHolder("Block", kFinger);
  addFaint(item.Block, "btnBlock", "block", &FriendItem::OnBlockFriendButtonClick);
}

// Builds the row of a friend. Pressing it next to its buttons opens the friend's profile.
void BuildFriend(SceneObject& row) {
  // Stretches across the parent and hangs from its top edge. AddSearch counts on that when it
  // shifts the row down by changing just position.y.
  PlaceOf(row) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFinger}};
  auto& item = row.Add<FriendItem>();
  SceneObject& inside = row.AddChild("Inside");
  PlaceOf(inside) = Place();
  inside.Add<Mask>();  // skips drawing rows that are scrolled out of view
  // Fills the whole row and is added before the other parts, so that the action buttons lie above
  // it and get their own presses.
  Button& more = BareButton(inside, "btnMoreOptions", Place());
  more.With<Image>().tint = kPlate;
  more.OnClick.Add(&item, &FriendItem::OnMoreOptionsClick);
  AddIdentity(inside, item);
  AddStates(inside, item);
  AddActions(inside, item);
}

// --- the lists ---

ScrollView& AddRows(SceneObject& panel) {
  auto& rows = Child<ScrollView>(panel, "List");
  rows.place = Place();
  rows.MakeColumn(kBetween);
  rows.With<SleepingRows>();
  return rows;
}

// Adds a news mark to a tab and returns it hidden, for the caller to store. The label is narrowed
// by 50 units at both sides to keep clear of the mark.
SceneObject& HiddenNews(Toggle& tab) {
  tab.Child<Text>("Label").place = Place::Fill({.left = 50, .right = 50});
  SceneObject& news = News(tab.Owner());
  news.SetActive(false);
  return news;
}

// Connects one section of the friend list with its panel and its tab. AddMainList uses it for
// sections 0 to 2, and FillFriends for section 3, the blocked players.
void FillSection(FriendList::Section& section, SceneObject& panel, Toggle& tab, const char* icon,
                 const char* emptyKey) {
  section.scrollRect = &AddRows(panel);
  section.emptyHint = &Empty(panel, icon, emptyKey);
  section.notification = &HiddenNews(tab);
}

void AddMainList(SceneObject& panel, FriendList& list) {
  // Tab titles, panel names, kEmpty and list.sections go by the same index: 0 is friends, 1
  // outgoing requests, 2 incoming ones. Reordering one of them means reordering all four.
  const auto tabs = Tabs(panel, {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kSubTab}},
                         {"friends_accepted", "friends_outgoing", "friends_requests"});
  for (const auto& tab : tabs) {
    tab->place.size = {kSubTabWidth, kSubTab};
    tab->With<Image>().tint = kPlate;
  }
  // The panels start kSubTab + kBetween = 96 units below the top, under the row of sub-tabs.
  TabsController& panels =
      Panels(panel, Place::Fill({.top = kSubTab + kBetween}), tabs, {"Online", "Outgoing", "Requests"});
  list.tabsController = &panels;
  constexpr std::array kEmpty{"friends_none", "friends_none_asked", "friends_no_requests"};
  for (std::size_t i = 0; i < tabs.size(); ++i) {
    FillSection(list.sections[i], *panels.Owner().Children()[i], *tabs[i], "friends", kEmpty[i]);
    list.sections[i].title = &tabs[i]->Child<Text>("Label").With<LocalizationTextUI>();
  }
}

void AddRecentTeams(SceneObject& panel, FriendList& list) {
  auto& recent = panel.Add<RecentTeams>();
  recent.friendListController = &list;
  recent.scrollRect = &AddRows(panel);
  recent.rows.content = recent.scrollRect->content;
  // Takes the row template that FillFriends has put into list.row, so that assignment has to come
  // before this call.
  recent.rows.row = list.row;
  recent.rows.empty = &Empty(panel, "squad", "friends_none_met");
  list.recentTeams = &recent;
}

void AddSearch(SceneObject& panel, FriendList& list) {
  auto& search = panel.Add<SearchFriend>();
  search.friendListController = &list;
  list.search = &search;
  auto& field = Child<InputField>(panel, "inputField");
  field.place = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFinger}};
  Picture(field.Owner(), "Icon", {Anchor::Left, {30, 0}, {52, 52}}, "Sprites/search", Look::kFaintText);
  // The icon ends at 30 + 52 = 82, so the typed text and the placeholder, both starting at 112,
  // leave 30 units after it.
  for (const auto& part : {field.shownText, field.placeholder}) {
    part->place = Place::Fill({.left = 112, .right = 28});
    part->size = 42;
  }
  field.placeholder->With<LocalizationTextUI>().SetLocalizationKey("friends_search_field");
  field.OnPressed.Add(&search, &SearchFriend::OnTextPressed);
  field.OnTyped.Add(&search, &SearchFriend::OnTextChanging);
  field.OnEditEnded.Add(&search, &SearchFriend::OnTextChanged);
  search.inputField = &field;
  search.defaultHint = &Empty(panel, "search", "friends_search_hint");
  search.rejectHint = &Empty(panel, "close", "friends_search_nobody");
  SceneObject& found = panel.AddChild("Found");
  // The search has a single row, built once in place instead of from the template. BuildFriend
  // sets the whole place, so the shift below the input field has to follow it.
  BuildFriend(found);
  PlaceOf(found).position.y = -kFinger - Look::kGap;
  search.item = found.Get<FriendItem>();
}

// --- below the tabs ---

void AddFoot(SceneObject& page, FriendsController& controller) {
  // The social link and the hint about blocked players occupy the same corner under the tabs. The
  // controller gets both, so that it can switch between them.
  SceneObject& common = page.AddChild("commonBottomMenu");
  PlaceOf(common) = {Anchor::BottomLeft, {kEdge, kEdge}, {kColumn, kFinger}};
  controller.commonBottomMenu = &common;
  LinkSocialButton& link = AddSocialLink(common);
  // Nested in the link button's object and stretched over it, then handed over as its
  // ConnectedState.
  Button& invite = PlainButton(link.Owner(), "btnInviteFriends", Place(), "friends_invite");
  invite.OnClick.Add(&controller.View(), &FriendsView::OnBtnInviteFriendsClick);
  link.ConnectedState = &invite.Owner();

  Text& blocked = Localized(page, "blackListBottomMenu", {Anchor::BottomLeft, {kEdge, kEdge}, {kColumn, 260}},
                            "friends_blocked_hint", kSmallest, Anchor::BottomLeft);
  blocked.wraps = true;
  blocked.color = Look::kFaintText;
  controller.blackListBottomMenu = &blocked.Owner();
}

}

// Order matters here: the panels need the tabs, and list.row has to be set before AddRecentTeams
// copies it. The panel names and the areas filled below follow the order of the side tabs.
void FillFriends(const Menu& menu) {
  FriendsController& controller = *menu.pages.Find<FriendsController>();
  SceneObject& page = controller.Owner();
  AddHeader(controller.View(), "friends_title", {}, &FriendsView::OnBtnBackClick);
  const auto tabs =
      SideTabs(page, {"friends_title", "friends_recent", "friends_search", "friends_black_list"});
  TabsController& panels =
      Panels(page, Rest(kColumn), tabs, {"MainList", "RecentTeams", "Search", "BlackList"});
  controller.tabsController = &panels;

  auto& list = page.Add<FriendList>();
  list.row = std::make_shared<Template>(BuildFriend);
  const auto& areas = panels.Owner().Children();
  AddMainList(*areas[0], list);
  AddRecentTeams(*areas[1], list);
  AddSearch(*areas[2], list);
  FillSection(list.sections[3], *areas[3], *tabs[3], "block", "friends_none_blocked");
  // The first tab's mark belongs to the list and the second's to the controller. The search tab
  // gets none, and the blocked tab got its own from FillSection.
  list.gameTabNotification = &HiddenNews(*tabs[0]);
  controller.recentTeamsTabNotification = &HiddenNews(*tabs[1]);
  AddFoot(page, controller);
}

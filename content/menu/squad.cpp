// The squad page: on the left the friends the host can invite, on the right the four places of the squad.
#include "content/menu/squad.h"

#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "engine/storage/picture.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/own_game.h"
#include "game/menu/squad/squad_room_watch.h"

using namespace MenuLook;
using MatchLobby::FriendItem;

namespace {

constexpr float kListWidth = Columns(2), kRow = 126, kInvite = 190;
constexpr float kSquadWidth = Columns(4), kHeading = 60, kPlace = 560;  // kHeading and kPlace are heights

// Adds a default kill sign, which is shown until the player's own has loaded.
template <class Item>
void AddSign(SceneObject& parent, const Place& place, float margin, Item& item) {
  // Works for FriendItem and SquadMemberItem alike, as long as both have the three fields set
  // below.
  const auto sign = SocialLook::AddSign(parent, place, margin);
  sign.killSign.sprite = Resources::Load<Sprite>("Textures/GUI/Images_Killsigns/image_killsign_00");
  item.killsignIcon = &sign.killSign;
  item.fbProfilePicture = &sign.picture;
  item.fbProfilePictureMask = &sign.frame;
}

// --- friends to invite ---

// Builds the row of a friend. Pressing it next to "Invite" opens the friend's profile.
void BuildFriend(SceneObject& row) {
  PlaceOf(row) = {Anchor::TopLeft, {0, 0}, {kListWidth, kRow}};
  row.Add<Mask>();  // skips drawing rows that are scrolled out of view
  Plate(row, "Ground", Place());
  auto& item = row.Add<FriendItem>();
  // The inset of 190 + 8 = 198 ends this button where the invite button begins, which is 190 wide
  // and 8 from the right edge. Change both together, or the two will overlap.
  Button& more = BareButton(row, "btnMoreOptions", Place::Fill({.right = kInvite + 8}));
  more.OnClick.Add(&item, &FriendItem::OnMoreOptionsClick);
  AddSign(row, {Anchor::Left, {16, 0}, {80, 80}}, 8, item);
  item.fbIcon =
      &Picture(row, "fbIcon", {Anchor::Left, {68, -28}, {36, 36}}, "Sprites/friends", Look::kAccent).Owner();
  item.nickNameText = &PlayerName(row, "nickNameText", {Anchor::TopLeft, {112, -4}, {270, 76}}, 34);
  item.nickNameText->wraps = true;
  // The three states share one place, so they would overlap if more than one were shown.
  const Place below{Anchor::BottomLeft, {112, 12}, {0, 36}};
  item.onlineStatus = SocialLook::AddState(row, "onlineStatus", below, "state_online", Look::kGood);
  item.inMatchStatus = SocialLook::AddState(row, "inMatchStatus", below, "state_match", Look::kGold);
  item.offlineStatus = SocialLook::AddState(row, "offlineStatus", below, "state_offline", Look::kFaintText);
  // The button and the text that follows a request share this place; `item` gets both objects so
  // that one can replace the other.
  const Place right{Anchor::Right, {-8, 0}, {kInvite, kFinger}};
  Button& invite = PlainButton(row, "btnInvite", right, "squad_invite");
  invite.OnClick.Add(&item, &FriendItem::OnInviteFriendButtonClick);
  item.btnInvite = &invite.Owner();
  Text& asked = Localized(row, "waitingForResponse", right, "squad_asked");
  asked.color = Look::kFaintText;
  item.waitingForResponse = &asked.Owner();
}

// Prepares one tab's list without adding friends: `list` gets the template for its rows, the
// scroll view to put them in and the hint for an empty list.
void AddList(SceneObject& panel, MatchLobby::FriendItems& list, const std::string& emptyKey) {
  // Static, so that both lists share the template made by the first call. BuildFriend must
  // therefore not depend on the panel it is used in.
  static const auto row = std::make_shared<Template>(BuildFriend);
  list.friendItemTemplate = row;
  list.scrollRect = &Child<ScrollView>(panel, "List");
  list.scrollRect->place = Place();
  list.scrollRect->MakeColumn(16);
  list.emptyListHint = &Empty(panel, "friends", emptyKey);
  list.emptyListHint->SetActive(false);  // until the list has loaded
}

void AddSidebar(MatchLobbyController& lobby) {
  SceneObject& sidebar = lobby.Owner().AddChild("Sidebar");
  PlaceOf(sidebar) = LeftArea(kListWidth);
  lobby.sidebar = &sidebar;
  const auto tabs =
      Tabs(sidebar, {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFinger}}, {"squad_friends", "squad_recent"});
  const Place below = Place::Fill({.top = kBelowTabs - kTop});
  TabsController& panels = Panels(sidebar, below, tabs, {"Friends", "Recent"});
  lobby.tabsController = &panels;
  // FindChild looks for the names given to Panels above. They must match exactly, since the result
  // is dereferenced directly.
  AddList(*panels.Owner().FindChild("Friends"), lobby.friendItems, "squad_no_friends");
  AddList(*panels.Owner().FindChild("Recent"), lobby.notFriendItems, "squad_no_recent");
}

// --- the squad ---

SceneObject& AddAnswer(SceneObject& place, const std::string& key, Color color) {
  // `key` is both the object's name and the key of its text. The answers of a place share one
  // strip at the bottom, so only one may show at a time.
  Text& answer = Localized(place, key, {Anchor::Bottom, {0, 46}, {kColumn - 24, 44}}, key, 32);
  answer.color = color;
  return answer.Owner();
}

// Builds the look of a taken place. The button that opens the member's options fills all of it, so
// the kick button is added later to lie in front.
void FillPlace(SceneObject& taken, SquadMemberItem& item, const std::string& readyKey) {
  BareButton(taken, "btnMoreOptions", Place()).OnClick.Add(&item, &SquadMemberItem::OnMoreOptionsClick);
  AddSign(taken, {Anchor::Center, {0, 50}, {190, 190}}, 20, item);
  item.nickNameText =
      &PlayerName(taken, "nickNameText", {Anchor::Bottom, {0, 94}, {kColumn - 24, 92}}, 38, Anchor::Center);
  item.nickNameText->wraps = true;
  item.statusWaiting = &AddAnswer(taken, "squad_asked", Look::kFaintText);
  item.statusBusy = &AddAnswer(taken, "squad_busy", Look::kFaintText);
  item.statusReady = &AddAnswer(taken, readyKey, Look::kGood);
  // Has to follow the assignments above: statusReady is empty until then.
  item.UpdateStatus(item.statusReady);
  Button& kick = IconButton(taken, "btnKickOut", {Anchor::TopRight, {0, 0}, {kFinger, kFinger}}, "close");
  kick.OnClick.Add(&item, &SquadMemberItem::OnKickOutButtonClick);
  item.btnKickOut = &kick.Owner();
}

// Adds a place for a member. Number 0 is the host's.
SquadMemberItem& AddPlace(SceneObject& squad, int number) {
  // Each place is one column plus one gap further right; number 2 starts at 2 * (kColumn + kGap).
  const float left = static_cast<float>(number) * (kColumn + Look::kGap);
  const Place place{Anchor::TopLeft, {left, -kHeading - Look::kGap}, {kColumn, kPlace}};
  SceneObject& object = Plate(squad, "Place" + std::to_string(number), place).Owner();
  auto& item = object.Add<SquadMemberItem>();
  SceneObject& taken = object.AddChild("activeState");
  PlaceOf(taken) = Place();
  // A new place shows as free: this half is hidden, while inactiveState stays visible.
  taken.SetActive(false);
  item.activeState = &taken;
  // The host has no separate label: in place 0 the "ready" answer simply uses the text
  // "squad_host".
  FillPlace(taken, item, number == 0 ? "squad_host" : "squad_ready");
  SceneObject& free = object.AddChild("inactiveState");
  PlaceOf(free) = Place();
  item.inactiveState = &free;
  if (number == 0) {
    Busy(free);  // until the host's name has loaded
  } else {
    Picture(free, "Plus", {Anchor::Center, {0, 40}, {110, 110}}, "Sprites/plus", Look::kFaintText);
    Localized(free, "Free", {Anchor::Center, {0, -70}, {kColumn - 24, 80}}, "squad_free").color =
        Look::kFaintText;
  }
  return item;
}

LocalizationTextUI& AddModeText(SceneObject& heading, const std::string& name, Color color) {
  Text& text = Caption(heading, name, {Anchor::TopLeft, {0, 0}, {0, kHeading}}, "", Look::kHeading);
  text.color = color;
  // Only the width follows the text, from the 0 given above; the height stays kHeading. The
  // heading's Row can thus put the second text right behind the first.
  text.With<FitToContent>().height = false;
  return text.With<LocalizationTextUI>();
}

// Centres the squad while the list next to it is hidden.
class BesideList : public Component {
 public:
  Ref<SceneObject> squad;

 private:
  void WhenEnabled() override { PlaceOf(*squad) = RightArea(kSquadWidth); }
  // Mirrors the place that AddSquad starts with. The check covers a squad that is unset or already
  // destroyed, for instance when the whole page goes away.
  void WhenDisabled() override {
    if (squad) PlaceOf(*squad) = {Anchor::Top, {0, -kTop}, {kSquadWidth, kHeading + Look::kGap + kPlace}};
  }
};

void AddSquad(MatchLobbyController& lobby) {
  SceneObject& squad = lobby.Owner().AddChild("Squad");
  PlaceOf(squad) = {Anchor::Top, {0, -kTop}, {kSquadWidth, kHeading + Look::kGap + kPlace}};
  // WhenEnabled uses `squad` without a check, so it must be set before the sidebar is first
  // enabled. That holds because pages are still hidden while they are filled.
  lobby.sidebar->Add<BesideList>().squad = &squad;
  SceneObject& heading = squad.AddChild("Heading");
  PlaceOf(heading) = {Anchor::TopLeft, {0, 0}, {kSquadWidth, kHeading}};
  heading.Add<Row>().spacing = Look::kGap;
  lobby.View().globalModeText = &AddModeText(heading, "globalModeText", Look::kText);
  lobby.View().gameModeText = &AddModeText(heading, "gameModeText", Look::kFaintText);
  lobby.inviterItem = &AddPlace(squad, 0);
  // Place 0 belongs to inviterItem, so place n goes with socketItems[n - 1]: place 1 fills index
  // 0, place 3 index 2.
  for (int number = 1; number <= std::ssize(lobby.socketItems); ++number)
    lobby.socketItems[number - 1] = &AddPlace(squad, number);
}

// Adds the start button, at the same position as "Battle" on the page before. The text next to it says
// whether the squad's members will be on the same side.
void AddStart(MatchLobbyView& view) {
  const Place place{Anchor::BottomRight, {-kEdge, kEdge}, {Columns(2), 180}};
  // One button width and one gap left of `place`, so the text ends kGap before the button.
  const Place beside{Anchor::BottomRight, {-kEdge - Columns(2) - Look::kGap, kEdge}, {Columns(2), 180}};
  Text& sides = Localized(view.Owner(), "sidesText", beside, "", 34, Anchor::Left);
  sides.wraps = true;
  view.sidesText = sides.Get<LocalizationTextUI>();
  Button& start = PlainButton(view.Owner(), "btnStart", place, "btn_start", Look::kAccent);
  start.Child<Text>("Label").size = 84;
  GiveSound(start, "start");
  start.OnClick.Add(&view, &MatchLobbyView::OnBtnStartClick);
  view.btnStart = &start.Owner();
  // A plate without a handler at the start button's place, for players who have to wait for the
  // host. The view gets both objects so that it can show one of them.
  SceneObject& waiting = Plate(view.Owner(), "btnWaiting", place).Owner();
  Localized(waiting, "Text", Place::Fill({.left = 24, .right = 24}), "squad_wait_for_host", Look::kHeading)
      .wraps = true;
  view.btnWaiting = &waiting;
}

}

void MakeSquad(const Menu& menu) {
  NewPage<MatchLobbyController>(menu, "Squad");
  NewPage<OwnGameController>(menu, "OwnGame");
}

// Needs the pages from MakeSquad, since Find's result is dereferenced. AddSidebar comes before
// AddSquad, which attaches BesideList to the sidebar.
void FillSquad(const Menu& menu) {
  MatchLobbyController& lobby = *menu.pages.Find<MatchLobbyController>();
  lobby.Owner().Add<SquadRoomWatch>();
  AddHeader(lobby.View(), "squad_title", {}, &MatchLobbyView::OnBtnBackClick);
  AddSidebar(lobby);
  AddSquad(lobby);
  AddStart(lobby.View());
  FillOwnGame(menu);
  AddLobbyPopups(menu);
  AddInvitations(menu);
}

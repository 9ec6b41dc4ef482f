// Notices over the menu's pages: invitations, friend requests, and questions and news about a squad.
#include "content/menu/home.h"
#include "content/menu/menu.h"
#include "content/menu/squad.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/widget_animator.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/notification_item.h"
#include "game/menu/squad/notification_stack.h"

using namespace MenuLook;

namespace {

constexpr float kNotice = 142;  // height of a notice
constexpr float kAnswer = 180;  // height of the answer button of popups that fill the screen
constexpr float kFadeSeconds = 0.3f;
constexpr Vec2 kQuestion{900, 420};

// --- one notice ---

// A notice: who sent it, what it is about, and the buttons for rejecting and accepting it.
struct Notice {
  // `what` is a row, so a caller can add more after the sentence, as BuildNotice does with the
  // region's name.
  Ref<SceneObject> object, what, fbIcon;
  Ref<Text> name;
};
// Builds one kind of notice inside a row and binds its buttons to the given handlers of the row's
// item. It fills the whole row, so two kinds in the same row lie on top of each other.
Notice AddNotice(SceneObject& row, NotificationItem& item, const std::string& name, const std::string& key,
                 void (NotificationItem::*accept)(), void (NotificationItem::*reject)()) {
  SceneObject& object = row.AddChild(name);
  PlaceOf(object) = Place();
  // Space for the two buttons on the right: 16 units at the edge, the tick, 16 units, the cross,
  // and 16 more before the text.
  const float texts = 124, buttons = 2 * (kFinger + 16) + 16;
  const auto line = [&](float y, float height) {
    // Stretches with the row. The negative width is added to the row's own, so a row of 900 units
    // leaves 900 - 124 - `buttons` for the text.
    return Place{{0, 0.5f}, {1, 0.5f}, {0, 0.5f}, {texts, y}, {-texts - buttons, height}};
  };
  const auto addButton = [&](const char* button, float right, const char* icon) -> Button& {
    Button& answer = IconButton(object, button, {Anchor::Right, {-right, 0}, {kFinger, kFinger}}, icon);
    answer.With<Deliberate>();  // notices appear by themselves
    return answer;
  };
  Notice notice;
  notice.object = &object;
  notice.name = &PlayerName(object, "NickName", line(30, 76), 38);
  notice.name->wraps = true;
  notice.fbIcon =
      &Picture(object, "FBIcon", {Anchor::Left, {84, -28}, {36, 36}}, "Sprites/friends", Look::kAccent)
           .Owner();
  notice.what = &object.AddChild("What");
  PlaceOf(*notice.what) = line(-28, 44);
  notice.what->Add<Row>().spacing = 12;
  Text& what = Localized(*notice.what, "Text", {Anchor::TopLeft, {0, 0}, {0, 44}}, key);
  what.color = Look::kFaintText;
  // The width starts at 0 and follows the translated text, so that the next item in the row comes
  // right after it. The height stays at 44.
  what.With<FitToContent>().height = false;
  addButton("btnReject", kFinger + 32, "close").OnClick.Add(&item, reject);
  Button& tick = addButton("btnAccept", 16, "check");
  tick.With<Image>().tint = Look::kGood;
  tick.OnClick.Add(&item, accept);
  return notice;
}

// Builds the rows for notificationItemTemplate. Each row contains both kinds of notice, an
// invitation to a match and a friend request, and its NotificationItem gets references to the
// parts of both.
void BuildNotice(SceneObject& row) {
  PlaceOf(row) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kNotice}};
  auto& item = row.Add<NotificationItem>();
  // Catches presses that miss the buttons. On the page behind, they could buy something.
  Panel(row, "Ground", Place(), Look::kPanel);
  Ground(row, "Edge", {{0, 0}, {0, 1}, {0, 0.5f}, {0, 0}, {8, 0}}, Look::kAccent);
  Picture(row, "Kind", {Anchor::Left, {36, 0}, {72, 72}}, "Sprites/friends", Look::kText);
  const Notice match = AddNotice(row, item, "inMatch", "notice_invites",
                                 &NotificationItem::OnAcceptInvitationIntoTheMatchButtonClick,
                                 &NotificationItem::OnRejectInvitationIntoTheMatchButtonClick);
  item.inMatch = match.object;
  item.inMatchPlayerNickName = match.name;
  item.inMatchPlayerFBIcon = match.fbIcon;
  Text& region = Caption(*match.what, "regionName", {Anchor::TopLeft, {0, 0}, {0, 44}}, "");
  region.With<FitToContent>().height = false;
  item.regionName = &region;
  const Notice friends = AddNotice(row, item, "inFriends", "notice_wants_friendship",
                                   &NotificationItem::OnAcceptInvitationInFriendsButtonClick,
                                   &NotificationItem::OnRejectInvitationInFriendsButtonClick);
  item.inFriends = friends.object;
  item.inFriendsPlayerNickName = friends.name;
  item.inFriendsPlayerFBIcon = friends.fbIcon;
}

// Fades the whole stack at once, since the CanvasGroup sits on its root. At progress 0.25, the
// opacity is 0.75.
void AddFading(PopupNotificationView& stack) {
  auto& group = stack.Owner().Add<CanvasGroup>();
  auto& moves = stack.Owner().Add<WidgetAnimator>();
  const auto show = [group = Ref(&group)](float progress) { group->opacity = 1 - progress; };
  // The moment at progress 1 must have the same name as in the next line. Otherwise,
  // OnFadeOutEnded wouldn't be called once the notices are invisible.
  moves.Add("FadeOut", {.seconds = kFadeSeconds, .show = show, .moments = {{1, "FadedOut"}}});
  moves.At("FadedOut").Add(&stack, &PopupNotificationView::OnFadeOutEnded);
}

// Moves the notices up while a popup that fills the screen has its button there. Otherwise, a player about to
// press that button could answer an invitation that has just appeared.
class LeavesAnswerFree : public Component {
 public:
  Ref<SceneObject> popups;

 private:
  void EachFrame() override {
    // Checked each frame, because popups can open and close while notices are shown. Popups that
    // fill the screen are recognized by their Moment component. Other popups leave the notices at
    // the bottom.
    const bool hasAnswer = std::ranges::any_of(popups->Children(), [](const SceneObject* popup) {
      return popup->ActiveSelf() && popup->Get<Moment>();
    });
    // Sets y outright, so another offset given to this object's y would be lost.
    PlaceOf(Owner()).position.y = hasAnswer ? kAnswer : 0;
  }
};

// --- questions ---

// Adds two buttons. Their text keys follow from `texts`: for "squad_leave", they are "squad_leave_yes" and
// "squad_leave_no".
void AddAnswers(SceneObject& card, AskingPopupView& view, const std::string& texts) {
  Answer(card, Anchor::BottomLeft, "btnStay", texts + "_no").OnClick.Add(&view, &AskingPopupView::Close);
  Answer(card, Anchor::BottomRight, "btnGoOn", texts + "_yes").OnClick.Add(&view, &AskingPopupView::Agree);
}

void AddQuestions(const Menu& menu) {
  // The bound names refer to the popup's view and its card. The `const` doesn't extend to what
  // they refer to, so fields can still be set.
  const auto [quit, leaving] = AddPopup<PopupQuitLobbyView>(menu.popups, kQuestion, "squad_leave_title");
  // The lobby's page must exist by now, because it is looked up by its type.
  quit.matchLobby = menu.pages.Find<MatchLobbyController>();
  quit.hostText = &Sentence(leaving, "squad_leave_host").Owner();
  quit.aloneText = &Sentence(leaving, "squad_leave_alone").Owner();
  quit.guestText = &Sentence(leaving, "squad_leave_guest").Owner();
  AddAnswers(leaving, quit, "squad_leave");

  const auto [start, starting] =
      AddPopup<PopupGuestsNotReadyView>(menu.popups, kQuestion, "squad_not_ready_title");
  Sentence(starting, "squad_not_ready");
  AddAnswers(starting, start, "squad_not_ready");
}

void AddRegionQuestion(const Menu& menu) {
  // 140 units higher than the other questions, to fit the two region codes above the answers.
  const auto [view, card] =
      AddPopup<PopupMatchRegionView>(menu.popups, {kQuestion.x, 560}, "squad_region_title");
  Sentence(card, "squad_region");
  // Not every compiler lets a lambda capture a structured binding directly, so this makes a plain
  // reference from it.
  const auto addCode = [&card = card](const char* name, float x, Color color) {
    Text& code = Caption(card, name, {Anchor::Bottom, {x, 190}, {200, 80}}, "", 64);
    code.color = color;
    return Ref(&code);
  };
  // The codes are 200 wide around -160 and 160, so they span -260 to -60 and 60 to 260. The arrow
  // between them, from -30 to 30, has 30 units free on each side.
  view.curRegionCode = addCode("curRegionCode", -160, Look::kFaintText);
  view.nextRegionCode = addCode("nextRegionCode", 160, Look::kText);
  Picture(card, "Arrow", {Anchor::Bottom, {0, 200}, {60, 60}}, "Sprites/arrow_right", Look::kFaintText);
  Answer(card, Anchor::BottomLeft, "btnStay", "squad_region_no")
      .OnClick.Add(&view, &PopupMatchRegionView::OnCancelButtonClick);
  Answer(card, Anchor::BottomRight, "btnGoOn", "region_change")
      .OnClick.Add(&view, &PopupMatchRegionView::OnChangeButtonClick);
}

}

void AddLobbyPopups(const Menu& menu) {
  AddQuestions(menu);
  AddRegionQuestion(menu);
  const auto [view, card] = AddPopup<PopupMatchCanceledView>(menu.popups, kQuestion, "squad_canceled_title");
  Sentence(card, "squad_canceled");
  Answer(card, Anchor::Bottom, "btnOk", "squad_canceled_ok")
      .OnClick.Add(&view, &PopupMatchCanceledView::Close);
}

void AddInvitations(const Menu& menu) {
  SceneObject& object = menu.hub.Owner().AddChild("Invitations");
  PlaceOf(object) = BetweenColumns();
  object.SetActive(false);
  auto& stack = object.Add<PopupNotificationView>();
  Sounding(object, "open");
  AddFading(stack);
  SceneObject& content = object.AddChild("content");
  // Grows upwards: the content is fixed at its lower edge, and its height follows the notices. Two
  // of them take 2 * 142 + 16 = 300 units.
  PlaceOf(content) = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 0}};
  content.Add<Column>().spacing = 16;
  content.Add<FitToContent>().width = false;
  // Sits on the content and not on its parent, because it moves the object it belongs to.
  content.Add<LeavesAnswerFree>().popups = &menu.popups;
  stack.content = &content;
  stack.notificationItemTemplate = std::make_shared<Template>(BuildNotice);
  menu.hub.popupNotification = &stack;
}

// Popups about the state of a tournament: a title, a sentence, sometimes a time, and buttons.
#include "content/menu/tournament/tournaments.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/tournament_popups.h"

using namespace MenuLook;

namespace {

constexpr float kMargin = 48, kWidth = Columns(3) - 2 * kMargin;
// The 114 by which the two heights differ make room for the time, whose line is 110 high.
constexpr float kHeight = 584, kWithoutTime = 470;

// Adds a popup. Its text keys follow from `texts`: for "cup_soon", they are "cup_soon_title" and
// "cup_soon_text".
template <class View>
Popup<View> AddMessage(const Menu& menu, const std::string& texts, float height = kHeight) {
  // Returns the view and the card, which callers unpack with a structured binding. Both are
  // references, so `const auto` there doesn't stop callers from changing them.
  return AddPopup<View>(menu.popups, {Columns(3), height}, texts + "_title");
}

// Adds one of several sentences, with its time. Only one is shown.
SceneObject& AddSentence(SceneObject& card, const std::string& key) {
  // The part fills the card, so several sentences lie on top of each other, and hiding one also
  // hides the time added to it.
  SceneObject& part = card.AddChild(key);
  PlaceOf(part) = Place();
  Sentence(part, key, 130);
  return part;
}

Text& AddTime(SceneObject& sentence) {
  Text& time = Caption(sentence, "Time", {Anchor::Top, {0, -284}, {kWidth, 110}}, "", 96);
  time.color = Look::kGold;
  return time;
}

Button& AddChoice(SceneObject& card, const std::string& key) {
  return Answer(card, Anchor::Bottom, key, key);
}
// The first button returned is the left one. Callers unpack the pair in the order of the keys they
// pass, so swapping the keys alone would give each button the other's handler.
std::pair<Button&, Button&> AddChoices(SceneObject& card, const std::string& stay, const std::string& go) {
  return {Answer(card, Anchor::BottomLeft, stay, stay), Answer(card, Anchor::BottomRight, go, go)};
}

// --- while there is no tournament ---

void AddSoon(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupNextTournamentSoonView>(menu, "cup_soon");
  view.descriptionSoon = &AddSentence(card, "cup_soon_text");
  view.descriptionIn = &AddSentence(card, "cup_soon_in");
  view.countdown = &AddTime(*view.descriptionIn);
  AddChoice(card, "cup_ok").OnClick.Add(&view, &PopupView::Close);
}

void AddLocked(const Menu& menu) {
  // Three sentences for the view to choose from. Two have a time of their own, so each countdown
  // must go to the text inside its sentence.
  const auto [view, card] = AddMessage<PopupTournamentLockedView>(menu, "cup_locked");
  view.descriptionSoon = &AddSentence(card, "cup_locked_soon");
  view.descriptionIn = &AddSentence(card, "cup_locked_in");
  view.countdown = &AddTime(*view.descriptionIn);
  view.descriptionLive = &AddSentence(card, "cup_locked_live");
  view.liveCountdown = &AddTime(*view.descriptionLive);
  constexpr float kLine = 50;
  // Two more lines of 50 make the card 684 high instead of 584. The button is anchored to the
  // bottom and moves down with it.
  PlaceOf(card).size.y += 2 * kLine;
  SceneObject& levels = card.AddChild("Levels");
  // AddTime's line ends at 284 + 110 = 394, and the levels start 16 below it. They are children of
  // the card and not of a sentence, so they stay whichever sentence is shown.
  PlaceOf(levels) = Place::Fill({.left = 16, .right = 16, .top = 410});
  view.tournamentRequiredLevel = &Fact(levels, "cup_level_needed", 0);
  view.tournamentCurrentLevel = &Fact(levels, "cup_level_own", kLine);
  AddChoice(card, "cup_ok").OnClick.Add(&view, &PopupView::Close);
}

void AddUnlocked(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentUnlockedView>(menu, "cup_unlocked", kWithoutTime);
  AddSentence(card, "cup_unlocked_text");
  AddChoice(card, "cup_ok").OnClick.Add(&view, &PopupView::Close);
}

void AddLate(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentLateView>(menu, "cup_late", kWithoutTime);
  AddSentence(card, "cup_late_text");
  const auto [later, goOver] = AddChoices(card, "cup_later", "cup_go_over");
  later.OnClick.Add(&view, &PopupView::Close);
  goOver.OnClick.Add(&view, &AskingPopupView::Agree);
}

// --- during a tournament ---

void AddInfo(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentInfoView>(menu, "cup_info");
  AddTimeLeft(AddSentence(card, "cup_info_text"), {Anchor::Top, {0, -300}, {kWidth, 80}}, 64);
  const auto [rewards, close] = AddChoices(card, "cup_prizes", "cup_ok");
  rewards.OnClick.Add(&view, &PopupTournamentInfoView::OnBtnTournamentRewardsClick);
  close.OnClick.Add(&view, &PopupView::Close);
}

void AddBecomeMember(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentBecomeMember>(menu, "cup_member", kWithoutTime);
  view.photonConnection = &menu.hub;
  AddSentence(card, "cup_member_text");
  const auto [later, battle] = AddChoices(card, "cup_later", "menu_battle");
  later.OnClick.Add(&view, &PopupTournamentBecomeMember::OnBtnLaterClick);
  battle.OnClick.Add(&view, &PopupTournamentBecomeMember::OnBtnBattleNowClick);
}

void AddControls(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentControlsView>(menu, "cup_controls", kWithoutTime);
  AddSentence(card, "cup_controls_text");
  Button& gotIt = AddChoice(card, "cup_fight");
  // A press calls two handlers: the common one that closes popups, and the one that belongs to
  // these instructions.
  gotIt.OnClick.Add(&view, &PopupView::Close);
  gotIt.OnClick.Add(&view, &PopupTournamentControlsView::OnGotIt);
}

void AddPlayersNotFound(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupPlayersNotFoundView>(menu, "cup_nobody", kWithoutTime);
  AddSentence(card, "cup_nobody_text");
  const auto [later, battle] = AddChoices(card, "cup_later", "cup_again");
  later.OnClick.Add(&view, &PopupView::Close);
  battle.OnClick.Add(&view, &PopupView::Close);
  battle.OnClick.Add(&view, &PopupPlayersNotFoundView::OnBtnBattleNowClick);
}

// --- after a tournament ---

void AddFinished(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentFinishedView>(menu, "cup_finished", kWithoutTime);
  AddSentence(card, "cup_finished_text");
  AddChoice(card, "cup_to_career").OnClick.Add(&view, &PopupTournamentFinishedView::OnCareerBtnClick);
}

void AddExpired(const Menu& menu) {
  const auto [view, card] = AddMessage<PopupTournamentExpiredView>(menu, "cup_expired");
  view.liveCountdown = &AddTime(AddSentence(card, "cup_expired_text"));
  // The handler belongs to PopupTournamentFinishedView, so the expired view has to derive from it.
  AddChoice(card, "cup_to_career").OnClick.Add(&view, &PopupTournamentFinishedView::OnCareerBtnClick);
}

void AddResultsInProcess(const Menu& menu) {
  const auto [view, card] =
      AddMessage<PopupTournamentResultsInProcessView>(menu, "cup_counting", kWithoutTime);
  AddSentence(card, "cup_counting_text");
  AddChoice(card, "cup_ok").OnClick.Add(&view, &PopupView::Close);
}

// --- choice between career and tournament ---

constexpr Vec2 kMode{(Columns(4) - kMargin - Look::kGap) / 2, 430};

// What AddMode hands back so that AddModes can attach handlers and give the parts to the view. It
// only refers to objects in the scene and owns none.
struct Mode {
  SceneObject& card;
  Button& button;  // covers the card
  Ref<SceneObject> chosen;
};

// Adds an empty layer as large as its parent, so that whatever is put in it can be shown or hidden
// together.
SceneObject& AddPart(SceneObject& parent, const std::string& name) {
  SceneObject& part = parent.AddChild(name);
  PlaceOf(part) = Place();
  return part;
}

// Adds a mode. `key` is the key of its name; the description's key has "_text" at the end.
Mode AddMode(SceneObject& popup, const std::string& key, const char* name, float left, const char* icon,
             Color tint) {
  SceneObject& card = Plate(popup, key, {Anchor::TopLeft, {left, -150}, kMode}, Look::kCard).Owner();
  Picture(card, "Icon", {Anchor::Top, {0, -34}, {150, 150}}, std::string("Sprites/") + icon, tint);
  Localized(card, "Name", {Anchor::Top, {0, -200}, {kMode.x - 40, 60}}, key, 48);
  const Place below{Anchor::Top, {0, -264}, {kMode.x - 60, 84}};
  Text& about = Localized(card, "Text", below, key + "_text", kSmallest, Anchor::Top);
  about.wraps = true;
  about.color = Look::kFaintText;
  SceneObject& chosen = AddPart(card, "Chosen");
  Picture(chosen, "Tick", {Anchor::TopRight, {-16, -16}, {60, 60}}, "Sprites/check", Look::kAccent);
  Ground(chosen, "Line", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 8}}, Look::kAccent);
  // Made after the icon and the texts, so that it lies in front and a press on them counts, too.
  return {card, BareButton(card, name, Place()), &chosen};
}

// Each part gets its time at the same spot, so it doesn't jump when the view switches parts.
Text& AddModeTime(SceneObject& part) {
  Text& time = Caption(part, "Time", {Anchor::Bottom, {0, 28}, {kMode.x - 40, 50}}, "", 40);
  time.color = Look::kGold;
  return time;
}

// Adds the level that players need for tournaments. It is shown instead of the cup.
void AddLevelGate(SceneObject& card, PopupGameModeView& view) {
  // Covers the icon: the gate reaches from 20 to 196 below the top, the icon from 34 to 184, and
  // the name starts at 200.
  const Place place{Anchor::Top, {0, -20}, {kMode.x - 40, 176}};
  SceneObject& gate = Ground(card, "tournamentRequiredEXPLevel", place, Look::kCard).Owner();
  Picture(gate, "Lock", {Anchor::Left, {20, 0}, {110, 110}}, "Sprites/lock", Look::kFaintText);
  const auto addLevel = [&gate](const char* key, float y) {
    Localized(gate, key, {Anchor::Left, {160, y}, {290, 44}}, key, kSmallest, Anchor::Left);
    return &Caption(gate, std::string(key) + "Value", {Anchor::Right, {-10, y}, {70, 50}}, "", 44,
                    Anchor::Right);
  };
  view.tournamentRequiredEXPLevel = &gate;
  view.tournamentRequiredLevel = addLevel("cup_level_needed", 32);
  view.tournamentCurrentLevel = addLevel("cup_level_own", -32);
}

void AddModes(const Menu& menu) {
  // The cards and the gap take Columns(4) - kMargin; a margin on each side makes Columns(4) +
  // kMargin. In height, 150 for the title, 430 for a card and a margin of 48 make 628.
  const auto [view, popup] =
      AddPopup<PopupGameModeView>(menu.popups, {Columns(4) + kMargin, 628}, "cup_mode_title");
  view.gameOnManager = menu.hub.Get<GameOnManager>();
  view.photonConnection = &menu.hub;
  const Mode career = AddMode(popup, "cup_career", "btnCareer", kMargin, "league", kSilver);
  const Mode cup = AddMode(popup, "cup_tournament", "btnTournament", kMargin + kMode.x + Look::kGap, "trophy",
                           Look::kGold);
  career.button.OnClick.Add(&view, &PopupGameModeView::OnCareerButtonClick);
  cup.button.OnClick.Add(&view, &PopupGameModeView::OnTournamentButtonClick);
  view.careerChosen = career.chosen;
  view.tournamentChosen = cup.chosen;
  // This is the button and not the card, so hiding it stops presses and hides the time inside,
  // while the name and icon stay.
  view.tournamentActive = &cup.button.Owner();
  view.currentEventTimeText = &AddModeTime(cup.button.Owner());
  // "Live" and "Upcoming" are nested in this part: hiding it hides both, and each has its own
  // time.
  view.tournamentInactive = &AddPart(cup.card, "tournamentInactive");
  view.tournamentInactiveLive = &AddPart(*view.tournamentInactive, "Live");
  view.currentEventTimeInactiveText = &AddModeTime(*view.tournamentInactiveLive);
  view.tournamentInactiveUpcoming = &AddPart(*view.tournamentInactive, "Upcoming");
  view.nextEventInTimeText = &AddModeTime(*view.tournamentInactiveUpcoming);
  // Added to the card and not to the button, so it can show while the button is hidden.
  AddLevelGate(cup.card, view);
}

}

void AddTournamentPopups(const Menu& menu) {
  // The functions in the list need the same signature, or the type of the list can't be deduced.
  // Their order sets the order in which the popups are added.
  for (const auto add : {AddSoon, AddLocked, AddUnlocked, AddLate, AddInfo, AddBecomeMember, AddControls,
                         AddPlayersNotFound, AddFinished, AddExpired, AddResultsInProcess, AddModes})
    add(menu);
}

/*
 * Builds the results: live score, table of players during the match, and the pages after it.
 * AddResults creates ResultsView and ResultsController, and the other functions fill in the view's
 * references. After the match, a screen fades in with a verdict on top and pages below, each with
 * four motions for sliding in or out on either side. The view turns pages through the animators it
 * is given, while moments within the motions trigger steps such as leaving the room.
 */
#include "content/match/screen/results.h"

#include "content/match/screen/boxes.h"
#include "content/match/screen/experience.h"
#include "content/match/screen/live_score.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/scoreboard.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/kill_feed_lines.h"
#include "game/match/rules/live_score.h"
#include "game/menu/results/match_results.h"
#include "game/menu/results/scoreboard.h"
#include "game/widgets/navigation.h"

using namespace MatchLook;

namespace {

constexpr float kBand = 130;
constexpr float kPageTop = 150;
// A page reaches from 150 to 910 below the top, which leaves 170 units of a screen 1080 high for
// buttons and dots.
constexpr Vec2 kPageSize{1800, 760};
constexpr float kSlide = 240;           // how far a page slides while it fades, in units
constexpr float kSlideSeconds = 0.25f;  // shorter than the time for which the arrows are disabled
constexpr float kOpeningSeconds = 0.7f;
constexpr Vec2 kButton{380, kFinger};
constexpr float kEdge = 36;
constexpr Color kViolet{0.69f, 0.47f, 1, 1};

// Animates a page that slides in or out. `side`: -1 for left, 1 for right.
Motion Slide(SceneObject& page, float side, bool in) {
  const auto show = [page = Ref(&page), side, in](float progress) {
    // `away` is the distance from rest: it falls from 1 to 0 on the way in and rises on the way
    // out. Coming in from the left at a progress of 0.25, it is 0.75, so the page is at -180 with
    // an opacity of 0.25.
    const float away = in ? 1 - progress : progress;
    PlaceOf(*page).position.x = side * kSlide * away;
    page->Get<CanvasGroup>()->opacity = 1 - away;
  };
  Motion motion{.seconds = kSlideSeconds, .show = show, .leadsIn = in};
  // Only motions that lead out report their end. The page with the table relies on this.
  if (!in) motion.moments = {{1, "FadedOut"}};
  return motion;
}

// Gives the verdict the colour of the band that is shown behind it.
class VerdictColor : public Component {
 public:
  Ref<Text> verdict;
  Color color;

 private:
  // Runs whenever the band is switched on, so whoever selects a band needn't care about the text.
  void WhenEnabled() override { verdict->color = color; }
};

void AddVerdict(SceneObject& screen, MatchResultsView& view) {
  const Place top{{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kBand}};
  // Band and words are separate objects of the same size, so bands can be exchanged behind a
  // verdict that stays.
  SceneObject& band = screen.AddChild("Band");
  PlaceOf(band) = top;
  SceneObject& title = screen.AddChild("Verdict");
  PlaceOf(title) = top;
  Text& verdict = Localized(title, "Words", Place(), "title_game_the_end", 76);
  view.BigTitleText = verdict.Get<LocalizationTextUI>();
  const auto addBand = [&](const std::string& name, Color color) {
    SceneObject& ground = Plate(band, name, Place(), color.WithAlpha(0.3f)).Owner();
    // The band is off while its VerdictColor is set up, because WhenEnabled uses `verdict` without
    // checking it.
    ground.SetActive(false);
    auto& coloring = ground.Add<VerdictColor>();
    coloring.verdict = &verdict;
    coloring.color = color;
    return Ref(&ground);
  };
  view.BgWin = addBand("Win", Look::kGold);
  view.BgLose = addBand("Lose", Look::kBad);
  view.BgNoOne = addBand("Draw", Look::kFaintText);
  view.BgTheEnd = addBand("TheEnd", kViolet);
  Text& left = Localized(title, "AllPlayersLeft", {Anchor::Right, {-kEdge, 0}, {440, kBand}},
                         "results_all_left", kSmallest, Anchor::Right);
  left.wraps = true;
  view.AllPlayersLeft = &left.Owner();
  left.Owner().SetActive(false);
}

// --- the buttons ---

NavButton& AddArrow(SceneObject& screen, const std::string& name, Anchor side, const std::string& sign) {
  SceneObject& object = screen.AddChild(name);
  PlaceOf(object) = {side, {0, 10}, {kFinger, 2 * kFinger}};
  auto& arrow = NavButton::Build(object);
  // Both states have a transparent ground. The sign belongs to the enabled state only, so a
  // disabled arrow is invisible.
  for (const auto& state : {arrow.enabledState, arrow.disabledState}) With<Image>(*state).tint = Color::Clear;
  Picture(*arrow.enabledState, "Sign", {side, {0, 0}, {60, 60}}, "Sprites/" + sign, Look::kText);
  return arrow;
}

// Builds one of the dots below the pages. It is highlighted while its page is shown.
void BuildDot(SceneObject& dot) {
  PlaceOf(dot) = {Anchor::Center, {0, 0}, {26, 26}};
  auto& toggle = dot.Add<Toggle>();
  // The dots only show the position among the pages; they can't be used for turning them.
  toggle.interactable = toggle.catchesPointer = false;
  Picture(dot, "Dot", Place(), "Sprites/circle", Look::kButton);
  Image& chosen = Picture(dot, "Chosen", Place(), "Sprites/circle", Look::kAccent);
  chosen.Owner().SetActive(false);
  auto& animator = chosen.With<WidgetAnimator>();
  const auto pulse = [object = Ref(&chosen.Owner())](float progress) {
    // Half a sine wave: the size goes from 1 to 1.15 and back to 1, so the pulse repeats without a
    // jump.
    const float size = 1 + 0.15f * std::sin(progress * std::numbers::pi_v<float>);
    object->SetLocalScale({size, size, 1});
  };
  animator.Add("Pulse", {.seconds = 1.2f, .show = pulse});
  animator.SetBool("Pulse", true);
}

class UsableWith : public Component {
 public:
  Ref<Button> other;

 private:
  // Copied in every frame, so setting `interactable` on this button directly has no lasting
  // effect.
  void EachFrame() override { Get<Button>()->interactable = other->interactable; }
};

// Adds the button for going home, and next to it the one for the next match. Both are enabled together.
Ref<Button> AddQuit(SceneObject& screen, MatchResultsView& view, const std::string& name, Color color) {
  Button& quit = PlainButton(screen, name, {Anchor::BottomRight, {-kEdge, 30}, kButton}, "match_quit", color);
  quit.OnClick.Add(&view, &MatchResultsView::OnBtnQuitClick);
  // The button is a child of the one for going home, so hiding that hides both. It starts at -404
  // and is 380 wide, which leaves a gap of 24.
  Button& next = PlainButton(quit.Owner(), "NextMatch", {Anchor::Left, {-kButton.x - 24, 0}, kButton},
                             "results_next_match", Look::kAccent);
  next.OnClick.Add(&view, &MatchResultsView::OnBtnNextMatchClick);
  next.Owner().Add<UsableWith>().other = &quit;
  for (const Button* button : {&quit, &next}) button->With<Deliberate>();  // they leave rewards unseen
  quit.Owner().SetActive(false);
  return &quit;
}

void AddButtons(SceneObject& screen, MatchResultsView& view, MatchResultsController& controller) {
  view.PreviosNavButton = &AddArrow(screen, "PreviosArrow", Anchor::Left, "arrow_left");
  view.NextNavButton = &AddArrow(screen, "NextArrow", Anchor::Right, "arrow_right");
  view.PrevButton = &PlainButton(screen, "PageBack", {Anchor::BottomLeft, {kEdge, 30}, {300, kFinger}},
                                 "results_back", Look::kButton);
  view.NextButton = &PlainButton(screen, "PageOn", {Anchor::BottomRight, {-kEdge, 30}, kButton},
                                 "results_next", Look::kAccent);
  // The arrows at the sides and the buttons at the bottom do the same, so both kinds call the same
  // methods.
  for (const auto& back : {Ref<Button>(view.PreviosNavButton.Get()), view.PrevButton})
    back->OnClick.Add(&view, &MatchResultsView::OnBtnPreviosClick);
  for (const auto& on : {Ref<Button>(view.NextNavButton.Get()), view.NextButton})
    on->OnClick.Add(&view, &MatchResultsView::OnBtnNextClick);
  // The two buttons for going home differ only in colour and name. They share one place, so only
  // one should be visible.
  view.QuitButton = AddQuit(screen, view, "Quit", Look::kButton);
  view.GreenQuitButton = AddQuit(screen, view, "GreenQuit", Look::kGood);
  view.ShareButton = &PlainButton(screen, "Share", {Anchor::TopLeft, {kEdge, -10}, {260, kFinger}},
                                  "results_share", Look::kButton);
  view.ShareButton->OnClick.Add(&controller, &MatchResultsController::OnBtnShareClick);
  for (const auto& button : {view.PrevButton, view.NextButton, view.ShareButton})
    button->Owner().SetActive(false);

  view.PaginatorParent = &Child<ToggleGroup>(screen, "Dots");
  view.PaginatorParent->place = {Anchor::Bottom, {0, 72}, {200, 26}};
  view.PaginatorParent->Owner().SetActive(false);  // before the first page opens, the HUD is still there
  // A template, because the number of dots depends on the pages that are shown.
  view.PaginatorPage = std::make_shared<Template>(BuildDot);
}

// --- the pages ---

WidgetAnimator& AddTablePage(SceneObject& pages) {
  WidgetAnimator& animator = AddResultPage(pages, "Scoreboard");
  auto& table = AddScoreboard(animator.Owner(), true);
  // The table hears of the end of either motion out, as "LeftOut" and "RightOut" both have this
  // moment.
  animator.At("FadedOut").Add(&table, &PopupResultsController::OnFadeOut);
  return animator;
}

// Fades the results in. The room is left at the end of the animation.
void AddOpening(SceneObject& screen, MatchResultsController& controller) {
  auto& group = screen.Add<CanvasGroup>();
  auto& animator = screen.Add<WidgetAnimator>();
  // Full opacity is reached at half the time, after 0.35 seconds. "Opened" follows at 0.7 seconds,
  // when everything has been visible for a while.
  const auto show = [group = Ref(&group)](float progress) { group->opacity = Clamp01(2 * progress); };
  animator.Add("Open",
               {.seconds = kOpeningSeconds, .show = show, .moments = {{1, "Opened"}}, .leadsIn = true});
  // Resets the flag before the controller is told, so the opening doesn't stay requested.
  animator.At("Opened").Add([animator = Ref(&animator)] { animator->SetBool("Open", false); });
  animator.At("Opened").Add(&controller, &MatchResultsController::OnStartAnimationFinished);
  animator.SetBool("Open", true);
}

SceneObject& AddMatchResults(SceneObject& results) {
  SceneObject& screen = results.AddChild("MatchResults");
  // Hidden while it is built; the flag for the opening is already set when it is shown.
  screen.SetActive(false);
  auto& view = screen.Add<MatchResultsView>();
  auto& controller = screen.Add<MatchResultsController>();
  controller.SetView(view);
  Pieces::Panel(screen, "Veil", Place(), Look::kGround.WithAlpha(0.8f));
  AddVerdict(screen, view);
  SceneObject& pages = screen.AddChild("Pages");
  view.ScoreboardAnimator = &AddTablePage(pages);
  view.ExperienceAnimator = &AddExperience(pages);
  view.RewardsAnimator = &AddAwardBoxes(pages);
  view.TournamentAnimator = &AddTournamentRewards(pages);
  view.GravemoorAnimator = &AddMonsterRewards(pages);
  AddButtons(screen, view, controller);
  AddOpening(screen, controller);
  return screen;
}

// Hides the two rows with the score, and the news of kills, while the table of players covers them.
class HidesNews : public Component {
 public:
  Ref<SceneObject> rivals;

 private:
  void WhenEnabled() override {
    // The list is made anew each time, because the feed is looked up by type and may be absent.
    covered_ = {rivals};
    if (const auto* feed = Find<KillFeedController>()) covered_.emplace_back(&feed->Owner());
    Show(0);
  }
  // Restores full opacity, whatever it was before the table appeared.
  void WhenDisabled() override { Show(1); }
  void Show(float opacity) const {
    for (const auto& part : covered_) {
      // A part may have gone while the table was open, so each is checked.
      if (part) With<CanvasGroup>(*part).opacity = opacity;
    }
  }

  std::vector<Ref<SceneObject>> covered_;
};

void AddTablePopup(SceneObject& results, ResultsView& view) {
  SceneObject& popup = results.AddChild("PopupResults");
  popup.SetActive(false);
  view.PopupResults = &popup;
  const Place betweenBars = Place::Fill({.top = kBand, .bottom = kPageTop});
  view.TableGround = &Panel(popup, "Ground", betweenBars, Look::kGround).Owner();
  view.TableGround->SetActive(false);
  AddScoreboard(popup, false);
  // The parent of the player's row holds both rows and the plate for waves. The time is outside it
  // and stays visible.
  popup.Add<HidesNews>().rivals = view.YourTransform->Owner().Parent();
}

}

// The motions use the page's CanvasGroup without a check, so the page gets one here. Their names
// are the same for all pages, so the view can turn any of them alike.
WidgetAnimator& AddResultPage(SceneObject& pages, const std::string& name) {
  SceneObject& page = pages.AddChild(name);
  page.SetActive(false);
  PlaceOf(page) = {Anchor::Top, {0, -kPageTop}, kPageSize};
  page.Add<CanvasGroup>();
  auto& animator = page.Add<WidgetAnimator>();
  animator.Add("LeftIn", Slide(page, -1, true));
  animator.Add("RightIn", Slide(page, 1, true));
  animator.Add("LeftOut", Slide(page, -1, false));
  animator.Add("RightOut", Slide(page, 1, false));
  return animator;
}

void AddResults(SceneObject& screen) {
  SceneObject& results = screen.AddChild("Results");
  auto& view = results.Add<ResultsView>();
  auto& controller = results.Add<ResultsController>();
  controller.SetView(view);
  // Has to come first: it sets YourTransform, which the next two steps read.
  AddLiveScore(results, view);
  // The height at which the upper row was built, 31 above the middle of both.
  controller.tranformOffset = view.YourTransform->place.position.y;
  AddTablePopup(results, view);
  view.MatchResults = &AddMatchResults(results);
}

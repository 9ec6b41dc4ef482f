/*
 * Builds the results page for experience and rating. The left half shows the gain, the level and
 * the bonuses, the right half the league and the change of the rating. The helpers store their
 * parts in MatchResultsExperienceView, and the controller gets it once both halves are complete.
 * The level and the emblem have their own animators from AddJump, separate from the page's, so
 * they can pulse while the page stands still.
 */
#include "content/match/screen/experience.h"

#include "content/league_ring.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/results.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/results/experience_page.h"
#include "game/widgets/league_info_updater.h"

using namespace MatchLook;

namespace {

constexpr Vec2 kHalf{888, 760};
// Bars and rings need a lighter background than names.
constexpr Color kGround = WithOpacity(Look::kPanel, 0.9f);
constexpr float kInset = 40, kWidth = kHalf.x - 2 * kInset;
constexpr float kRowHeight = 62, kRowStep = 72;
constexpr float kUpgradeSeconds = 0.6f;

// Makes the object pulse when there is something new. The values change in the middle of the animation.
Ref<LeagueInfoUpdater> AddJump(SceneObject& object, float largest, const std::vector<std::string>& triggers) {
  auto& updater = object.Add<LeagueInfoUpdater>();
  auto& animator = object.Add<WidgetAnimator>();
  const auto show = [object = Ref(&object), largest](float progress) {
    // The size rises evenly to `largest` at half time and falls back to 1. With 1.35, progress
    // 0.25 gives 1.175, progress 0.5 gives 1.35 and progress 1 gives 1.
    const float size = Lerp(1, largest, 1 - std::abs(2 * progress - 1));
    object->SetLocalScale({size, size, 1});
  };
  // All triggers share one motion. Its Update moment comes at half of it, after 0.3 seconds, when
  // the object is at its largest.
  for (const auto& trigger : triggers)
    animator.Add(trigger, {.seconds = kUpgradeSeconds, .show = show, .moments = {{0.5f, "Update"}}});
  animator.At("Update").Add(&updater, &LeagueInfoUpdater::OnUpdate);
  return &updater;
}

Place Line(float top, float height) {
  return {Anchor::Top, {0, -top}, {kWidth, height}};
}

void AddLevel(SceneObject& half, MatchResultsExperienceView& view) {
  view.CurProgressText = &Caption(half, "Gain", Line(36, 130), "", 112);
  view.CurProgressText->color = Look::kGold;
  Localized(half, "GainWord", Line(166, 40), "results_experience").color = Look::kFaintText;

  // A separate object, because AddJump scales everything in it: the bar and both levels pulse
  // together, and the rest of the half stays still.
  SceneObject& levels = half.AddChild("Levels");
  PlaceOf(levels) = Line(226, 70);
  view.NewLevelAnimator = AddJump(levels, 1.08f, {"Upgrade"});
  view.CurLevelText = &Caption(levels, "Level", {Anchor::Left, {0, 0}, {100, 70}}, "", 56);
  view.NextLevelText = &Caption(levels, "Next", {Anchor::Right, {0, 0}, {100, 70}}, "", 56);
  view.NextLevelText->color = Look::kFaintText;
  view.progressBar = &Child<ScrollBar>(levels, "Bar");
  // The bar is 808 - 240 = 568 wide. That leaves 120 on each side, enough for a level of 100 and a
  // gap of 20.
  view.progressBar->place = {Anchor::Center, {0, 0}, {kWidth - 240, 36}};
  view.progressBar->interactable = view.progressBar->catchesPointer = false;

  const Vec2 part{kWidth / 2 - 20, 40};
  // This text ends 16 left of the middle and the needed amount starts 16 right of it, so the
  // slash, 30 wide, fits in between.
  view.CurTotalProgressText = &Caption(half, "Experience", {{0.5f, 1}, {0.5f, 1}, {1, 1}, {-16, -300}, part},
                                       "", kSmallest, Anchor::Right);
  Caption(half, "Of", {Anchor::Top, {0, -300}, {30, 40}}, "/");
  view.NeededTotalProgressText =
      &Caption(half, "Needed", {{0.5f, 1}, {0.5f, 1}, {0, 1}, {16, -300}, part}, "", kSmallest, Anchor::Left);
}

// Adds a line with a bonus and its amount. Without an amount, the line is fainter and shows 0.
SceneObject& AddBonus(SceneObject& half, const std::string& name, float top, const std::string& key,
                      Ref<Text>* amount = nullptr) {
  // `amount` does two jobs: it selects the look of the row and receives its text. Without it, the
  // caller gets no reference to the text, so the 0 stays as it is.
  SceneObject& row = Plate(half, name, Line(top, kRowHeight), amount ? Look::kCard : Look::kInset).Owner();
  const Color color = amount ? Look::kText : Look::kFaintText;
  Localized(row, "Word", Place::Fill({.left = 24, .right = 160}), key, kSmallest, Anchor::Left).color = color;
  Text& value = Caption(row, "Amount", {Anchor::Right, {-24, 0}, {140, kRowHeight}}, "0", 36, Anchor::Right);
  value.color = color;
  if (amount) *amount = &value;
  return row;
}

void AddBonuses(SceneObject& half, MatchResultsExperienceView& view) {
  // The rows start at 364, 436 and 508. The boost has two versions on one line and the video has
  // three; the third one groups its row with the button, so both appear and vanish together.
  constexpr float kMatch = 364, kBoost = kMatch + kRowStep, kVideo = kBoost + kRowStep;
  AddBonus(half, "Match", kMatch, "results_match", &view.MatchBonusText);
  view.Boost = &AddBonus(half, "Boost", kBoost, "results_boost", &view.BoostBonusText);
  view.BoostInactive = &AddBonus(half, "NoBoost", kBoost, "results_boost");
  view.Advertising = &AddBonus(half, "Video", kVideo, "results_video", &view.AdvertisingBonusText);
  view.AdvertisingDisabled = &AddBonus(half, "NoVideo", kVideo, "results_video");
  view.AdvertisingInactive = &half.AddChild("VideoOffer");
  AddBonus(*view.AdvertisingInactive, "Row", kVideo, "results_video");
  view.BtnDoubleExp =
      &PlainButton(*view.AdvertisingInactive, "btnDoubleExp", {Anchor::Bottom, {0, 28}, {560, kFinger}},
                   "results_double", Look::kAccent);
  view.BtnDoubleExp->OnClick.Add(&view, &MatchResultsExperienceView::OnBtnDoubleExpClick);
}

// Adds a change of the rating. Gains and losses have separate objects, of which one is shown.
Ref<Text> AddRatingChange(SceneObject& half, const std::string& name, const std::string& sign, Color color) {
  SceneObject& holder = half.AddChild(name);
  PlaceOf(holder) = Line(560, 90);
  // The sign is a text of its own and ends 18 left of the middle. The number starts 14 left of it
  // and is left-aligned, so it stays next to the sign at any length.
  Text& mark = Caption(holder, "Sign", {Anchor::Center, {-48, 0}, {60, 90}}, sign, 72);
  Text& value = Caption(holder, "Value", {Anchor::Center, {76, 0}, {180, 90}}, "", 72, Anchor::Left);
  mark.color = value.color = color;
  return &value;
}

void AddLeague(SceneObject& half, MatchResultsExperienceView& view) {
  view.LeagueBgVictory = &Plate(half, "Risen", {Anchor::Top, {0, 0}, {kHalf.x, 10}}, Look::kGood).Owner();
  view.LeagueBgDefeat = &Plate(half, "Fallen", {Anchor::Top, {0, 0}, {kHalf.x, 10}}, Look::kBad).Owner();

  SceneObject& emblem = half.AddChild("Emblem");
  // The pivot is in the middle, so the jump makes the emblem grow evenly to all sides. At its
  // normal size it covers 60 to 420 from the top, just above the name at 430.
  PlaceOf(emblem) = {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {0, -240}, {360, 360}};
  view.NewLeagueAnimator = AddJump(emblem, 1.35f, {"Upgrade", "Downgrade"});
  LeagueRing(emblem, "Groove", Look::kInset);
  view.ProgressImage = &LeagueRing(emblem, "Progress", Look::kGold);
  Image& crown =
      Picture(emblem, "Crown", {Anchor::Center, {0, 0}, {200, 200}}, "Sprites/league", Look::kGold);
  // These two images take the colour of the league, as the name does below. The groove is left out
  // and keeps its own.
  view.LeagueImageColors = {view.ProgressImage, &crown};

  Text& name = Localized(half, "League", Line(430, 64), "title_league_rookie_xxx", Look::kTitle);
  name.shadow = Color::Clear;  // the shadow would have the league's colour, too, and blur the letters
  view.LeagueName = name.Get<LocalizationTextUI>();
  view.LeagueTextColors = {&name};
  view.LeagueTotalRatingText = &Caption(half, "Rating", Line(500, 50), "", 40);
  view.LeaguePosRatingText = AddRatingChange(half, "Gain", "+", Look::kGood);
  view.LeagueNegRatingText = AddRatingChange(half, "Loss", "−", Look::kBad);
  Localized(half, "RatingWord", Line(650, 40), "results_rating").color = Look::kFaintText;
}

}

WidgetAnimator& AddExperience(SceneObject& pages) {
  WidgetAnimator& animator = AddResultPage(pages, "Experience");
  SceneObject& page = animator.Owner();
  auto& view = page.Add<MatchResultsExperienceView>();
  SceneObject& left = Plate(page, "Level", {Anchor::Left, {0, 0}, kHalf}, kGround).Owner();
  AddLevel(left, view);
  AddBonuses(left, view);
  AddLeague(Plate(page, "League", {Anchor::Right, {0, 0}, kHalf}, kGround).Owner(), view);
  auto& controller = page.Add<MatchResultsExperienceController>();
  controller.SetView(view);
  animator.At("FadedOut").Add(&controller, &MatchResultsExperienceController::OnFadeOut);
  return animator;
}

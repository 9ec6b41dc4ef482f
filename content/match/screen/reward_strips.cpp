/*
 * Builds the two results pages that show rewards in a row, one for tournaments and one for matches
 * against monsters. Both take an animated page from AddResultPage, give it a view and a
 * controller, and hand the controller an empty row with a template for its items. The tournament
 * page also has two score plates above the row.
 */
#include "game/menu/results/reward_strips.h"
#include "content/match/screen/boxes.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/results.h"
#include "content/tournament_badge.h"
#include "engine/scene/template.h"
#include "game/widgets/tournament_badge.h"

using namespace MatchLook;

namespace {

constexpr Vec2 kItem{400, 420};
constexpr float kBetween = 24;
// The two plates stand in opposite corners of a page 1800 wide: 760 + 1016 = 1776 leaves a gap of
// 24.
constexpr float kScoreHeight = 150, kMatchWidth = 760, kTournamentWidth = 1016;
constexpr float kBadgeScale = 1.5f;  // enlarges its score to the size of the other texts

void BuildItem(SceneObject& item) {
  PlaceOf(item) = {Anchor::TopLeft, {0, 0}, kItem};
  Plate(item, "Ground", Place(), Look::kCard);
  auto& view = item.Add<MatchRewards::TournamentRewardItemView>();
  // All four pictures have the same place and would cover each other, so the view gets their
  // objects to show the right one.
  const auto addPicture = [&](const std::string& name) {
    return Ref(&Picture(item, name, {Anchor::Top, {0, -30}, {250, 250}}, "Images_Items/" + name).Owner());
  };
  view.RewardCurrency_01 = addPicture("item_gold_01");
  view.RewardCurrency_02 = addPicture("item_credits_01");
  view.RewardItemGrenades = addPicture("image_grenade");
  view.RewardItemMedikits = addPicture("image_medikit");
  view.RewardItemCount = &Caption(item, "Amount", {Anchor::Bottom, {0, 24}, {kItem.x, 100}}, "", 84);
  view.RewardItemCount->color = Look::kGold;
}

void AddStrip(SceneObject& page, RewardStrip& strip, float y) {
  SceneObject& row = page.AddChild("Rewards");
  PlaceOf(row) = {Anchor::Center, {0, y}, kItem};
  row.Add<Row>().spacing = kBetween;
  // Only the width follows the items, and the height stays at 420. Three items take 3 * 400 + 2 *
  // 24 = 1248 units; five would take 2096 and be wider than the page.
  row.Add<FitToContent>().height = false;
  strip.torunamentRewardContent = &row;
  strip.torunamentRewardItemPrefab = std::make_shared<Template>(BuildItem);
  Pieces::Sounding(page, "reward").playsAtStart = true;
}

SceneObject& AddScore(SceneObject& page, const std::string& name, Anchor side, float width,
                      const std::string& word) {
  SceneObject& score = Plate(page, name, {side, {0, 0}, {width, kScoreHeight}}, kNamePlate).Owner();
  Localized(score, "Word", {Anchor::Left, {40, 0}, {340, kScoreHeight}}, word, kSmallest, Anchor::Left)
      .wraps = true;
  return score;
}

template <class Controller, class View>
Controller& AddController(WidgetAnimator& animator, View& view) {
  // The controller sits on the page itself, beside the animator and the view.
  auto& controller = animator.Owner().Add<Controller>();
  controller.SetView(view);
  animator.At("FadedOut").Add(&controller, &Controller::OnFadeOut);
  return controller;
}

}

WidgetAnimator& AddTournamentRewards(SceneObject& pages) {
  WidgetAnimator& animator = AddResultPage(pages, "TournamentRewards");
  SceneObject& page = animator.Owner();
  auto& view = page.Add<MatchResultsTournamentView>();
  SceneObject& match = AddScore(page, "Match", Anchor::TopLeft, kMatchWidth, "results_match_score");
  view.curMatchScoreText =
      &Caption(match, "Score", {Anchor::Right, {-40, 0}, {340, kScoreHeight}}, "", 72, Anchor::Right);
  SceneObject& badge = AddScore(page, "Whole", Anchor::TopRight, kTournamentWidth, "results_tournament_score")
                           .AddChild("Badge");
  PlaceOf(badge) = {Anchor::Right, {-20, 0}, {386, 56}};
  // The badge becomes 386 * 1.5 = 579 wide. Its left edge is then at 1016 - 20 - 579 = 417, to the
  // right of the word, which ends at 380.
  badge.SetLocalScale({kBadgeScale, kBadgeScale, 1});
  view.tournamentBadge = &AddBadge(badge);
  // Moved down by 90 to make room for the plates: the row begins 380 + 90 - 210 = 260 below the
  // top of the page, and the plates end at 150.
  AddStrip(page, AddController<MatchResultsTournamentController>(animator, view), -90);
  return animator;
}

WidgetAnimator& AddMonsterRewards(SceneObject& pages) {
  WidgetAnimator& animator = AddResultPage(pages, "MonsterRewards");
  auto& view = animator.Owner().Add<MatchResultGravemoorView>();
  AddStrip(animator.Owner(), AddController<MatchResultGravemoorController>(animator, view), 0);
  return animator;
}

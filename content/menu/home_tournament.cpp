/*
 * Fills the tournament block of the home page. From top to bottom, it holds the score, one prize,
 * three icon buttons, and the name with the time left. The upper two hang from the block's top and
 * the lower two from its bottom, so the block's height decides the gap in the middle. The helpers
 * leave the changing texts empty and hand references to them to the home view, its badge or the
 * prize's own component.
 */
#include "content/menu/home.h"

#include "content/menu/tournament/tournaments.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/home.h"
#include "game/menu/home/tournament_rewards_switch.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;

namespace {

constexpr float kBetween = 16, kPrize = 142;

// Adds the tournament's name, and the time until it ends.
void AddName(SceneObject& block, HomeView& view, float width) {
  SceneObject& plate = Plate(block, "Name", {Anchor::Bottom, {0, 0}, {width, kFinger}}).Owner();
  view.joinedTournamentName =
      &Caption(plate, "Title", {Anchor::TopLeft, {28, -8}, {width - 56, 46}}, "", 36, Anchor::Left);
  Localized(plate, "When", {Anchor::BottomLeft, {28, 10}, {250, 40}}, "cup_ends_in", kSmallest, Anchor::Left)
      .color = Look::kFaintText;
  AddTimeLeft(plate, {Anchor::BottomRight, {-28, 8}, {270, 44}}, 38).alignment = Anchor::Right;
}

void AddScore(SceneObject& block, HomeView& view, float width) {
  SceneObject& score = Plate(block, "Score", {Anchor::TopRight, {0, 0}, {width, kFinger}}).Owner();
  // Has to be stored first, because the score's text is kept in the badge itself.
  view.badge = &AddMedal(score, {Anchor::Left, {10, 0}, {120, 72}}, 38);
  Localized(score, "Label", {Anchor::Left, {140, 0}, {230, 44}}, "cup_your_score", 32, Anchor::Left).color =
      Look::kFaintText;
  view.badge->tournamentScore =
      &Caption(score, "Score", {Anchor::Right, {-28, 0}, {190, 60}}, "", 48, Anchor::Right);
  view.badge->tournamentScore->color = Look::kGold;
}

// Adds one of the prizes. Tapping it shows the next one.
void AddPrize(SceneObject& block, HomeController& home, float width) {
  Button& button =
      BareButton(block, "TournamentRewards", {Anchor::TopRight, {0, -kFinger - kBetween}, {width, kPrize}});
  button.With<Image>().tint = kPlate;
  SceneObject& object = button.Owner();
  auto& prize = object.Add<TournamentRewardsSwitch>();
  prize.home = &home;
  prize.image = &Ground(object, "Image", {Anchor::Left, {18, 0}, {118, 118}}, Color::White);
  prize.title = &Localized(object, "Title", {Anchor::TopLeft, {150, -26}, {370, 44}}, "", 34)
                     .With<LocalizationTextUI>();
  prize.rank = &Caption(object, "Rank", {Anchor::BottomLeft, {150, 24}, {370, 44}}, "", 38);
  prize.rank->color = Look::kGold;
  Picture(object, "Next", {Anchor::Right, {-16, 0}, {48, 48}}, "Sprites/arrow_right", Look::kFaintText);
  button.OnClick.Add(&prize, &TournamentRewardsSwitch::NextItem);
}

}

void AddTournament(SceneObject& block, HomeController& home) {
  // The width comes from the block, so its place must be set before this call. For a width of 620,
  // each button gets (620 - 32) / 3 = 196 units.
  const float width = PlaceOf(block).size.x, third = (width - 2 * kBetween) / 3;
  AddScore(block, home.View(), width);
  AddPrize(block, home, width);
  float left = 0;
  const auto add = [&](const char* name, const char* icon, void (HomeView::*press)()) {
    IconButton(block, name, {Anchor::BottomLeft, {left, kFinger + kBetween}, {third, kFinger}}, icon)
        .OnClick.Add(&home.View(), press);
    // Moves on by a button and a gap, so the order of the calls is the order from left to right.
    // At a width of 620, the buttons start at 0, 212 and 424.
    left += third + kBetween;
  };
  add("btnLeaderboard", "podium", &HomeView::OnTournamentLeaderboardBtnClick);
  add("btnRewards", "gift", &HomeView::OnTournamentRewardsBtnClick);
  add("btnInfo", "info", &HomeView::OnTournamentInfoBtnClick);
  AddName(block, home.View(), width);
}

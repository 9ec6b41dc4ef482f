/*
 * Builds the rank pictures and texts, and links them to a TournamentBadge component on the parent
 * itself. Nothing is hidden here, and the texts start empty.
 */
#include "content/tournament_badge.h"

#include "content/pieces.h"
#include "game/widgets/tournament_badge.h"

using namespace Pieces;

// Shows medals for the first three ranks, and a number or percentage for others.
TournamentBadge& AddBadge(SceneObject& parent) {
  auto& badge = parent.Add<TournamentBadge>();
  // The six pictures share this place and would cover each other if several were active.
  const Place place{Anchor::Left, {0, 0}, {56, 56}}, number{Anchor::Left, {64, 0}, {70, 44}};
  badge.leaderboardRank1 = &Picture(parent, "First", place, "Images_Items/image_prize_gold").Owner();
  badge.leaderboardRank2 = &Picture(parent, "Second", place, "Images_Items/image_prize_silver").Owner();
  badge.leaderboardRank3 = &Picture(parent, "Third", place, "Images_Items/image_prize_bronze").Owner();
  badge.leaderboardRankNone = &Picture(parent, "None", place, "Sprites/ring", Look::kFaintText).Owner();
  badge.leaderboardRank4_100 = &Picture(parent, "Place", place, "Sprites/star", Look::kGold).Owner();
  badge.leaderboardRank1_100Text = &Caption(*badge.leaderboardRank4_100, "Number", number, "");
  badge.leaderboardRankPercent = &Picture(parent, "Share", place, "Sprites/star", Look::kFaintText).Owner();
  // The text is a child of its picture, so both are shown and hidden together.
  badge.leaderboardRankPercentText =
      &Caption(*badge.leaderboardRankPercent, "Percent", {Anchor::Left, {60, 0}, {54, 44}}, "", kSmallest,
               Anchor::Right);
  // The number is right-aligned and ends at 114, so the sign at 116 follows it closely, however
  // many digits there are.
  Caption(*badge.leaderboardRankPercent, "Sign", {Anchor::Left, {116, 0}, {30, 44}}, "%", kSmallest,
          Anchor::Left);
  // Belongs to the parent, so it doesn't depend on which rank picture is active.
  badge.tournamentScore =
      &Caption(parent, "Score", {Anchor::Left, {176, 0}, {210, 44}}, "", kSmallest, Anchor::Left);
  return badge;
}

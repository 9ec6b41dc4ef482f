/*
 * Builds a rank badge, the caption for a percentage and a countdown text, then passes the menu on
 * to the functions that build the tournament's page, popups and results. AddMedal creates the
 * alternative looks of a rank on top of one another and stores them in the TournamentBadge, so a
 * badge reads properly when one of them is visible. ExplainShare adds its words to the
 * percentage's object, so it needs a badge that AddMedal has filled.
 */
#include "content/menu/tournament/tournaments.h"

#include "engine/ui/layout.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/leaderboards_tournament.h"
#include "game/menu/tournament/tournament_countdown.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;

TournamentBadge& AddMedal(SceneObject& parent, const Place& place, float textSize) {
  SceneObject& object = parent.AddChild("Rank");
  PlaceOf(object) = place;
  auto& badge = object.Add<TournamentBadge>();
  const auto medal = [&](const char* number, Color color) -> Ref<SceneObject> {
    // The diameter is the height of the place, so a place of 200 by 60 gives a medal of 60 by 60
    // in its middle.
    const Place circle{Anchor::Center, {0, 0}, {place.size.y, place.size.y}};
    SceneObject& made =
        Picture(object, "Medal" + std::string(number), circle, "Sprites/circle", color).Owner();
    Label(made, "Number", Place(), number, textSize, Anchor::Center).color = kDark;
    return &made;
  };
  badge.leaderboardRank1 = medal("1", Look::kGold);
  badge.leaderboardRank2 = medal("2", kSilver);
  badge.leaderboardRank3 = medal("3", kBronze);
  badge.leaderboardRankNone = &Caption(object, "None", Place(), "-", textSize).Owner();
  badge.leaderboardRank1_100Text = &Caption(object, "Number", Place(), "", textSize);
  // This is the object that carries leaderboardRank1_100Text, so both fields refer to the same
  // caption.
  badge.leaderboardRank4_100 = &badge.leaderboardRank1_100Text->Owner();
  SceneObject& share = object.AddChild("Share");
  // The row starts without a width and takes that of its texts, which keeps the number and the
  // percent sign together.
  PlaceOf(share) = {Anchor::Center, {0, 0}, {0, place.size.y}};
  share.Add<Row>().spacing = textSize / 8;
  share.Add<FitToContent>().height = false;
  badge.leaderboardRankPercent = &share;
  const auto part = [&](const char* name, const char* text) -> Text& {
    Text& made = Caption(share, name, {Anchor::TopLeft, {0, 0}, {0, place.size.y}}, text, textSize);
    made.With<FitToContent>().height = false;
    return made;
  };
  badge.leaderboardRankPercentText = &part("Percent", "");
  part("Sign", "%");
  return badge;
}

void ExplainShare(TournamentBadge& badge, Vec2 position, float pivot) {
  // The width is zero until the text is fitted, so the pivot decides which way the words grow: 0
  // to the right, 0.5 to both sides.
  const Place place{{0.5f, 0.5f}, {0.5f, 0.5f}, {pivot, 0.5f}, position, {0, 36}};
  Text& words = Localized(*badge.leaderboardRankPercent, "Of", place, "cup_share_of", kSmallest);
  words.With<FitToContent>().height = false;
  words.With<LayoutElement>();
}

Text& AddTimeLeft(SceneObject& parent, const Place& place, float size) {
  Text& time = Caption(parent, "Time", place, "", size);
  time.color = Look::kGold;
  time.With<TournamentCountdown>();
  return time;
}

void MakeTournaments(const Menu& menu) {
  NewPage<LeaderboardsTournamentController>(menu, "LeaderboardsTournament");
}

void FillTournaments(const Menu& menu) {
  AddBoard(menu);
  AddTournamentPopups(menu);
  AddTournamentResults(menu);
}

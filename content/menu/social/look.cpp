/*
 * Builds small object trees under the objects it is given, with empty or placeholder texts, and
 * hands back references or components through which the player's data can be set later. The larger
 * builders use the smaller: a board row contains a sign and a rank, and a state line is a set of
 * signed words. Parts that exclude one another are stacked in the same place, so the component
 * holding them has to choose which to show.
 */
#include "content/menu/social/look.h"

#include "content/menu/tournament/tournaments.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/social/leaderboard_item.h"
#include "game/menu/social/scroll_hints.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;

// The photo's holder fills the whole plate, over the sign, which is inset by the margin.
// Sign::frame refers to this holder and not to the outer plate, so activating it covers the sign
// while the plate stays visible.
SocialLook::Sign SocialLook::AddSign(SceneObject& parent, const Place& place, float margin) {
  SceneObject& frame = Plate(parent, "SignFrame", place, Look::kInset).Owner();
  Image& sign = Picture(frame, "killsign", Place::Fill({margin, margin, margin, margin}), "Sprites/friends",
                        Look::kButton);  // until the player's own sign has loaded
  SceneObject& photo = frame.AddChild("fbMask");
  PlaceOf(photo) = Place();
  photo.SetActive(false);
  return {sign, Ground(photo, "fbImage", Place(), Color::White), photo};
}

// The width in the place does not matter and callers may pass 0: the words are as wide as their
// text, and the line fits itself around them. With an icon of 20 and the spacing of 12,
// left-to-right words start 32 units in.
SocialLook::SignedWords SocialLook::AddSignedWords(SceneObject& parent, const std::string& name,
                                                   const Place& place, const std::string& sign, float side,
                                                   const std::string& key, float size) {
  SceneObject& line = parent.AddChild(name);
  PlaceOf(line) = place;
  line.Add<Row>().spacing = 12;
  line.Add<FitToContent>().height = false;
  SceneObject& holder = line.AddChild("Sign");  // without this holder, the row would stretch the icon
  PlaceOf(holder) = {Anchor::TopLeft, {0, 0}, {side, place.size.y}};
  Image& icon = Picture(holder, "Icon", {Anchor::Center, {0, 0}, {side, side}}, "Sprites/" + sign);
  Text& words =
      Localized(line, "Words", {Anchor::TopLeft, {0, 0}, {0, place.size.y}}, key, size, Anchor::Left);
  words.With<FitToContent>().height = false;
  return {line, icon, words};
}

Ref<SceneObject> SocialLook::AddState(SceneObject& parent, const char* name, const Place& place,
                                      const char* key, Color color) {
  const SignedWords state = AddSignedWords(parent, name, place, "circle", 20, key, 34);
  state.sign.tint = state.words.color = color;
  return &state.line;
}

Place SocialLook::Rest(float column, float top) {
  return Place::Fill({.left = kEdge + column + Look::kGap, .right = kEdge, .top = top, .bottom = kEdge});
}

ItemStatistics& SocialLook::AddStatistics(SceneObject& parent, const Place& place, ItemStatistics::Type type,
                                          const char* icon) {
  const std::string name(EnumName(type));
  SceneObject& tile = Plate(parent, name, place).Owner();
  auto& statistics = tile.Add<ItemStatistics>();
  statistics.type = type;
  // A size of -100 on a stretched width takes 50 units off each side, which clears the icon at 10
  // to 44.
  statistics.countText =
      &Caption(tile, "countText", {{0, 1}, {1, 1}, {0.5f, 1}, {0, -12}, {-100, 64}}, "", 52);
  Picture(tile, "Icon", {Anchor::TopLeft, {10, -10}, {34, 34}}, std::string("Sprites/") + icon,
          Look::kFaintText);
  // Gets the height left under the number: 92 is 12 + 64 for the number, 8 below the words and 8
  // between. A tile 168 high leaves 76.
  Text& words =
      Localized(tile, "Name", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 8}, {-16, place.size.y - 92}}, "stat_" + name);
  words.wraps = true;  // the Russian text needs two lines
  words.color = Look::kFaintText;
  return statistics;
}

TournamentBadge& SocialLook::AddRank(SceneObject& parent, const Place& place, float size) {
  SceneObject& object = parent.AddChild("Rank");
  PlaceOf(object) = place;
  auto& badge = object.Add<TournamentBadge>();
  const auto cup = [&](const char* name, const char* metal) {
    return &Picture(object, name, Place(), std::string("Images_Items/image_prize_") + metal).Owner();
  };
  badge.leaderboardRank1 = cup("First", "gold");
  badge.leaderboardRank2 = cup("Second", "silver");
  badge.leaderboardRank3 = cup("Third", "bronze");
  Text& none = Caption(object, "None", Place(), "-", size);
  none.color = Look::kFaintText;
  badge.leaderboardRankNone = &none.Owner();
  // A holder for each form lets the badge switch a number together with its percent sign.
  const auto part = [&](const char* name) -> SceneObject& {
    SceneObject& holder = object.AddChild(name);
    PlaceOf(holder) = Place();
    return holder;
  };
  badge.leaderboardRank4_100 = &part("Place");
  badge.leaderboardRank1_100Text = &Caption(*badge.leaderboardRank4_100, "Number", Place(), "", size);
  badge.leaderboardRankPercent = &part("Share");
  // The number stops at 0.8 of the size from the right edge, and the percent sign takes the last
  // 0.75. For size 42 that is 33.6 and 31.5, so they stay 2.1 apart.
  badge.leaderboardRankPercentText =
      &Caption(*badge.leaderboardRankPercent, "Percent", Place::Fill({.right = size * 0.8f}), "", size * 0.8f,
               Anchor::Right);
  Caption(*badge.leaderboardRankPercent, "Sign", {Anchor::Right, {0, 0}, {size * 0.75f, size}}, "%",
          size * 0.7f, Anchor::Left);
  // A bare Text, so that the badge has a score to write to; the profile page replaces it with a
  // styled caption.
  badge.tournamentScore = &part("Score").Add<Text>();
  return badge;
}

void SocialLook::AddScrollHints(SceneObject& parent, ScrollView& list, const Place& up, const Place& down) {
  auto& hints = parent.Add<ScrollHints>();
  hints.scrollRect = &list;
  const auto add = [&](const char* name, const Place& place, const char* icon, int pages) {
    SceneObject& arrow = Picture(parent, name, place, icon, Look::kFaintText).Owner();
    // The page count is bound to the click, so one Turn method serves both arrows: 1 for up, -1
    // for down.
    BareButton(arrow, "btnScroll", Place()).OnClick.Add(&hints, &ScrollHints::Turn, pages);
    return Ref(&arrow);
  };
  hints.upArrow = add("upArrow", up, "Sprites/arrow_up", 1);
  hints.downArrow = add("downArrow", down, "Sprites/arrow_down", -1);
}

Button& SocialLook::AddBattleButton(SceneObject& page) {
  Button& battle = PlainButton(page, "btnBattle", {Anchor::BottomLeft, {kEdge, kEdge}, {kColumn, 150}},
                               "menu_battle", Look::kAccent);
  battle.Child<Text>("Label").size = 50;
  return battle;
}

// The dots and the player fill the same row, and the item holds both, so one kind of row can serve
// as an entry or as a break in the list.
void SocialLook::BuildBoardRow(SceneObject& row, bool hasLeague) {
  PlaceOf(row) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kRow}};
  auto& item = row.Add<LeaderboardItem>();
  SceneObject& separator = row.AddChild("Separator");
  PlaceOf(separator) = Place();
  separator.SetActive(false);
  Caption(separator, "Dots", Place(), ". . .", 40).color = Look::kFaintText;
  item.Separator = &separator;

  Button& button = BareButton(row, "Player", Place());
  button.With<Image>().tint = kPlate;
  button.With<Mask>();  // skips drawing rows that are scrolled out of view
  button.OnClick.Add(&item, &LeaderboardItem::OnMoreOptionsClick);
  SceneObject& player = button.Owner();
  item.Player = &player;
  item.bgMe = &Ground(player, "bgMe", Place(), Look::kAccent.WithAlpha(0.5f)).Owner();
  item.rank = &AddRank(player, {Anchor::Left, {12, 0}, {84, 76}}, 42);
  ExplainShare(*item.rank, {242, -40});  // below the player's name
  const Sign sign = AddSign(player, {Anchor::Left, {112, 0}, {78, 78}}, 8);
  item.killsign = &sign.killSign;
  item.photo = &sign.frame;
  item.photoImg = &sign.picture;
  item.currentLevel = &Caption(player, "level", {Anchor::Left, {206, 0}, {70, 44}}, "--", 32);
  item.currentLevel->color = Look::kFaintText;
  item.nickname = &PlayerName(player, "nickname", Place::Fill({.left = 296, .right = 300}), 38);
  // Without a league, leagueIcon stays unset and the name keeps its right inset of 300, so the
  // columns line up on both kinds of board.
  if (hasLeague)
    item.leagueIcon = &Picture(player, "leagueIcon", {Anchor::Right, {-220, 0}, {52, 52}}, "Sprites/league");
  item.rating = &Caption(player, "rating", {Anchor::Right, {-28, 0}, {180, 52}}, "", 44, Anchor::Right);
  item.rating->color = Look::kGold;
}

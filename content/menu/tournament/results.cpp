// The results of a tournament: the player's rank, and the prizes for each rank.
#include "content/economy/economy.h"
#include "content/menu/tournament/tournaments.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/tournament/tournament_results.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;

namespace {

constexpr float kMargin = 48;
constexpr float kPrize = (Columns(5) - 2 * kMargin - 2 * Look::kGap) / 3;  // three fit side by side
constexpr float kPrizeHeight = 660;

void AddCompleted(const Menu& menu) {
  const auto [view, card] =
      AddPopup<PopupTournamentCompletedView>(menu.popups, {Columns(3), 760}, "cup_completed_title");
  view.goldsForOwned = ReadRules().duplicatePrizeGolds;
  view.badge = &AddMedal(card, {Anchor::Top, {0, -150}, {400, 230}}, 130);
  ExplainShare(*view.badge, {0, -96}, 0.5f);
  Localized(card, "Label", {Anchor::Top, {0, -410}, {800, 44}}, "cup_your_score", 34).color =
      Look::kFaintText;
  Text& score = Caption(card, "playerScore", {Anchor::Top, {0, -456}, {800, 84}}, "", 72);
  score.color = Look::kGold;
  // The score stands in the card and not on the medal. It is set before Show, so that Show finds
  // it.
  view.badge->tournamentScore = &score;
  view.badge->Show(nullptr);
  // Both buttons get the same place, so only one may show at a time. The return type is written
  // out because a lambda would otherwise return a copy of the button.
  const auto addButton = [&](const char* name, const char* key) -> Button& {
    const Place place{Anchor::Bottom, {0, kMargin}, {Columns(3) - 2 * kMargin, 130}};
    Button& button = PlainButton(card, name, place, key, Look::kAccent);
    button.Child<Text>("Label").size = 48;
    return button;
  };
  Button& claim = addButton("ClaimButton", "cup_claim");
  claim.OnClick.Add(&view, &PopupTournamentCompletedView::OnBtnClaimClick);
  view.ClaimButton = &claim.Owner();
  Button& gotIt = addButton("GotItButton", "cup_ok");
  gotIt.OnClick.Add(&view, &PopupTournamentCompletedView::OnBtnGotItClick);
  view.GotItButton = &gotIt.Owner();
}

void BuildPrize(SceneObject& tile) {
  PlaceOf(tile) = {Anchor::TopLeft, {0, 0}, {kPrize, kPrizeHeight}};
  With<Image>(tile).tint = Look::kCard;
  auto& view = tile.Add<TournamentRewardItemView>();
  // The controller is given its view right away, so the view is added first.
  tile.Add<TournamentRewardItemController>().SetView(view);
  view._rank = &Caption(tile, "_rank", {Anchor::Top, {0, -20}, {kPrize - 40, 70}}, "", 56);
  view._image = &Ground(tile, "_image", {Anchor::Top, {0, -92}, {150, 150}}, Color::White);
  view._title = &Caption(tile, "_title", {Anchor::Top, {0, -250}, {kPrize - 24, 50}}, "", 38);
  // Begins at 306 and is 340 high, so it ends at 646, 14 above the tile's lower edge.
  view._description =
      &Caption(tile, "_description", {Anchor::Top, {0, -306}, {kPrize - 60, kPrizeHeight - 320}}, "",
               kSmallest, Anchor::Top);
  view._description->wraps = true;
  view._description->color = Look::kFaintText;
}

// Adds the line below the prizes that shows how many skins are open, out of how many.
void AddSkins(SceneObject& card) {
  const Place place{Anchor::Bottom, {0, 40}, {Columns(5) - 2 * kMargin, kFinger}};
  SceneObject& line = Plate(card, "Skins", place, Look::kCard).Owner();
  auto& skins = line.Add<TournamentRewardSkinItemView>();
  Picture(line, "Icon", {Anchor::Left, {24, 0}, {76, 76}}, "Sprites/trophy", Look::kGold);
  skins.itemName = &Localized(line, "itemName", {Anchor::Left, {128, 0}, {520, 52}}, {}, 38, Anchor::Left);
  // Keeps the text next to the cup in right-to-left languages, too.
  skins.itemName->With<FitToContent>().height = false;
  Text& rule = Localized(line, "winsForSkin", {Anchor::Right, {-220, 0}, {520, 52}}, "cup_skin_wins", 34,
                         Anchor::Right);
  rule.color = Look::kFaintText;
  skins.winsForSkin = rule.Get<LocalizationTextUI>();
  // The three captions read as one, such as "3/10". This one is aligned right and ends 112 from
  // the right edge; the slash takes 112 to 82; the maximum is aligned left and starts at 24 + 58 =
  // 82.
  skins.openSkins = &Caption(line, "openSkins", {Anchor::Right, {-112, 0}, {80, 56}}, "", 44, Anchor::Right);
  Caption(line, "Of", {Anchor::Right, {-82, 0}, {30, 56}}, "/", 44);
  skins.maxSkins = &Caption(line, "maxSkins", {Anchor::Right, {-24, 0}, {58, 56}}, "", 44, Anchor::Left);
  for (const auto& number : {skins.openSkins, skins.maxSkins}) number->color = Look::kGold;
}

void AddRewards(const Menu& menu) {
  const auto [view, card] =
      AddPopup<PopupTournamentRewardsView>(menu.popups, {Columns(5), kPrizeHeight + 324}, "cup_prizes");
  SceneObject& tiles = card.AddChild("ContentObject");
  PlaceOf(tiles) = {Anchor::TopLeft, {kMargin, -150}, {Columns(5) - 2 * kMargin, kPrizeHeight}};
  tiles.Add<Row>().spacing = Look::kGap;
  // The tiles come from this template and go into the row made above.
  view.rewards.row = std::make_shared<Template>(BuildPrize);
  view.rewards.content = &tiles;
  // The order counts: gold comes first, then silver and bronze.
  view.medals = {Look::kGold, kSilver, kBronze};
  AddSkins(card);
}

}

void AddTournamentResults(const Menu& menu) {
  AddCompleted(menu);
  AddRewards(menu);
}

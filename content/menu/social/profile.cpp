// The player's own page: a card with name, rank and picture, and next to it the statistics or kill signs.
#include "game/menu/social/profile.h"
#include "content/league_ring.h"
#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "content/menu/tournament/tournaments.h"
#include "engine/storage/picture.h"
#include "engine/ui/grid.h"
#include "game/account/leagues.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/home.h"
#include "game/menu/parts/current_league.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/kill_signs.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/toggle_button.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;
using namespace SocialLook;

namespace {

constexpr float kMargin = 32, kStat = 168, kSign = 181;
constexpr float kOwnPicture = 280;  // width of the switch for showing the player's picture

// --- the card ---

SceneObject& AddMode(SceneObject& card, const char* name, const char* key, Ref<TournamentBadge>& badge) {
  SceneObject& mode = card.AddChild(name);
  // Both modes get this place, right of the sign: 32 + 200 for the sign, and another 32 between.
  PlaceOf(mode) = {Anchor::TopLeft, {264, -32}, {300, 200}};
  Localized(mode, "Word", {Anchor::TopLeft, {0, -8}, {300, 40}}, key, kSmallest, Anchor::Left).color =
      Look::kFaintText;
  badge = &AddRank(mode, {Anchor::TopLeft, {0, -64}, {150, 120}}, 72);
  ExplainShare(*badge, {-75, -66});
  return mode;
}

void AddNames(SceneObject& card, PlayerProfileView& view) {
  view.Nickname = &PlayerName(card, "Nickname",
                              {{0, 1}, {1, 1}, {0, 1}, {kMargin, -256}, {-kMargin - 2 * kFinger, 70}}, 52);
  const auto add = [&](const char* name, const char* icon, float right, void (PlayerProfileView::*press)()) {
    // The button is kFinger wide to be easy to hit, while the icon in it is 48. The value of right
    // moves it to the left: 0 for the outermost button, kFinger for the next.
    Button& button = BareButton(card, name, {Anchor::TopRight, {-8 - right, -236}, {kFinger, kFinger}});
    Picture(button.Owner(), "Icon", {Anchor::Center, {0, 0}, {48, 48}}, std::string("Sprites/") + icon,
            Look::kFaintText);
    button.OnClick.Add(&view, press);
  };
  add("btnCopyNickname", "copy", kFinger, &PlayerProfileView::OnBtnCopyNicknameClick);
  add("btnChangeNickname", "pencil", 0, &PlayerProfileView::OnBtnChangeNicknameClick);
  view.SystemTag =
      &Caption(card, "SystemTag", {Anchor::TopLeft, {kMargin, -336}, {330, 40}}, "", kSmallest, Anchor::Left);
  view.Country = &Caption(card, "Country", {Anchor::TopRight, {-kMargin, -336}, {190, 40}}, "", kSmallest,
                          Anchor::Right);
  view.SystemTag->color = view.Country->color = Look::kFaintText;
}

void AddLevel(SceneObject& card, PlayerProfileView& view) {
  SceneObject& level =
      Plate(card, "Level", {{0, 1}, {1, 1}, {0.5f, 1}, {0, -412}, {-64, 190}}, Look::kInset).Owner();
  view.CurLevelText =
      &Caption(level, "CurLevelText", {Anchor::TopLeft, {24, -20}, {130, 80}}, "", 68, Anchor::Left);
  view.CurLevelText->color = Look::kAccent;
  view.NextLevelText =
      &Caption(level, "NextLevelText", {Anchor::TopRight, {-24, -32}, {100, 60}}, "", 44, Anchor::Right);
  view.NextLevelText->color = Look::kFaintText;
  view.progressBar = &Child<ScrollBar>(level, "progressBar");
  view.progressBar->place = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 72}, {-48, 16}};
  view.progressBar->catchesPointer = false;
  view.CurTotalProgressText = &Caption(level, "CurTotalProgressText",
                                       {Anchor::BottomLeft, {24, 18}, {220, 40}}, "", 32, Anchor::Left);
  view.NeededTotalProgressText = &Caption(level, "NeededTotalProgressText",
                                          {Anchor::BottomRight, {-24, 18}, {220, 40}}, "", 32, Anchor::Right);
  view.NeededTotalProgressText->color = Look::kFaintText;
}

void AddLeague(SceneObject& card) {
  SceneObject& plate =
      Plate(card, "League", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 32}, {-64, 150}}, Look::kCard).Owner();
  // The league's view is a component on the plate itself, with its own references, so this
  // function does not need the PlayerProfileView.
  auto& league = plate.Add<CurrentLeagueView>();
  SceneObject& emblem = plate.AddChild("Emblem");
  PlaceOf(emblem) = {Anchor::Left, {14, 0}, {126, 126}};
  // The groove is added first so that the progress ring lies over it; where the progress ring is
  // not filled, the groove shows.
  LeagueRing(emblem, "Groove", Look::kInset);
  league.progress = &LeagueRing(emblem, "progress", Color::White);
  league.whole = kWholeRing;
  league.iconImage = &Picture(emblem, "iconImage", {Anchor::Center, {0, 0}, {64, 64}}, "Sprites/league");
  Text& name = Localized(plate, "leagueName", {Anchor::Left, {160, 0}, {190, 100}}, "", 36, Anchor::Left);
  name.wraps = true;
  league.leagueName = name.Get<LocalizationTextUI>();
  league.ratingText =
      &Caption(plate, "ratingText", {Anchor::Right, {-28, 0}, {130, 60}}, "", 46, Anchor::Right);
}

void AddIdentity(SceneObject& page, PlayerProfileView& view) {
  SceneObject& card = Plate(page, "Identity", LeftArea(Columns(2))).Owner();
  const Sign sign = AddSign(card, {Anchor::TopLeft, {kMargin, -kMargin}, {200, 200}}, 18);
  view.CurrentKillsign = &sign.killSign;
  view.fbImage = &sign.picture;
  view.fbMask = &sign.frame;
  // Career and cup stand in the same place; the view keeps both objects so that it can show one of
  // them.
  view.careerState = &AddMode(card, "careerState", "profile_world_rank", view.careerRank);
  SceneObject& cup = AddMode(card, "tournamentState", "profile_cup_rank", view.tournamentRank);
  view.tournamentState = &cup;
  // AddRank gave the badge a bare Text for the score. This caption to the right of the badge takes
  // its place, so AddMode must have set tournamentRank before.
  view.tournamentRank->tournamentScore =
      &Caption(cup, "Score", {Anchor::TopLeft, {160, -90}, {140, 70}}, "0", 48);
  view.tournamentRank->tournamentScore->color = Look::kGold;
  AddNames(card, view);
  AddLevel(card, view);
  AddLeague(card);
}

// --- statistics ---

void AddOverview(SceneObject& panel) {
  using enum ItemStatistics::Type;
  constexpr std::array<std::pair<ItemStatistics::Type, const char*>, 8> kDeeds{
      {{NumOfBattles, "flag"},
       {NumOfWins, "trophy"},
       {NumOfLesions, "close"},
       {ItemStatistics::Type::TimeInBattle, "clock"},
       {NumOfKills, "skull"},
       {RatingKD, "crosshair"},
       {BestScore, "star"},
       {MaxKills, "sprint"}}};
  int number = 0;
  for (const auto& [type, icon] : kDeeds) {
    // Cell gives the place within a row of four, and the next line moves it down by whole rows.
    // BestScore is number 6: column 2, row 1, so it lies 168 plus a gap down.
    Place place = Cell(number % 4, 4, Look::kGap, kStat);
    place.position.y = -static_cast<float>(number / 4) * (kStat + Look::kGap);
    AddStatistics(panel, place, type, icon);
    ++number;
  }
}

// --- kill signs ---

// Draws a strip with the colours for kill signs. Bots use the same ones.
std::shared_ptr<Texture> MakeStrip() {
  constexpr int kWidth = 256;
  // Must hold at least one colour, as the loop reads from it for each pixel.
  const std::vector<std::string>& colors = KillSignColors();
  auto strip = std::make_shared<Texture>(kWidth, 1);
  for (int x = 0; x < kWidth; ++x) {
    // Multiplying before dividing gives the colours bands of nearly equal width. With 10 colours,
    // x = 25 gives 250 / 256 = 0 and x = 26 gives 260 / 256 = 1; the last pixel gives 2550 / 256 =
    // 9, so the index stays in range.
    const Color color = kv_ColorHelper::HexToColor(colors[x * colors.size() / kWidth]);
    std::uint8_t* pixel = &strip->Pixels()[static_cast<std::size_t>(x) * 4];
    // Four bytes per pixel, the last one opaque alpha. Rounding instead of truncating turns a part
    // of 0.5 into 128, not 127.
    for (const float part : {color.r, color.g, color.b, 1.0f})
      *pixel++ = static_cast<std::uint8_t>(std::lround(part * 255));
  }
  return strip;
}

void BuildSign(SceneObject& tile) {
  PlaceOf(tile) = {Anchor::TopLeft, {0, 0}, {kSign, kSign}};
  auto& item = tile.Add<KillsignItem>();
  auto& toggle = ToggleButton::Build(tile);
  toggle.alwaysRefresh = true;
  GiveSound(toggle);
  // The plates hang under the toggle's two state objects, so they change with its state. What is
  // added to the tile itself below, such as the icon, belongs to both states.
  Ground(*toggle.isOffState, "Plate", Place(), kPlate);
  Ground(*toggle.isOnState, "Plate", Place(), Look::kCard);
  Ground(*toggle.isOnState, "Line", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 6}}, Look::kAccent);
  // Raised by 12 to make room for the price: the icon's lower edge is at 90.5 + 12 - 52 = 50.5,
  // and the price ends at 46.
  item.icon = &Ground(tile, "Icon", {Anchor::Center, {0, 12}, {104, 104}}, Color::White).With<PreviewIcon>();
  item.readyTick =
      &Picture(tile, "readyTick", {Anchor::TopRight, {-10, -10}, {40, 40}}, "Sprites/check", Look::kGood)
           .Owner();
  item.lock = &Picture(tile, "lock", {Anchor::TopLeft, {10, -10}, {36, 36}}, "Sprites/lock", Look::kFaintText)
                   .Owner();
  SceneObject& price = tile.AddChild("Price");
  PlaceOf(price) = {Anchor::Bottom, {0, 6}, {kSign, 40}};
  Picture(price, "Coin", {Anchor::Center, {-34, 0}, {32, 32}}, "Sprites/coin", Look::kGold);
  item.price = &Caption(price, "Text", {Anchor::Center, {30, 0}, {90, 40}}, "", 32, Anchor::Left);
  item.price->color = Look::kGold;
}

void AddKillSigns(SceneObject& panel, PlayerProfileController& page) {
  auto& view = panel.Add<KillsignView>();
  auto& controller = panel.Add<KillsignController>();
  controller.SetView(view);
  controller.playerProfileController = &page;
  // Set before the slider is built, because the slider is given this same texture: the colours the
  // player sees there are those the controller holds.
  controller.gradient = MakeStrip();
  // Copied now and not looked up later, so AddIdentity must have set it by this point.
  view.currentSign = page.View().CurrentKillsign;

  SceneObject& tone = Plate(panel, "Tone", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFinger}}).Owner();
  Localized(tone, "Word", {Anchor::Left, {kMargin, 0}, {170, 44}}, "sign_colour", 34, Anchor::Left).color =
      Look::kFaintText;
  // The right inset clears the switch: that reaches 24 + 280 = 304 units in, and the slider stops
  // at 340.
  view.Slider =
      &ToneSlider(tone, "Slider", Place::Fill({.left = 220, .right = kOwnPicture + 60}), controller.gradient);
  SceneObject& avatar = tone.AddChild("facebookAvatarButton");
  PlaceOf(avatar) = {Anchor::Right, {-24, 0}, {kOwnPicture, 90}};
  auto& toggle = ToggleButton::Build(avatar);
  toggle.parentAsToggleGroup = false;
  toggle.allowSwitchOff = true;
  Ground(*toggle.isOffState, "Plate", Place(), Look::kButton);
  Ground(*toggle.isOnState, "Plate", Place(), Look::kAccent);
  Localized(avatar, "Label", Place::Fill({.left = 16, .right = 16}), "sign_own_picture", kSmallest).wraps =
      true;
  controller.facebookAvatarButton = &toggle;

  auto& list = Child<ScrollView>(panel, "Signs");
  // Leaves a strip above for the tone slider and one below for the arrows and the due buttons,
  // each kFinger high plus a gap.
  list.place = Place::Fill({.top = kFinger + Look::kGap, .bottom = kFinger + Look::kGap});
  list.SetDirections(false, true);
  auto& grid = list.content->Add<Grid>();
  grid.spacing = Look::kGap;
  grid.columns = 6;
  // The width stays fixed for the six columns, while the height grows with the rows, which gives
  // the list something to scroll.
  list.content->Add<FitToContent>().width = false;
  AddScrollHints(panel, list, {Anchor::BottomLeft, {8, 23}, kArrow}, {Anchor::BottomLeft, {88, 23}, kArrow});
  view.items.row = std::make_shared<Template>(BuildSign);
  view.items.content = list.content;
}

// --- buttons, of which only one is shown at a time ---

void AddDueButtons(SceneObject& area, PlayerProfileView& view) {
  const Place place{Anchor::BottomRight, {0, 0}, {Columns(2), kFinger}};
  using View = PlayerProfileView;
  // Binds the click, hides the button and returns its object, through which the view can show it
  // when it is due.
  const auto add = [&](Button& button, void (View::*press)()) {
    button.OnClick.Add(&view, press);
    button.Owner().SetActive(false);
    return Ref<SceneObject>(&button.Owner());
  };
  view.btnChoose =
      add(PlainButton(area, "btnChoose", place, "sign_choose", Look::kAccent), &View::OnBtnChooseClick);
  Button& buy = PriceButton(area, "btnGetNow", place, CurrencyType::Gold, "");
  // The price is taken from the button itself, before add reduces it to a plain object.
  view.GetNowPrice = &PriceOf(buy);
  view.btnGetNow = add(buy, &View::OnBtnPremiumUnlockClick);
  view.btnPacks = add(PlainButton(area, "btnPacks", place, "sign_in_pack"), &View::OnBtnGetInPackClick);
  // These two only state a fact, so they are plates without a click. The right inset varies
  // because btnLocked has the level number there.
  const auto addPlate = [&](const char* name, const char* key, float right) -> SceneObject& {
    SceneObject& plate = Plate(area, name, place, Look::kInset).Owner();
    plate.SetActive(false);
    Localized(plate, "Text", Place::Fill({.left = 20, .right = right}), key, 34).color = Look::kFaintText;
    return plate;
  };
  view.btnReady = &addPlate("btnReady", "sign_in_use", 20);
  view.btnLocked = &addPlate("btnLocked", "sign_from_level", 120);
  view.lockedLevel = &Caption(*view.btnLocked, "Level", {Anchor::Right, {-32, 0}, {90, 60}}, "", 44);
  // An empty holder, which AddSocialFriends later fills with the connect and disconnect buttons.
  // Unlike the others, it is not hidden here.
  SceneObject& connect = area.AddChild("btnFBConnect");
  PlaceOf(connect) = place;
  view.btnFBConnect = &connect;
}

}

// MakeSocial must have created the page. The order of the steps matters too: AddKillSigns uses
// what AddIdentity has put into the view.
void FillProfile(const Menu& menu) {
  PlayerProfileController& controller = *menu.pages.Find<PlayerProfileController>();
  PlayerProfileView& view = controller.View();
  SceneObject& page = view.Owner();
  AddHeader(view, "profile_title", {}, &PlayerProfileView::OnBtnBackClick);
  AddIdentity(page, view);
  SceneObject& area = page.AddChild("Area");
  PlaceOf(area) = Rest(Columns(2));
  const auto tabs =
      Tabs(area, {Anchor::TopLeft, {0, 0}, {Columns(2), kFinger}}, {"profile_overview", "profile_signs"});
  // The names follow the order of the tabs above. They are also used to find the panels, below and
  // in AddSocialFriends, so a new name has to be changed there as well.
  TabsController& panels =
      Panels(area, Place::Fill({.top = kFinger + Look::kGap}), tabs, {"Overview", "Killsign"});
  controller.tabsController = &panels;
  AddOverview(*panels.Owner().FindChild("Overview"));
  AddKillSigns(*panels.Owner().FindChild("Killsign"), controller);
  // Added to the area and not to a panel, so they do not depend on which tab is open.
  AddDueButtons(area, view);
}

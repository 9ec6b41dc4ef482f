// The menu's first page: buttons for other pages on the left, the player's figure in the middle, and matches
// on the right.
#include "content/menu/home.h"
#include "content/menu/active_boost.h"
#include "content/menu/menu.h"
#include "game/account/character/customization.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/current_league.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/tournament_countdown.h"
#include "game/widgets/character_view.h"

using namespace MenuLook;

namespace {

constexpr float kWays = 430, kFight = Columns(2);  // widths of the columns
constexpr float kBetween = 16;
// Three buttons and two gaps fill the width of the left column exactly: (430 - 2 * 16) / 3 is
// about 132.7.
constexpr float kSmallButton = (kWays - 2 * kBetween) / 3;
constexpr float kCup = 150, kBattle = 180;

// --- left column ---

// Adds a red dot to the corner of a button. It is shown when there is something new.
Ref<SceneObject> HiddenNews(Button& way) {
  SceneObject& news = News(way.Owner());
  news.SetActive(false);
  return &news;
}

// Adds a locked button, with the name of the page and how to unlock it.
SceneObject& AddLockedWay(SceneObject& ways, const char* key, const char* reason) {
  SceneObject& way = Plate(ways, "Locked", {Anchor::TopLeft, {0, 0}, {kWays, kFinger}}).Owner();
  Picture(way, "Lock", {Anchor::Left, {28, 0}, {60, 60}}, "Sprites/lock", Look::kFaintText);
  // Leaves room for the lock: the text starts at 112 and is 430 - 124 = 306 wide, so it ends 12
  // units before the right edge.
  const Vec2 line{kWays - 124, 44};
  Beside(way, "Name", {Anchor::TopLeft, {112, -10}, line}, key, kButtonText).color = Look::kFaintText;
  Beside(way, "Reason", {Anchor::BottomLeft, {112, 12}, line}, reason);
  return way;
}

// Stacks the rows in the order of the calls. Each row is placed at (0, 0), because the Column sets
// the final positions. The way to the monsters exists twice, as a working button and as a locked
// row, and the view gets both.
void AddWays(HomeView& view, MenuHUDView& hud) {
  SceneObject& ways = view.Owner().AddChild("Ways");
  PlaceOf(ways) = LeftArea(kWays);
  ways.Add<Column>().spacing = kBetween;
  // The page and its handler are deduced, since the store's press goes to the HUD while the others
  // go to the home view.
  const auto add = [&](const char* name, const char* icon, const char* key, auto* page,
                       auto press) -> Button& {
    Button& way = RowButton(ways, name, {Anchor::TopLeft, {0, 0}, {kWays, kFinger}}, icon, key);
    way.OnClick.Add(page, press);
    return way;
  };
  view.notification =
      HiddenNews(add("btnEquipment", "gun", "home_equipment", &view, &HomeView::OnEquipmentBtnClick));
  add("btnStore", "cart", "home_store", &hud, &MenuHUDView::OnBtnStoreClick);
  view.friendsNotification =
      HiddenNews(add("btnFriends", "friends", "home_friends", &view, &HomeView::OnBtnFriendsClick));
  add("btnLeagues", "league", "home_leagues", &view, &HomeView::OnLeaguesBtnClick);
  add("btnOwnGame", "flag", "home_own_game", &view, &HomeView::OnOwnGameBtnClick);
  view.btnMorkinsMode =
      &add("btnMorkinsMode", "skull", "home_monsters", &view, &HomeView::OnBtnMorkinsModeClick);
  view.morkinsModeLocked = &AddLockedWay(ways, "home_monsters", "home_after_win");
}

void AddSmallButtons(HomeView& view) {
  const auto placeOf = [](int number) {
    // The buttons start 132.7 + 16 units apart, so number 2 starts about 297.3 units after the
    // edge and ends at 430, the width of the column.
    const float left = kEdge + static_cast<float>(number) * (kSmallButton + kBetween);
    return Place(Anchor::BottomLeft, {left, kEdge}, {kSmallButton, kFinger});
  };
  SceneObject& home = view.Owner();
  IconButton(home, "btnDailyBonus", placeOf(0), "gift").OnClick.Add(&view, &HomeView::OnBtnDailyBonusClick);
  IconButton(home, "btnWhatIsNew", placeOf(1), "news").OnClick.Add(&view, &HomeView::OnBtnWhatIsNewClick);
  Button& region = IconButton(home, "btnRegion", placeOf(2), "globe");
  // The view gets the globe and the text separately, because they lie on top of each other in the
  // same button.
  view.anyRegion = region.Owner().FindChild("Icon");
  region.OnClick.Add(&view, &HomeView::OnRegionBtnClick);
  view.regionText = &Caption(region.Owner(), "regionText", Place(), {}, kButtonText);
}

// --- middle ---

void AddFigure(HomeController& home, const MenuHUDView& hud) {
  // Reaches right up to both columns, unlike BetweenColumns, which keeps a gap. It doesn't cover
  // them, so their buttons stay free.
  auto& area = Child<CharacterSwipeForRotation>(home.Owner(), "Figure");
  area.place = Place::Fill({.left = kEdge + kWays, .right = kEdge + kFight, .top = kTop});
  home.characterSwipeForRotation = &area;
  // Both figures must have been stored in the HUD by now, which is why BuildMenu creates them
  // before it fills the pages.
  home.View()._characterMain = hud.customization->networkModelContainer;
  home.View()._characterOnLevel = &hud.customizationOnLevel->Owner();
}

// --- right column ---

Button& CupButton(SceneObject& fight, const char* name, const char* titleKey, const char* icon = "trophy",
                  Color tint = Look::kGold) {
  Button& button = BareButton(fight, name, {Anchor::TopRight, {0, 0}, {kFight, kCup}});
  button.With<Image>().tint = kPlate;
  Picture(button.Owner(), "Icon", {Anchor::Left, {28, 0}, {84, 84}}, std::string("Sprites/") + icon, tint);
  // Starts at 140, past the icon, which ends at 28 + 84 = 112.
  Localized(button.Owner(), "Title", {Anchor::TopLeft, {140, -24}, {424, 50}}, titleKey, 42, Anchor::Left)
      .Get<LocalizationTextUI>()
      ->StayLeft();
  return button;
}

// Adds the time until the tournament starts or ends.
Text& AddCountdown(SceneObject& cup, Ref<SceneObject>& badge, const char* name, const char* key) {
  // The label and the time are children of one object, so the view can switch them together
  // through `badge`, which is set here. Just the time is returned, because the two callers treat
  // it differently.
  SceneObject& object = cup.AddChild(name);
  PlaceOf(object) = Place();
  badge = &object;
  Text& when =
      Localized(object, "When", {Anchor::BottomLeft, {140, 24}, {150, 40}}, key, kSmallest, Anchor::Left);
  when.color = Look::kFaintText;
  when.Get<LocalizationTextUI>()->StayLeft();
  Text& time = Caption(object, "Time", {Anchor::BottomRight, {-28, 22}, {270, 44}}, "", 38, Anchor::Right);
  time.color = Look::kGold;
  return time;
}

// All three buttons have the same size and the same place at the top right, so they would cover
// one another if shown together. The view gets a reference to each. The active cup and the way to
// the career share one handler.
void AddCup(SceneObject& fight, HomeView& view) {
  Button& active = CupButton(fight, "GameModeActiveButton", "");
  active.OnClick.Add(&view, &HomeView::OnGameModeBtnClick);
  view.GameModeActiveButton = &active.Owner();
  view.TournamentName = &active.Child<Text>("Title");
  view.GameModeActiveUpcomingTime =
      &AddCountdown(active.Owner(), view.GameModeBadgeUpcoming, "GameModeBadgeUpcoming", "home_cup_starts");
  // This time gets a TournamentCountdown of its own. The upcoming one has none, so its text is
  // handed to the view instead.
  AddCountdown(active.Owner(), view.GameModeBadgeLive, "GameModeBadgeLive", "cup_ends_in")
      .With<TournamentCountdown>();

  Button& inactive = CupButton(fight, "GameModeInactiveButton", "home_no_cup");
  inactive.OnClick.Add(&view, &HomeView::OnGameModeInactiveBtnClick);
  view.GameModeInactiveButton = &inactive.Owner();

  Button& career = CupButton(fight, "btnCareer", "cup_to_career", "league", kSilver);
  career.OnClick.Add(&view, &HomeView::OnGameModeBtnClick);
  view.careerButton = &career.Owner();
  // These two have no countdown below the title, so the title can use the full height and wrap. It
  // still keeps 140 units free for the icon.
  for (Button* button : {&inactive, &career}) {
    Text& title = button->Child<Text>("Title");
    title.place = Place::Fill({.left = 140, .right = 28});
    title.wraps = true;
  }
}

// Adds the player's league and rating and, directly above "Battle", the boosts for the next matches.
void AddCareer(SceneObject& fight, HomeView& view, MenuHUDView& hud) {
  SceneObject& career = fight.AddChild("CareerGO");
  // Leaves space for the cup button above, 150 + 16 = 166 units, and for the battle button below,
  // 180 + 16 = 196 units.
  PlaceOf(career) = Place::Fill({.top = kCup + kBetween, .bottom = kBattle + kBetween});
  view.CareerGO = &career;
  const Vec2 boost{kFinger, kFinger};
  AddActiveBoost(career, {Anchor::BottomRight, {-kFinger - kBetween, 0}, boost}, BoostTypes::Exp, hud);
  AddActiveBoost(career, {Anchor::BottomRight, {0, 0}, boost}, BoostTypes::Dmg, hud);
  Button& button = BareButton(career, "btnLeague", {Anchor::TopRight, {0, 0}, {kFight, kFinger}});
  button.With<Image>().tint = kPlate;
  button.OnClick.Add(&view, &HomeView::OnLeaguesBtnClick);
  SceneObject& object = button.Owner();
  auto& league = object.Add<CurrentLeagueView>();
  league.iconImage = &Picture(object, "iconImage", {Anchor::Left, {32, 0}, {72, 72}}, "Sprites/league");
  league.leagueName =
      &Localized(object, "leagueName", {Anchor::Left, {140, 10}, {280, 48}}, "", 38, Anchor::Left)
           .With<LocalizationTextUI>();
  league.leagueName->StayLeft();
  league.ratingText =
      &Caption(object, "ratingText", {Anchor::Right, {-28, 10}, {160, 48}}, "", 42, Anchor::Right);
  // Starts at 140, like the name, and keeps 28 units free on the right, hence kFight - 168.
  league.progress = &Bar(object, "progress", {Anchor::BottomLeft, {140, 14}, {kFight - 168, 10}});
}

// AddGuide finds this button by the path "Pages/Home/Fight/btnBattle". If it or one of its parents
// gets another name, new players no longer see the guide.
void AddBattle(SceneObject& fight, MainSceneConnection& hub) {
  Button& battle = PlainButton(fight, "btnBattle", {Anchor::BottomRight, {0, 0}, {kFight, kBattle}},
                               "menu_battle", Look::kAccent);
  battle.Child<Text>("Label").size = 84;
  battle.OnClick.Add(&hub, &MainSceneConnection::BattleNow);
}

}

// Each side keeps an extra Look::kGap, so that a notice doesn't touch the columns.
Place BetweenColumns() {
  return Place::Fill({.left = kEdge + kWays + Look::kGap,
                      .right = kEdge + kFight + Look::kGap,
                      .top = kTop,
                      .bottom = kEdge});
}

void MakeHome(const Menu& menu) {
  menu.pages.home = &NewPage<HomeController>(menu, "Home").Owner();
  menu.pages.home->SetActive(true);
}

void FillHome(const Menu& menu) {
  // Looks the page up by its type, so MakeHome must have run before.
  HomeController& home = *menu.pages.Find<HomeController>();
  HomeView& view = home.View();
  view._backgroundCanvas = menu.background.Get<BackgroundController>();
  AddFigure(home, menu.hud);
  AddWays(view, menu.hud);
  AddSmallButtons(view);

  SceneObject& fight = home.Owner().AddChild("Fight");
  PlaceOf(fight) = RightArea(kFight);
  AddCup(fight, view);
  AddCareer(fight, view, menu.hud);
  view.TournamentGO = &fight.AddChild("TournamentGO");
  // Starts 166 units below the top, just under the cup button and level with the career block. The
  // size has to be set before AddTournament, which takes its width from here.
  PlaceOf(*view.TournamentGO) = {Anchor::TopRight, {0, -kCup - kBetween}, {kFight, 526}};
  AddTournament(*view.TournamentGO, home);
  AddBattle(fight, menu.hub);
  AddNotices(menu);
  // The hub gets the same two blocks as the view, so this has to come after both were created.
  menu.hub.careerGO = view.CareerGO;
  menu.hub.tournamentGO = view.TournamentGO;
}

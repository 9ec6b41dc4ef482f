// The page for matches that the player hosts: maps side by side, and the game mode below them.
#include "game/menu/squad/own_game.h"

#include "content/menu/framed_plates.h"
#include "content/menu/menu.h"
#include "content/menu/squad.h"
#include "engine/ui/widget_animator.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/map_item.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

constexpr Vec2 kMap{Columns(2), 440};
// The preview keeps a 16:9 shape inside a margin of 8 at each side, which is why 16 is taken off
// the width before the height is derived from it.
constexpr float kPreviewHeight = (kMap.x - 16) * 9 / 16;
// Everything below the maps is derived from their height, so a taller kMap pushes the mode panel
// down and makes it lower. The start button has a fixed height and doesn't follow.
constexpr float kModeTop = kTop + kMap.y + Look::kGap, kModeHeight = 1080 - kModeTop - kEdge;
constexpr float kSwitchSeconds = 0.25f;

// --- the maps ---

void BuildMap(SceneObject& tile) {
  PlaceOf(tile) = {Anchor::TopLeft, {0, 0}, kMap};
  auto& item = tile.Add<MapItem>();
  auto& toggle = ToggleButton::Build(tile);
  toggle.alwaysRefresh = true;  // the other tiles are added later
  GiveSound(toggle);
  AddFramedPlates(toggle, kPlate, Look::kPanel, 6);
  Picture(*toggle.isOnState, "readyTick", {Anchor::BottomRight, {-24, 24}, {60, 60}}, "Sprites/check",
          Look::kAccent);
  // Picture and title stay empty here, and MapItem gets references to both. The title's width
  // leaves 102 free at its right: the tick needs 84 of that, 60 for itself and 24 to the edge.
  item.previewIcon =
      &Ground(tile, "previewIcon", {Anchor::Top, {0, -8}, {kMap.x - 16, kPreviewHeight}}, Color::White);
  item.titleText = &Caption(tile, "titleText", {Anchor::BottomLeft, {28, 26}, {kMap.x - 130, 56}}, "",
                            Look::kHeading, Anchor::Left);
}

// Adds the maps. Their row continues to the screen's edges, so that players see that there are more.
void AddMaps(OwnGameController& page) {
  auto& strip = Child<ScrollView>(page.Owner(), "Maps");
  // Stretches across the whole page, because the anchors run from 0 to 1 and the width adds
  // nothing to that. The padding in the next call keeps the first and last maps away from the
  // screen's edges.
  strip.place = {{0, 1}, {1, 1}, {0.5f, 1}, {0, -kTop}, {0, kMap.y}};
  strip.MakeRow(Look::kGap, {.left = kEdge, .right = kEdge});
  page.View().scrollRect = &strip;
  // The page gets BuildMap as a recipe for tiles, together with the place where they belong. No
  // map is built here.
  page.maps.row = std::make_shared<Template>(BuildMap);
  page.maps.content = strip.content;
  // The arrows belong to the page and not to the strip's content, so they stay in the margins
  // while the maps scroll. They are as wide as kEdge.
  const Vec2 place{0, -kTop - kPreviewHeight / 2}, size(kEdge);
  Arrows(strip, page.Owner(), {Anchor::TopLeft, place, size}, {Anchor::TopRight, place, size}, Color::White)
      .visibleElements = 2;
}

// --- the mode ---

SceneObject& AddModeInfo(SceneObject& panel, const std::string& icon, const std::string& titleKey,
                         const std::string& textKey) {
  // The title's key also serves as the object's name, so the keys have to differ within a panel.
  SceneObject& info = panel.AddChild(titleKey);
  PlaceOf(info) = {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 0}, {0, kModeHeight}};
  Picture(info, "Icon", {Anchor::Top, {0, -30}, {120, 120}}, "Sprites/" + icon, Look::kText);
  Localized(info, "Title", {Anchor::Center, {0, 10}, {860, 70}}, titleKey, Look::kTitle);
  Text& text = Localized(info, "Text", {Anchor::Bottom, {0, 70}, {860, 90}}, textKey, 34);
  text.wraps = true;
  text.color = Look::kFaintText;
  return info;
}

// Animates a change of the mode: the old text leaves at one side, and the new one arrives from the other.
void AddSwitching(OwnGameGameMode& mode) {
  auto& moves = mode.Owner().Add<WidgetAnimator>();
  for (const auto& [trigger, way] : {std::pair{"Left", -1.0f}, std::pair{"Right", 1.0f}}) {
    // The function runs long after this one has returned, so it keeps its own copies of the
    // reference and the direction.
    const auto show = [inside = Ref(&mode.Owner()), way = way](float progress) {
      // In the first half the text moves away from the middle, then it jumps to the opposite side
      // and comes back to 0. With "Left", progress 0.4 gives -0.4 of a map's width, and 0.6 gives
      // +0.4.
      const float from = progress < 0.5f ? progress : progress - 1;
      PlaceOf(*inside).position.x = way * from * kMap.x;
    };
    // "Change" falls exactly on the jump at one half, after 0.125 seconds. At another moment,
    // players would see the text being replaced while it moves.
    moves.Add(trigger, {.seconds = kSwitchSeconds, .show = show, .moments = {{0.5f, "Change"}}});
  }
  // Both directions raise the same moment, so one handler is enough for them.
  moves.At("Change").Add(&mode, &OwnGameGameMode::OnUpdate);
}

Ref<NavButton> AddModeArrow(SceneObject& panel, const std::string& name, Anchor side, const std::string& icon,
                            OwnGameView& view, void (OwnGameView::*press)()) {
  SceneObject& object = panel.AddChild(name);
  auto& button = NavButton::Build(object);
  // Offsets count from the chosen side, so the right arrow needs a negative one to stay inside the
  // panel.
  button.place = {side, {side == Anchor::Left ? 24.0f : -24.0f, 0}, {kFinger, 160}};
  button.OnClick.Add(&view, press);
  GiveSound(button);
  for (const auto& [state, color] : {std::pair{button.enabledState, Look::kText},
                                     {button.disabledState, Look::kFaintText.WithAlpha(0.3f)}}) {
    // The icon's colour also decides about the plate: only kText gets the button's look. Whoever
    // changes the enabled colour above has to change this comparison too.
    Plate(*state, "Plate", Place(), color == Look::kText ? Look::kButton : Look::kCard);
    Picture(*state, "Icon", {Anchor::Center, {0, 0}, {60, 60}}, "Sprites/" + icon, color);
  }
  return &button;
}

// Builds a panel whose middle is a masked window. Only the "gameMode" object inside it moves
// during a change; the arrows and dots are children of the panel and stay where they are.
void AddMode(OwnGameView& view) {
  // The right margin leaves room for the start button, which is two columns wide, plus one gap
  // between them.
  const Place place = Place::Fill(
      {.left = kEdge, .right = kEdge + Columns(2) + Look::kGap, .top = kModeTop, .bottom = kEdge});
  SceneObject& panel = Plate(view.Owner(), "Mode", place).Owner();
  SceneObject& window = panel.AddChild("Window");
  // Each arrow is kFinger wide and 24 away from the panel's edge, so the window begins another 24
  // beyond it.
  PlaceOf(window) = Place::Fill({.left = kFinger + 48, .right = kFinger + 48});
  // Cuts off the text that slides out, which would otherwise run across the arrows. The mask has
  // to be on the window, because on "gameMode" it would move along with the text.
  window.Add<Mask>();
  SceneObject& inside = window.AddChild("gameMode");
  PlaceOf(inside) = Place();
  auto& mode = inside.Add<OwnGameGameMode>();
  view.gameMode = &mode;
  // Both descriptions lie at the same place, one over the other. OwnGameGameMode gets them as
  // separate references, so that it can tell them apart.
  mode.GameModeInfoDM = &AddModeInfo(inside, "star", "mode_title_deathmatch", "own_game_deathmatch");
  mode.GameModeInfoTDM = &AddModeInfo(inside, "friends", "mode_title_team_deathmatch", "own_game_teams");
  AddSwitching(mode);
  view.btnPrevios =
      AddModeArrow(panel, "btnPrevios", Anchor::Left, "arrow_left", view, &OwnGameView::OnBtnPreviosClick);
  view.btnNext =
      AddModeArrow(panel, "btnNext", Anchor::Right, "arrow_right", view, &OwnGameView::OnBtnNextClick);
  // Dot 0 lies at -30 and dot 1 at 30, which centres a pair. Another number of dots needs another
  // starting value.
  int number = 0;
  for (auto& dot : view.paginator) {
    const Place place{Anchor::Bottom, {-30 + 60 * static_cast<float>(number), 24}, {24, 24}};
    dot = &Picture(panel, "Dot" + std::to_string(number), place, "Sprites/circle");
    ++number;
  }
}

// --- the start button ---

void AddStart(OwnGameView& view) {
  // The button and its locked counterpart share this place, so that one can stand in for the
  // other. Neither is hidden here.
  const Place place{Anchor::BottomRight, {-kEdge, kEdge}, {Columns(2), 180}};
  Button& start = PlainButton(view.Owner(), "btnStart", place, "btn_start", Look::kAccent);
  // PlainButton has already made this label. The view also gets its localization, through which
  // the button's text can be changed later.
  Text& label = start.Child<Text>("Label");
  label.size = Look::kTitle;
  view.lobbyButtonLocTextUI = label.Get<LocalizationTextUI>();
  GiveSound(start, "start");
  start.OnClick.Add(&view, &OwnGameView::OnBtnStartClick);
  view.UnlockedState = &start.Owner();
  SceneObject& locked = Plate(view.Owner(), "LockedState", place).Owner();
  view.LockedState = &locked;
  Picture(locked, "Lock", {Anchor::Left, {28, 0}, {88, 88}}, "Sprites/lock", Look::kFaintText);
  // The text starts at 140, which is the lock's offset of 28, its width of 88, and a space of 24.
  Text& required =
      Localized(locked, "RequiredText", Place::Fill({.left = 140, .right = 24}), "own_game_locked", 38);
  required.wraps = true;
  view.RequiredText = required.Get<LocalizationTextUI>();
}

}

// Fills a page that has to be among the menu's pages already, because the result of the search is
// used at once. The parts don't depend on each other's order, except that later ones are added on
// top.
void FillOwnGame(const Menu& menu) {
  OwnGameController& page = *menu.pages.Find<OwnGameController>();
  page.mainSceneConnection = &menu.hub;
  AddHeader(page.View(), "home_own_game", {}, &OwnGameView::OnBtnBackClick);
  AddMaps(page);
  AddMode(page.View());
  AddStart(page.View());
}

/*
 * Builds what players see after dying: a veil for the colours, a card about the killer or the
 * watched player, and buttons on both sides of the card. AddDeath creates SpectatorView and its
 * controller, then the helpers add the parts and store references in the view. Everything but the
 * veil lies in Panels, which starts hidden. The veil has its own function, so a caller can add it
 * before the parts that should keep their colours and then pass it to AddDeath.
 */
#include "content/match/screen/death.h"

#include "content/match/screen/match_look.h"
#include "engine/picture/material.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/player/spectator.h"
#include "game/widgets/gameplay_timer.h"
#include "game/widgets/item_widgets.h"

using namespace MatchLook;

namespace {

constexpr Vec2 kCard{1120, 250};
constexpr Vec2 kButton{300, kFinger};
// The killer's sign starts at 36 and is 136 wide, so it ends at 172, and 24 is left before the
// words.
constexpr float kWords = 196;   // distance from the card's left edge to the killer's name
constexpr float kWeapon = 630;  // and to the killer's weapon
constexpr float kLine = 40, kGap = 12, kPairGap = 36;

// Makes a text as wide as its words.
Text& Fitted(Text& text) {
  // Only the width follows the words; the height stays as given. That is why callers can pass a
  // width of 0.
  text.With<FitToContent>().height = false;
  return text;
}

SceneObject& AddRow(SceneObject& parent, const std::string& name, float top) {
  SceneObject& row = parent.AddChild(name);
  PlaceOf(row) = {Anchor::TopLeft, {kWords, -top}, {kWeapon - kWords, kLine}};
  row.Add<Row>().spacing = kGap;
  return row;
}

// Adds a word and its number. They are grouped so that they stay together in right-to-left languages, too.
Ref<Text> AddFigure(SceneObject& row, const std::string& name, const std::string& word) {
  const Place place{Anchor::TopLeft, {0, 0}, {0, kLine}};
  SceneObject& pair = row.AddChild(name);
  PlaceOf(pair) = place;
  pair.Add<Row>().spacing = kGap;
  // The group has to fit its content as well, or it would keep the width 0 and the next pair would
  // overlap it.
  pair.Add<FitToContent>().height = false;
  Fitted(Localized(pair, "Word", place, word)).color = Look::kFaintText;
  Text& figure = Fitted(Caption(pair, "Figure", place, ""));
  figure.color = Look::kGold;
  return &figure;
}

// The three headings share one place. The two for a death are grouped in Eliminated, so a single
// call hides both when Watching is shown, as InventedDeath does.
void AddHeading(SceneObject& card, SpectatorView& view) {
  const Place place{Anchor::TopLeft, {36, -14}, {kWeapon, kLine}};
  const auto add = [&](SceneObject& parent, const char* name, const char* key) {
    Text& heading = Localized(parent, name, place, key, kSmallest, Anchor::Left);
    heading.color = Look::kFaintText;
    return &heading.Owner();
  };
  view.eliminatedGO = &card.AddChild("Eliminated");
  view.playerGO = add(*view.eliminatedGO, "ByAnother", "death_eliminated_by");
  view.suicideGO = add(*view.eliminatedGO, "ByOneself", "death_own_fault");
  view.watchingGO = add(card, "Watching", "death_watching");
}

void AddPerson(SceneObject& card, SpectatorView& view) {
  const Place sign{Anchor::TopLeft, {36, -74}, {136, 136}};
  view.KillerIcon = &Picture(card, "Sign", sign, "Images_Killsigns/image_killsign_00");
  view.fbMask = &card.AddChild("Portrait");
  PlaceOf(*view.fbMask) = sign;
  view.fbMask->Add<Mask>();
  view.fbImage = &Picture(*view.fbMask, "Picture", Place(), "Images_Items/image_empty");

  view.KillerName =
      &PlayerName(card, "Name", {Anchor::TopLeft, {kWords, -58}, {kWeapon - kWords - kGap, 66}}, 56);
  SceneObject& figures = AddRow(card, "Figures", 134);
  // Replaces the gap of 12 from AddRow by 36, so that a number is closer to its own word than to
  // the next pair.
  figures.Get<Row>()->spacing = kPairGap;
  view.KillerLevel = AddFigure(figures, "Level", "death_level");
  view.Score = AddFigure(figures, "Score", "death_score");

  SceneObject& career = AddRow(card, "Career", 186);
  view.careerGO = &career;
  const Place emblem{Anchor::TopLeft, {0, 0}, {kLine, kLine}};
  view.LeagueIcon = &Picture(career, "Emblem", emblem, "Sprites/star", Look::kFaintText);
  Text& league = Fitted(Caption(career, "League", {Anchor::TopLeft, {0, 0}, {0, kLine}}, ""));
  view.LeagueName = &league.With<LocalizationTextUI>();
  // Uses the same line as Career. The two are alternatives with separate objects, so that one can
  // replace the other.
  SceneObject& tournament = AddRow(card, "Tournament", 186);
  view.tournamentGO = &tournament;
  Fitted(Localized(tournament, "Word", {Anchor::TopLeft, {0, 0}, {0, kLine}}, "death_tournament"));
}

void AddWeapon(SceneObject& card, SpectatorView& view) {
  SceneObject& weapon = card.AddChild("Weapon");
  PlaceOf(weapon) = {Anchor::TopLeft, {kWeapon, 0}, {230, kCard.y}};
  view.WeaponIcon =
      &Picture(weapon, "Picture", {Anchor::Top, {0, -40}, {230, 122}}, "Images_Items/image_empty");
  view.WeaponRarity = &Rarity(weapon, "Rarity", {Anchor::Top, {0, -172}, {200, 8}});
  SceneObject& level = weapon.AddChild("Level");
  PlaceOf(level) = {Anchor::Top, {0, -190}, {230, kLine}};
  // The word ends at 230 - 96 = 134 and the number starts at 146, which gives a gap of 12, like
  // kGap.
  Localized(level, "Word", Place::Fill({.right = 96}), "death_level", kSmallest, Anchor::Right).color =
      Look::kFaintText;
  view.WeaponLevel = &Caption(level, "Figure", Place::Fill({.left = 146}), "", kSmallest, Anchor::Left);
}

Ref<GameplayTimer> AddCountdown(SceneObject& card) {
  SceneObject& frame = card.AddChild("Countdown");
  PlaceOf(frame) = {Anchor::Right, {-30, 0}, {190, 190}};
  GameplayTimer& timer = RingTimer(frame, "Ring", Place(), 1);
  timer.currentValueText = &Caption(timer.Owner(), "Seconds", Place(), "", 84);
  return &timer;
}

// Adds a button that opens the pause menu, where players choose the equipment for their next life.
void AddMenuButton(SceneObject& panels, SpectatorView& view) {
  // Measured from the middle of the panels. Half the card and half the button make (1120 + 300) /
  // 2 = 710; adding kMargin leaves that margin between their edges. AddWatchersButtons uses the
  // same sum on the right.
  const float left = -(kCard.x + kButton.x) / 2 - kMargin;
  Image& button = Pieces::Panel(panels, "Menu", {Anchor::Bottom, {left, kMargin}, kButton}, Look::kButton);
  button.With<TouchButton>().Name = "Pause";
  Localized(button.Owner(), "Label", Place(), "death_menu");
  view.leftPanelMenuButtonGO = &button.Owner();
}

Button& AddButton(SceneObject& buttons, const std::string& name, Anchor corner, const std::string& key,
                  Color color) {
  Button& button = Pieces::TextButton(buttons, name, {corner, {0, 0}, kButton}, key, color);
  button.Child<Text>("Label").With<LocalizationTextUI>();
  return button;
}

void AddWatchersButtons(SceneObject& panels, SpectatorView& view) {
  SceneObject& buttons = panels.AddChild("Buttons");
  PlaceOf(buttons) = {Anchor::Bottom, {(kCard.x + kButton.x) / 2 + kMargin, kMargin}, {kButton.x, kCard.y}};
  view.bottomMenuButtons = &buttons;
  Button& next = AddButton(buttons, "switch", Anchor::Top, "death_next_player", Look::kButton);
  next.OnClick.Add(&view, &SpectatorView::OnBtnSwitchClick);
  view.switchButton = &next;
  AddButton(buttons, "continue", Anchor::Bottom, "death_continue", Look::kAccent)
      .OnClick.Add(&view, &SpectatorView::OnBtnContinueClick);
}

}

Image& AddGreyVeil(SceneObject& screen) {
  Image& veil = Plate(screen, "Greyscale", Place(), Color::White);
  // A new material, so that changing its saturation affects only this veil.
  veil.material = std::make_shared<Material>();
  veil.material->SetFloat("_Saturate", 1);
  return veil;
}

// The page itself stays active and only Panels is hidden, so the controller can run before there
// is anything to show. SetView gets the view while most of its references are still empty; they
// are filled below.
SpectatorController& AddDeath(SceneObject& screen, Image& greyVeil) {
  SceneObject& page = screen.AddChild("Death");
  auto& view = page.Add<SpectatorView>();
  auto& controller = page.Add<SpectatorController>();
  controller.SetView(view);
  view.greyscaleFX = &greyVeil;
  SceneObject& panels = page.AddChild("Panels");
  panels.SetActive(false);
  view.Panels = &panels.Add<Widget>();
  // Panels only groups its children. If it caught the pointer, it would block what lies behind the
  // empty space around the card.
  view.Panels->catchesPointer = false;

  // The card covers health and ammunition, which dead players don't need.
  SceneObject& card = Plate(panels, "Card", {Anchor::Bottom, {0, kMargin}, kCard}, Look::kInset).Owner();
  Plate(card, "Edge", {Anchor::Left, {0, 0}, {10, kCard.y}}, Look::kBad);
  AddHeading(card, view);
  AddPerson(card, view);
  AddWeapon(card, view);
  controller.timer = AddCountdown(card);
  view.replayKitIndicator =
      &Picture(card, "Recording", {Anchor::TopRight, {-14, -14}, {24, 24}}, "Sprites/circle", Look::kBad)
           .Owner();
  AddMenuButton(panels, view);
  AddWatchersButtons(panels, view);
  return controller;
}

/*
 * Builds the results page on which players open their award boxes, with three rows for boxes on
 * the left and a panel with offers on the right. The helpers store what they create in
 * MatchResultsRewardsView. No box is created here: the controller receives BuildLootbox as a
 * template, and each box built from it has its own LootboxView and LootboxController. Both
 * controllers get their view after the helpers have filled it.
 */
#include "content/match/screen/boxes.h"

#include "content/economy/economy.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/results.h"
#include "content/opening_crate.h"
#include "content/spring.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/mask.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/results/lootbox.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/opening_crate.h"

using namespace MatchLook;

namespace {

// Three rows and the two gaps between them take 3 * 246 + 2 * 11 = 760, which is also the height
// of kOffers. Change these values together, or the rows and the panel will no longer be equally
// high.
constexpr Vec2 kBox{384, 246};
// The open crate has the same size as the picture of the closed one; the lid needs room, too.
constexpr float kCrate = 310;
constexpr float kBetween = 11;
constexpr float kLeft = 60;  // leaves room for the arrow that leads back
constexpr Vec2 kOffers{470, 760};
constexpr float kInset = 30, kWidth = kOffers.x - 2 * kInset;

// --- a box ---

void AddClosed(SceneObject& box, LootboxView& view) {
  // The unlocked and the locked state lie on top of each other within Closed, and both start
  // active. The locked one repeats the chest at 30% opacity, with a lock over it.
  const std::string chest = "Images_Items/image_crate_supply";
  const Place middle{Anchor::Center, {0, 0}, {190, 190}};
  SceneObject& closed = box.AddChild("Closed");
  view.BoxClosed = &closed;
  view.BoxUnlocked = &Picture(closed, "Unlocked", middle, chest).Owner();
  view.BoxLocked = &Plate(closed, "Locked", Place(), Look::kInset).Owner();
  Picture(*view.BoxLocked, "Chest", middle, chest, Color::White.WithAlpha(0.3f));
  Picture(*view.BoxLocked, "Lock", {Anchor::Center, {0, -10}, {80, 80}}, "Sprites/lock", Look::kFaintText);

  // This state is a sibling of Closed and not its child, so it can be visible while Closed is
  // hidden.
  view.openedBefore = &Plate(box, "OpenedBefore", Place(), Look::kInset).Owner();
  Picture(*view.openedBefore, "Chest", middle, chest, Color::White.WithAlpha(0.3f));
  Picture(*view.openedBefore, "Check", {Anchor::Center, {0, -10}, {80, 80}}, "Sprites/check",
          Look::kFaintText);
  view.openedBefore->SetActive(false);
}

// Adds a picture of a reward, with the amount in its top right corner.
Ref<SceneObject> AddReward(SceneObject& opened, const std::string& name, Ref<Text>& amount,
                           const std::string& picture) {
  // The picture must be called Icon, because IconOf and AddBlueprint find it by that name. The
  // caller's `amount` is set to the new text, which stays empty until a value is written to it.
  SceneObject& reward = opened.AddChild(name);
  Picture(reward, "Icon", {Anchor::Center, {0, 0}, {190, 190}}, "Images_Items/" + picture);
  amount = &Caption(reward, "Amount", {Anchor::TopRight, {-20, -14}, {180, 60}}, "", 52, Anchor::Right);
  amount->color = Look::kGold;
  return &reward;
}

Ref<PreviewIcon> IconOf(const Ref<SceneObject>& reward) {
  return &With<PreviewIcon>(*reward->FindChild("Icon"));
}

void AddBlueprint(SceneObject& opened, LootboxView& view) {
  view.RewardBlueprint = AddReward(opened, "Blueprint", view.RewardBlueprintCount, "image_parts");
  view.RewardBlueprintIcon = IconOf(view.RewardBlueprint);
  SceneObject& blueprint = *view.RewardBlueprint;
  // Makes the picture smaller and moves it up to free the lower part. It ends 8 + 160 = 168 below
  // the top and leaves 246 - 168 = 78, which is just where the count ends, at 40 + 38 from the
  // bottom.
  PlaceOf(*blueprint.FindChild("Icon")) = {Anchor::Top, {0, -8}, {160, 160}};
  view.RewardBlueprintRarity = &Rarity(blueprint, "Rarity", {Anchor::Left, {14, 0}, {8, kBox.y - 40}});
  // The pivot decides which edge x refers to: the owned number ends 14 left of the middle, the
  // needed one starts 14 right of it. The slash, 28 wide, fills the gap, so both numbers stay next
  // to it however many digits they have.
  const auto addCount = [&](const std::string& name, float pivot, float x, Anchor alignment) {
    const Place place{{0.5f, 0}, {0.5f, 0}, {pivot, 0}, {x, 40}, {140, 38}};
    return Ref(&Caption(blueprint, name, place, "", kSmallest, alignment));
  };
  view.RewardBlueprintCurValue = addCount("Owned", 1, -14, Anchor::Right);
  Caption(blueprint, "Of", {Anchor::Bottom, {0, 40}, {28, 38}}, "/");
  view.RewardBlueprintMaxValue = addCount("Needed", 0, 14, Anchor::Left);
  view.RewardBlueprintProgress = &Child<ScrollBar>(blueprint, "Progress");
  view.RewardBlueprintProgress->place = {Anchor::Bottom, {0, 16}, {kBox.x - 60, 22}};
  // The bar only displays progress. Without this, it could take clicks that are meant for the
  // box's button.
  view.RewardBlueprintProgress->interactable = view.RewardBlueprintProgress->catchesPointer = false;
}

// Adds what a box contained. It appears when the crate has opened.
SceneObject& AddInside(SceneObject& opened, LootboxView& view) {
  view.crate = &AddOpeningCrate(opened, kCrate);
  SceneObject& inside = opened.AddChild("Inside");
  PlaceOf(inside) = Place();
  // Hidden before Spring and the sound are added, so that neither begins before the crate has
  // opened.
  inside.SetActive(false);
  Spring(inside);
  Sounding(inside, "reward").playsAtStart = true;
  view.crate->OnOpened.Add([crate = Ref(&view.crate->Owner()), inside = Ref(&inside)] {
    crate->SetActive(false);
    inside->SetActive(true);
  });
  return inside;
}

void AddOpened(SceneObject& box, LootboxView& view) {
  SceneObject& opened = Plate(box, "Opened", Place(), Look::kCard).Owner();
  opened.SetActive(false);
  view.BoxOpened = &opened;
  opened.Add<CanvasGroup>();
  opened.Add<Mask>();  // keeps the crate's light within its box
  SceneObject& inside = AddInside(opened, view);
  // The rewards all lie in the same place, and none is hidden here. Which one a box shows is
  // decided later, through the references in the view.
  view.RewardCurrency_01 = AddReward(inside, "Credits", view.RewardCurrency_01_Value, "item_credits_01");
  view.RewardCurrency_02 = AddReward(inside, "Golds", view.RewardCurrency_02_Value, "item_gold_01");
  view.RewardItem = AddReward(inside, "Item", view.RewardItemCount, "image_parts");
  view.RewardItemIcon = IconOf(view.RewardItem);
  view.RewardItemGrenadesAndMedikits =
      AddReward(inside, "Consumable", view.RewardItemGrenadesAndMedikitsCount, "image_grenade");
  view.RewardItemGrenadesAndMedikitsIcon = IconOf(view.RewardItemGrenadesAndMedikits);
  AddBlueprint(inside, view);
}

void BuildLootbox(SceneObject& box) {
  PlaceOf(box) = {Anchor::TopLeft, {0, 0}, kBox};
  box.Add<Image>().tint = Look::kPanel;
  auto& button = box.Add<Button>();
  Pieces::GiveSound(button);
  auto& view = box.Add<LootboxView>();
  AddClosed(box, view);
  AddOpened(box, view);
  auto& controller = box.Add<LootboxController>();
  controller.SetView(view);
  button.OnClick.Add(&controller, &LootboxController::OnLootboxClick);
}

// --- the page ---

Ref<SceneObject> AddBoxRow(SceneObject& page, int number) {
  SceneObject& row = page.AddChild("Row" + std::to_string(number));
  // Rows count from 0 and y points up, hence the minus below: row 2 starts 2 * (246 + 11) = 514
  // under the top edge.
  const float top = static_cast<float>(number) * (kBox.y + kBetween);
  PlaceOf(row) = {Anchor::TopLeft, {kLeft, -top}, {3 * kBox.x + 2 * kBetween, kBox.y}};
  // Spaces the boxes that are put into this object, so they need no positions of their own.
  row.Add<Row>().spacing = kBetween;
  return &row;
}

void AddFigures(SceneObject& offers, MatchResultsRewardsView& view) {
  Picture(offers, "Golds", {Anchor::TopLeft, {kInset, -24}, {76, 76}}, "Images_Items/item_gold_01");
  view.GoldsValue =
      &Caption(offers, "GoldsValue", {Anchor::TopRight, {-kInset, -32}, {300, 60}}, "", 48, Anchor::Right);
  view.GoldsValue->color = Look::kGold;
  view.AvailableBoxesHint = &Caption(offers, "Left", {Anchor::Top, {0, -160}, {kWidth, 110}}, "", 96);
  Localized(offers, "LeftWord", {Anchor::Top, {0, -276}, {kWidth, 44}}, "results_boxes_left").color =
      Look::kFaintText;
}

void AddOffers(SceneObject& offers, MatchResultsRewardsView& view) {
  constexpr float kHeight = 124;
  view.BtnOneForFree = &PlainButton(offers, "btnOneForFree", {Anchor::Bottom, {0, 190}, {kWidth, kHeight}},
                                    "results_boxes_video", Look::kAccent);
  view.BtnUnlockAll = &PlainButton(offers, "btnUnlockAll", {Anchor::Bottom, {0, 36}, {kWidth, kHeight}},
                                   "results_boxes_golds");
  for (const auto& button : {view.BtnOneForFree, view.BtnUnlockAll}) button->With<Priced>();
  view.BtnOneForFree->OnClick.Add(&view, &MatchResultsRewardsView::OnBtnOneForFreeClick);
  view.BtnUnlockAll->OnClick.Add(&view, &MatchResultsRewardsView::OnBtnUnlockAllClick);
  view.AdButtonHint = view.BtnOneForFree->Child<Text>("Label").Get<LocalizationTextUI>();
  Text& label = view.BtnUnlockAll->Child<Text>("Label");
  // Ends the label 170 before the right edge. The coin covers 88 to 158 from that edge and the
  // price 20 to 84, so the label's area stays clear of them.
  label.place = Place::Fill({.left = 16, .right = 170});
  view.PremiumButtonHint = label.Get<LocalizationTextUI>();
  SceneObject& purchase = view.BtnUnlockAll->Owner();
  Picture(purchase, "Golds", {Anchor::Right, {-88, 0}, {70, 70}}, "Images_Items/item_gold_01");
  view.UnlockAllPrice = &Caption(purchase, "Price", {Anchor::Right, {-20, 0}, {64, 60}}, "", 44);
  view.UnlockAllPrice->color = Look::kGold;
}

// Animates the offers: when new boxes are available, their number pulses. When there are none left, the
// buttons for getting more do.
void AddUnlockMotions(SceneObject& offers, MatchResultsRewardsView& view) {
  view.UnlockAnimator = &offers.Add<WidgetAnimator>();
  // Half a sine wave takes the size from 1 to `largest` and back, so nothing stays enlarged. With
  // 1.5, progress 0 gives 1, progress 0.5 gives 1.5 and progress 1 gives 1 again.
  const auto jump = [](std::vector<Ref<SceneObject>> objects, float largest) {
    return [objects = std::move(objects), largest](float progress) {
      const float size = Lerp(1, largest, std::sin(progress * std::numbers::pi_v<float>));
      for (const auto& object : objects) object->SetLocalScale({size, size, 1});
    };
  };
  // The objects are read from the view now, so AddFigures and AddOffers must have run before.
  view.UnlockAnimator->Add("Available",
                           {.seconds = 0.4f, .show = jump({&view.AvailableBoxesHint->Owner()}, 1.5f)});
  view.UnlockAnimator->Add(
      "Unavailable",
      {.seconds = 0.4f, .show = jump({&view.BtnOneForFree->Owner(), &view.BtnUnlockAll->Owner()}, 1.08f)});
}

}

WidgetAnimator& AddAwardBoxes(SceneObject& pages) {
  WidgetAnimator& animator = AddResultPage(pages, "Boxes");
  SceneObject& page = animator.Owner();
  auto& view = page.Add<MatchResultsRewardsView>();
  view.LootboxContainer1 = AddBoxRow(page, 0);
  view.LootboxContainer2 = AddBoxRow(page, 1);
  view.LootboxContainer3 = AddBoxRow(page, 2);
  SceneObject& offers =
      Plate(page, "Offers", {Anchor::Right, {-kLeft, 0}, kOffers}, Look::kPanel.WithAlpha(0.9f)).Owner();
  AddFigures(offers, view);
  AddOffers(offers, view);
  AddUnlockMotions(offers, view);
  auto& controller = page.Add<MatchResultsRewardsController>();
  controller.SetView(view);
  const EconomyRules rules = ReadRules();
  controller.boxCost = rules.awardBoxPrice;
  controller.availableBoxesAfterUnlock = rules.awardBoxes;
  controller.availableBoxesHintFormat = {};  // empty, because a translated text below the number explains it
  controller.lootboxPrefab = std::make_shared<Template>(BuildLootbox);
  animator.At("FadedOut").Add(&controller, &MatchResultsRewardsController::OnFadeOut);
  return animator;
}

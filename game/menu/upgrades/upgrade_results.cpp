/*
 * Fills and animates the popups for a finished upgrade and a newly built item. Each UpdateFor
 * writes the ratings and then calls ShowItem, which sets alpha to 0 and so starts the opening.
 * EachFrame raises alpha to 1 for opening and closing alike; closingAnim decides the direction.
 * Close only starts the way back, and the popup really closes when that has ended.
 */
#include "engine/base/text.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gear.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/item_widgets.h"

namespace {

constexpr float kSpeed = 3;  // opening and closing take a third of a second each
constexpr float kWeaponGrows = 1.6f;

template <class Item>
int RatingAt(const Item& item, int level) {
  typename GearOf<Item>::State state;
  state.UpgradeLevel = level;
  return GearOf<Item>::Rating(item, state);
}

}

// --- the animation ---

template <class Item, class State>
void ItemResultPopupView::ShowItem(const Item& item, const State& state) {
  constexpr bool isWeapon = std::is_same_v<Item, GunInitSettings>;
  itemName->SetLocalizationKey(GearOf<Item>::Name(item));
  rarityView->UpdateView(item.Rarity);
  attackTitle->SetActive(isWeapon);
  defenseTitle->SetActive(!isWeapon);
  currentLevel->SetParameters(state.UpgradeLevel);
  previewIcon->UpdateView(item.PreviewIcon, isWeapon);
  scale = isWeapon ? kWeaponGrows : 1;
  alpha = 0;
  closingAnim = false;
  // Applies the first step at once, so that the item isn't seen where the last animation left it.
  EachFrame();
}

void ItemResultPopupView::EachFrame() {
  if (alpha >= 1) return;
  // The limit makes alpha end at exactly 1, which marks the animation as finished. At 60 frames
  // per second it grows by 0.05 per frame.
  alpha = std::min(alpha + kSpeed * Time::FrameTime(), 1.0f);
  With<CanvasGroup>(Owner()).opacity = closingAnim ? 1 - alpha : alpha;
  const float way = alpha * alpha;
  // With restsFor at 0.5, the item rests until alpha is about 0.71; at 0.9, `way` is 0.81 and the
  // share 0.62. Closing ignores the rest.
  MoveItem(closingAnim ? 1 - way : std::max(way - restsFor, 0.0f) / (1 - restsFor));
  // Calls the base class directly, because this class's own Close would start the animation again.
  if (closingAnim && alpha >= 1) HidingPopupView::Close();
}

void ItemResultPopupView::MoveItem(float share) {
  // Remembered only once, before the first move; later it would be a position that the animation
  // has changed.
  if (!originalItemPosition) originalItemPosition = container->place.position;
  container->place.position = Lerp(*originalItemPosition, Vec2(0, originalItemPosition->y), share);
  const float size = Lerp(1, scale, share);
  container->Owner().SetLocalScale({size, size, 1});
}

void ItemResultPopupView::Close() {
  // Ignored while an animation is running, so that a second call can't restart the closing.
  if (alpha < 1 || !Owner().Active()) return;
  alpha = 0;
  closingAnim = true;
}

// --- a finished upgrade ---

template <class Item, class State>
bool PopupNewUpgradeLevelView::Update(const Item& item, const State& state) {
  const int level = state.UpgradeLevel;
  // With 5 upgrades, levels 1 to 5 are valid. Level 0 has no earlier level to compare with.
  if (level < 1 || level > std::ssize(item.Upgrade)) return false;
  const int before = RatingAt(item, level - 1);
  currentRatio->text = ToText(before);
  benefitRatio->text = "+ " + ToText(RatingAt(item, level) - before);
  ShowItem(item, state);
  return true;
}
bool PopupNewUpgradeLevelView::UpdateFor(const WeaponState& state, const GunInitSettings& gun) {
  return Update(gun, state);
}
bool PopupNewUpgradeLevelView::UpdateFor(const ItemState& state, const BodyPartItem& piece) {
  return Update(piece, state);
}

// --- a newly built item ---

template <class Item, class State>
void PopupItemAssembledView::Update(const Item& item, const State& state) {
  currentRatio->text = ToText(RatingAt(item, state.UpgradeLevel));
  // The number of upgrades is also the highest level.
  maxRatio->text = ToText(RatingAt(item, static_cast<int>(item.Upgrade.size())));
  ShowItem(item, state);
}
void PopupItemAssembledView::UpdateFor(const WeaponState& state, const GunInitSettings& gun) {
  Update(gun, state);
}
void PopupItemAssembledView::UpdateFor(const ItemState& state, const BodyPartItem& piece) {
  Update(piece, state);
}

/*
 * Builds a boost button with two looks, one for a running boost with a bar and a faint one with a
 * plus sign. The BoostsMainView holds both looks, and a press goes to the BoostsMainController.
 */
#include "content/menu/active_boost.h"

#include "content/menu/menu_look.h"
#include "game/menu/home/active_boost.h"
#include "game/menu/shell/menu_hud.h"

using namespace MenuLook;

void AddActiveBoost(SceneObject& parent, const Place& place, BoostTypes kind, MenuHUDView& menu) {
  // Any kind other than Dmg is treated as experience.
  const bool isDamage = kind == BoostTypes::Dmg;
  Button& button = BareButton(parent, isDamage ? "btnBoostDamage" : "btnBoostExperience", place);
  button.With<Image>().tint = kPlate;
  SceneObject& object = button.Owner();
  // Off until everything is wired, so that the components don't start with a view that is only
  // half filled.
  object.SetActive(false);
  auto& view = object.Add<BoostsMainView>();
  view._boostType = kind;
  view._menuHUD = &menu;
  const std::string picture = isDamage ? "Images_Items/image_boost_dmg" : "Images_Items/image_boost_exp";
  const auto addState = [&](const char* name, Color tint) -> SceneObject& {
    SceneObject& state = object.AddChild(name);
    PlaceOf(state) = Place();
    Picture(state, "Picture", {Anchor::Center, {0, 5}, {84, 84}}, picture, tint);
    return state;
  };
  view._active = &addState("Active", Color::White);
  // The bar keeps 8 units free at either side: a button 120 wide gets a bar of 104.
  view._progress = &Bar(*view._active, "Left", {Anchor::Bottom, {0, 8}, {place.size.x - 16, 8}}, Look::kGood);
  view._inactive = &addState("Inactive", Color::White.WithAlpha(0.35f));
  Picture(*view._inactive, "Plus", {Anchor::BottomRight, {-10, 10}, {34, 34}}, "Sprites/plus", Look::kGood);
  auto& controller = object.Add<BoostsMainController>();
  controller.SetView(view);
  button.OnClick.Add(&controller, &BoostsMainController::OnMoveToBoosts);
  object.SetActive(true);
}

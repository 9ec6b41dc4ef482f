/*
 * Builds the map as a plate whose mask cuts off whatever reaches beyond it, and connects its parts
 * to kv_MiniMap. Marks for players are made from a template, while the player's own mark is a
 * fixed picture in the middle.
 */
#include "content/match/screen/mini_map.h"

#include "content/match/screen/match_look.h"
#include "engine/scene/template.h"
#include "engine/storage/picture.h"
#include "game/match/hud/mini_map.h"

using namespace MatchLook;

namespace {

constexpr Vec2 kMarkSize{20, 20}, kOwnMarkSize{36, 36};

// Builds a marker for a player, in the colour of their team.
void BuildMark(SceneObject& mark) {
  // A new mark is invisible until its opacity is raised.
  mark.Add<CanvasGroup>().opacity = 0;
  auto& icon = mark.Add<kv_IconItem>();
  auto& picture = mark.Add<Image>();
  picture.place = {Anchor::Center, {0, 0}, kMarkSize};
  picture.catchesPointer = false;
  icon.picture = &picture;
  icon.dot = Resources::Load<Sprite>("Textures/GUI/Sprites/circle");
  icon.arrow = Resources::Load<Sprite>("Textures/GUI/Sprites/pointer");
}

}

kv_MiniMap& AddMiniMap(SceneObject& panel, const Place& place) {
  SceneObject& object = Plate(panel, "MiniMap", place, kNamePlate).Owner();
  object.Add<Mask>();
  auto& map = object.Add<kv_MiniMap>();
  map.ground = &Plate(object, "Ground", {Anchor::Center, {0, 0}, {0, 0}}, Color::White);
  // The ground has neither size nor picture yet, so it starts hidden.
  map.ground->Owner().SetActive(false);
  map.markIcon = std::make_shared<Template>(BuildMark);
  Picture(object, "OwnMark", {Anchor::Center, {0, 0}, kOwnMarkSize}, "Sprites/arrow_up", Look::kGold);
  return map;
}

#include "content/menu/equipment/figure.h"

#include "content/menu/menu.h"
#include "engine/ui/mask.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/widgets/character_view.h"

static constexpr float kAside = 200;  // pairs of pistols need more room than there is between the panels

CharacterSwipeForRotation& AddCloseUp(const Menu& menu, SceneObject& middle, const std::string& name,
                                      const Place& place) {
  auto& area = Child<CharacterSwipeForRotation>(middle, "Figure");
  area.place = Place::Fill({.left = -kAside, .right = -kAside});
  area.Owner().SetSiblingIndex(0);  // behind the hints
  middle.SetSiblingIndex(0);        // behind the panels
  area.Owner().Add<Mask>();
  SceneObject& position = area.Owner().AddChild(name);
  PlaceOf(position) = place;
  menu.hub.Get<PreviewCharacterPositionSwitcher>()->positions.push_back({.transform = &position});
  return area;
}

#include "content/menu/equipment/figure.h"

#include "content/menu/menu.h"
#include "engine/ui/mask.h"
#include "game/framework/screens/character_view.h"
#include "game/hub/main_scene_connection.h"
#include "game/menu/parts/preview_switcher.h"

CharacterSwipeForRotation& AddCloseUp(const Menu& menu, SceneObject& middle, const std::string& name,
                                      const Place& place) {
  auto& area = Child<CharacterSwipeForRotation>(middle, "Figure");
  area.place = Place();
  area.Owner().SetSiblingIndex(0);  // behind the hints
  area.Owner().Add<Mask>();
  SceneObject& position = area.Owner().AddChild(name);
  PlaceOf(position) = place;
  menu.hub.Get<PreviewCharacterPositionSwitcher>()->positions.push_back({.transform = &position});
  return area;
}

/*
 * Adds a ring picture to an emblem, filled around its middle and turned by 135 degrees.
 */
#include "content/league_ring.h"

#include "game/account/leagues.h"

Image& LeagueRing(SceneObject& emblem, const std::string& name, Color color) {
  Image& ring = Pieces::Picture(emblem, name, Place(), "Sprites/ring", color);
  ring.fillFrom = Image::Fill::Around;
  ring.fill = kWholeRing;
  ring.Owner().SetLocalEulerAngles({0, 0, 135});
  return ring;
}

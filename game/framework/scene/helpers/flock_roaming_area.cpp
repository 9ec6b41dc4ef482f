/*
 * Creates a flock from a random template on demand, places it below this object and gives it the
 * area and landing places. SetChildAmount sets its number of birds and creates it if needed.
 */
#include "game/framework/scene/helpers/flock_roaming_area.h"

#include "engine/base/random.h"
#include "engine/picture/effects.h"
#include "engine/scene/template.h"

BirdFlock* FlockRoamingArea::CurFlockBehaviour() {
  if (_curFlockBehaviour || FlockBehaviour.empty()) return _curFlockBehaviour.Get();
  const auto& drawn = Random::Shared().Pick(FlockBehaviour);
  SceneObject& clone = Instantiate(*drawn, Owner().Position(), Owner().Rotation(), &Owner());
  _curFlockBehaviour = clone.GetBelow<BirdFlock>(true);
  if (!_curFlockBehaviour) return nullptr;
  _curFlockBehaviour->area = AreaSize;
  _curFlockBehaviour->birds = 0;
  if (_landingSpotController) {
    const auto& places = _landingSpotController->Children();
    // The list is copied, so places added to the controller later aren't used.
    _curFlockBehaviour->landingPlaces.assign(places.begin(), places.end());
  }
  return _curFlockBehaviour.Get();
}

void FlockRoamingArea::SetChildAmount(unsigned birds) {
  if (BirdFlock* flock = CurFlockBehaviour()) flock->birds = static_cast<int>(birds);
}

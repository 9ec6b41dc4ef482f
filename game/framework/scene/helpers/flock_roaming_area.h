// The area where a scene's birds fly.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class BirdFlock;
class Template;

class FlockRoamingArea : public Component {
 public:
  // Set by the scene.
  Vec3 AreaSize{25, 10, 25};                              // metres
  std::vector<std::shared_ptr<Template>> FlockBehaviour;  // one is chosen at random
  Ref<SceneObject> _landingSpotController;  // its children are places where birds rest; may be null

  BirdFlock* CurFlockBehaviour();  // created on first use, without birds; null without templates
  void SetChildAmount(unsigned birds);

 private:
  Ref<BirdFlock> _curFlockBehaviour;
};

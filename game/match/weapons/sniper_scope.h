// Covers the view with a scope while the gun on the same object is aimed.
#pragma once

#include "engine/scene/scene_object.h"

class CanvasGroup;
class Image;
class Sprite;
class Text;
class kv_Gun;

class kv_SniperScope : public Component {
 public:
  // Set by the template.
  std::shared_ptr<Sprite> Scope;
  Ref<Image> ScopeImage;  // displays the scope; a text below it shows the distance
  std::vector<Ref<SceneObject>> OnScopeDisable;
  bool m_show_distance = true;
  float Max_Distance = 1000;  // maximum distance that it measures, in metres
  float m_SmoothAppear = 12;

  void GetDistance();

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  Ref<kv_Gun> m_gun;
  Ref<CanvasGroup> Alpha;
  Ref<Text> DistanceText;
  float m_alpha = 0, m_dist = 0;
  Vec3 m_point{0};  // the last point measured
};

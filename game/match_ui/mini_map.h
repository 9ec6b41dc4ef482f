// The match's mini map, and the marks on it.
#pragma once

#include "engine/scene/scene_object.h"

class CanvasGroup;
class Image;
class Sprite;
class Template;
struct MapPicture;

// The world from above: one player in the middle, his view always up.
class kv_MiniMap : public Component {
 public:
  // Set when the screen is put together.
  Ref<Image> ground;                   // is moved and turned
  std::shared_ptr<Template> markIcon;  // with a kv_IconItem
  float reach = 25;                    // metres from the middle to each edge

  void ShowLevel(const MapPicture& level);
  void SetTarget(SceneObject* t);  // stays in the middle; after his end the map stays where it is
  SceneObject* Target() const { return m_Target.Get(); }

  Vec2 PlaceOf(Vec3 point) const;      // in units from the middle
  float TurnOf(Vec3 direction) const;  // in degrees, against the clock
  Vec2 ToEdge(Vec2 place) const;       // moves what lies outside to the nearest place on the map

 protected:
  void WhenCreated() override;
  void AfterFrame() override;

 private:
  Ref<SceneObject> m_Target;
  Rect area_;           // of the level's picture, in metres
  Vec3 middle_{0};      // where the target is, or was
  Vec3 view_{0, 0, 1};  // where he looks, level
};

// The picture of a mark.
class kv_IconItem : public Component {
 public:
  // Set by the template. The dot shows where somebody is, the arrow also where he looks.
  Ref<Image> picture;
  std::shared_ptr<Sprite> dot, arrow;

  Ref<SceneObject> bearer;

  // Shows it after the delay, and takes it away again stopAfter seconds later; 0: never. The flag, 1 for a
  // friend, gives the colour the first time only. False while it is hidden.
  bool DelayStart(float delay, float stopAfter, int myTeamFlag);

 protected:
  void WhenCreated() override;
  void AfterFrame() override;

 private:
  float Opacity() const;

  Ref<CanvasGroup> group;
  Ref<kv_MiniMap> map_;
  bool teamColorUpdated = false, isFriend_ = false;
  // The opacity follows from when it was shown last: a fade doesn't stop while the pause hides the map.
  double shownAt_ = 0;
  float opacityBefore_ = 0, fadeIn_ = 0, stopAfter_ = 0;  // the two last ones in seconds
};

// The mark of whoever bears it. The local player has none.
class kv_MiniMapItem : public Component {
 public:
  // Dots that come at once and vanish beyond the edge; else arrows.
  inline static bool SimpleMiniMapItem = true;

  bool WasCreated() const { return static_cast<bool>(cacheItem); }  // in its first frame
  bool ShowIcon(int myTeamFlag, bool stopAfter);  // for 5 s, or for good; false: it can't be shown now

 protected:
  void WhenStarted() override;
  void WhenDestroyed() override;

 private:
  Ref<SceneObject> cacheItem;
};

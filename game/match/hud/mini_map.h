// The match's mini map, and the icons on it.
#pragma once

#include "engine/scene/scene_object.h"

class CanvasGroup;
class Image;
class Sprite;
class Template;
struct MapPicture;

// Shows the arena from above. The player is in the middle, and looks up.
class kv_MiniMap : public Component {
 public:
  // Set when the screen is built.
  Ref<Image> ground;                   // the arena's picture, which this component moves and turns
  std::shared_ptr<Template> markIcon;  // contains a kv_IconItem
  float reach = 25;                    // metres from the middle to each edge

  static kv_MiniMap* Current();  // null outside of matches, and until it is first shown

  void ShowLevel(const MapPicture& level);
  // The target stays in the middle. After its destruction, the map stops moving.
  void SetTarget(SceneObject* t);
  SceneObject* Target() const { return m_Target.Get(); }

  Vec2 PlaceOf(Vec3 point) const;      // returns a place on the map, in canvas units from the middle
  float TurnOf(Vec3 direction) const;  // returns an angle on the map, in degrees, counterclockwise
  Vec2 ToEdge(Vec2 place) const;       // moves a place outside of the map to the nearest one on its edge

 protected:
  void WhenCreated() override;
  void AfterFrame() override;

 private:
  inline static Ref<kv_MiniMap> current_;
  Ref<SceneObject> m_Target;
  Rect area_;           // area of the arena's picture, in metres
  Vec3 middle_{0};      // the last position of the target
  Vec3 view_{0, 0, 1};  // horizontal direction in which the target looks
};

// An icon on the mini map.
class kv_IconItem : public Component {
 public:
  // Set by the template. The dot shows only a position, the arrow also a direction.
  Ref<Image> picture;
  std::shared_ptr<Sprite> dot, arrow;

  Ref<SceneObject> bearer;

  // Shows the icon after `delay` seconds, and hides it again `stopAfter` seconds later; 0: never. A
  // myTeamFlag of 1 means a teammate; the colour is only set in the first call. Returns false while the map
  // is hidden.
  bool DelayStart(float delay, float stopAfter, int myTeamFlag);

 protected:
  void WhenCreated() override;
  void AfterFrame() override;

 private:
  float Opacity() const;

  Ref<CanvasGroup> group;
  Ref<kv_MiniMap> map_;
  bool teamColorUpdated = false, isFriend_ = false;
  // The opacity is calculated from the time when the icon was last shown. So it is also right after a pause,
  // which hides the map.
  double shownAt_ = 0;
  float opacityBefore_ = 0, fadeIn_ = 0, stopAfter_ = 0;  // the last two: in seconds
};

// Shows its object on the mini map. Does nothing for the local player.
class kv_MiniMapItem : public Component {
 public:
  // If true, icons are dots that appear immediately, and disappear beyond the edge. Otherwise, they are
  // arrows.
  inline static bool SimpleMiniMapItem = true;

  bool WasCreated() const { return static_cast<bool>(cacheItem); }  // true once its first frame has started
  // Shows the icon for 5 seconds if `stopAfter` is true, otherwise permanently. Returns false if that isn't
  // possible now.
  bool ShowIcon(int myTeamFlag, bool stopAfter);

 protected:
  void WhenStarted() override;
  void WhenDestroyed() override;

 private:
  Ref<SceneObject> cacheItem;
};

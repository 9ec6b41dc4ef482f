// The match's mini map, and the marks on it.
#pragma once

#include "engine/scene/scene_object.h"

class CanvasGroup;

class kv_MiniMap : public Component {
 public:
  bool SimpleMiniMapItem = true;  // dots that come at once and vanish beyond the edge; else arrows

  void SetTarget(SceneObject* t);  // it stays in the middle
  SceneObject* Target() const { return m_Target.Get(); }

 protected:
  void WhenCreated() override;

 private:
  Ref<SceneObject> m_Target;
};

// The picture of a mark.
class kv_IconItem : public Component {
 public:
  // Shows it after the delay, and takes it away again stopAfter seconds later; 0: never. The flag, 1 for a
  // friend, gives the colour the first time only. False while it is hidden.
  bool DelayStart(float delay, float stopAfter, int myTeamFlag);

 private:
  Ref<CanvasGroup> group;
  bool teamColorUpdated = false;
};

// The mark of whoever bears it.
class kv_MiniMapItem : public Component {
 public:
  bool WasCreated() const { return static_cast<bool>(cacheItem); }  // in its first frame
  bool ShowIcon(int myTeamFlag, bool stopAfter);  // for 5 s, or for good; false: it can't be shown now

 private:
  Ref<SceneObject> cacheItem;
};

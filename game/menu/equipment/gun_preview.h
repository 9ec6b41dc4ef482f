// A gun as pages show it: it turns slowly, wears a skin, and follows the finger.
//
// Its model hangs below a widget without one of its own, which is then drawn there; the widget's height is
// 2.1 metres.
#pragma once

#include "engine/ui/widget.h"

struct SkinDataItem;

class GunPreview : public Component {
 public:
  Vec3 rotationVelocity{0};  // degrees a second about its own axes
  bool AutoRotation = true;

  Quat OriginalRotation() const { return originalRotation; }
  void UpdateView(int gunId, const SkinDataItem& skin);
  void UpdateView(int gunId);  // in the skin that the player has put on it

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  void LayOut();
  Quat originalRotation = kNoTurn;
};

// The area that turns it. Let go, it swings back and turns by itself again.
class DragWeaponPreview : public Widget {
 public:
  void SetPreview(SceneObject* model) { preview = model; }
  GunPreview* GetPreview() const;  // none: there is no model

 protected:
  bool Listens(Gesture gesture) const override { return gesture == Gesture::Drag; }
  void WhenDragged(const PointerEvent& event) override;
  void WhenDragEnded(const PointerEvent&) override { dragging = false; }
  void WhenDisabled() override { dragging = false; }
  void EachFrame() override;

 private:
  Ref<SceneObject> preview;
  bool dragging = false;
};

// A gun as the menu's pages show it. It turns slowly, can have any skin, and can be turned by dragging.
//
// Its model must be below a widget, but not be a widget itself. It is then drawn in the widget's area, whose
// height corresponds to 2.1 metres.
#pragma once

#include "engine/ui/widget.h"

struct SkinDataItem;

class GunPreview : public Component {
 public:
  Vec3 rotationVelocity{0};  // degrees per second, about the gun's own axes
  bool AutoRotation = true;

  Quat OriginalRotation() const { return originalRotation; }
  void UpdateView(int gunId, const SkinDataItem& skin);
  void UpdateView(int gunId);  // shows the skin that the player has chosen for the gun

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  void LayOut();
  Quat originalRotation = kNoTurn;
};

// The area in which the player can drag the gun to turn it. When released, the gun swings back, then
// continues to turn by itself.
class DragWeaponPreview : public Widget {
 public:
  void SetPreview(SceneObject* model) { preview = model; }
  GunPreview* GetPreview() const;  // null if there is no model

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

// A screen consists of a controller with the logic and a view with the widgets. The view raises events and
// doesn't know its controller.
#pragma once

#include <any>

#include "engine/scene/scene_object.h"

class UIView : public Component {
 public:
  void ApplyModel(const std::any& model) { OnApplyModel(model); }

 protected:
  virtual void OnStart() {}
  virtual void OnReleaseResource() {}
  virtual void OnApplyModel(const std::any& model) { (void)model; }  // fills the widgets
  void WhenStarted() override { OnStart(); }
  void WhenDestroyed() override { OnReleaseResource(); }
};

template <class TView>
class UIController : public Component {
 public:
  void SetView(TView& view) { _view = Ref<TView>(&view); }  // called when the screen is built
  virtual TView& View() const { return *_view; }

 protected:
  virtual void OnCreate() {}
  virtual void OnStart() {}
  virtual void _OnEnable() {}  // subscribe to events of the view and of services here
  virtual void _OnDisable() {}
  virtual void OnReleaseResource() {}

  void WhenCreated() override { OnCreate(); }
  void WhenStarted() override { OnStart(); }
  void WhenEnabled() override { _OnEnable(); }
  void WhenDisabled() override { _OnDisable(); }
  void WhenDestroyed() override { OnReleaseResource(); }

  Ref<TView> _view;
};

// Popups are views that register themselves by class; the open ones are kept in the order in which they were
// shown.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/framework/core/ui_controller.h"

// Showing a popup means activating its object.
class PopupView : public UIView {
 public:
  // Deactivates the object; a popup may decline while a request of its own is under way.
  virtual void Close() = 0;

 protected:
  PopupView() = default;
  virtual void OnCreate() {}
  virtual void OnBackKey() { Close(); }
  void WhenCreated() override;
  void WhenEnabled() override;   // an override calls this one, too
  void WhenDisabled() override;  // likewise
  void OnReleaseResource() override;
};

class PopupManager : public DontDestroyMonoSingleton<PopupManager> {
 public:
  void RegisterPopup(PopupView* popup);    // replaces the one of the same class
  void UnRegisterPopup(PopupView* popup);  // takes away its class's entry, whatever that holds
  template <class T>
  T* GetRegisteredPopup() const {
    return dynamic_cast<T*>(GetRegisteredPopup(typeid(T)));
  }
  PopupView* GetRegisteredPopup(std::type_index type) const;

  void OnShowPopup(PopupView* popup);
  void OnClosePopup(PopupView* popup);
  PopupView* GetUpper() const;  // the topmost one, or none
  void CloseCurrentPopup();
  void CloseAllPopups();  // stops at one that declines to close
  bool IsShowing() const;
  void Clear() { _popups.clear(); }

 private:
  std::unordered_map<std::type_index, Ref<PopupView>> _availablePopups;
  std::vector<Ref<PopupView>> _popups;  // open ones, the oldest first
};

// Popups register themselves by class. The manager keeps the open ones in the order they were shown.
#pragma once

#include "game/framework/core/singletons.h"
#include "game/framework/core/ui_controller.h"

// To show a popup, activate its object.
class PopupView : public UIView {
 public:
  // Deactivates the object. A popup may refuse to close while one of its own requests is pending, or if only
  // its buttons may close it.
  virtual void Close() = 0;

 protected:
  PopupView() = default;
  virtual void OnCreate() {}
  virtual void OnBackKey() { Close(); }
  void WhenCreated() override;
  void WhenEnabled() override;   // overrides must call this
  void WhenDisabled() override;  // overrides must call this
  void OnReleaseResource() override;
};

class PopupManager : public DontDestroyMonoSingleton<PopupManager> {
 public:
  void RegisterPopup(PopupView* popup);    // replaces any popup of the same class
  void UnRegisterPopup(PopupView* popup);  // removes the entry of its class, even if that holds another popup
  template <class T>
  T* GetRegisteredPopup() const {
    return dynamic_cast<T*>(GetRegisteredPopup(typeid(T)));
  }
  PopupView* GetRegisteredPopup(std::type_index type) const;

  void OnShowPopup(PopupView* popup);
  void OnClosePopup(PopupView* popup);
  PopupView* GetUpper() const;  // the topmost popup, or null
  void CloseCurrentPopup();
  void CloseAllPopups();  // except those that refuse to close
  bool IsShowing() const;
  void Clear() { _popups.clear(); }

 private:
  std::unordered_map<std::type_index, Ref<PopupView>> _availablePopups;
  std::vector<Ref<PopupView>> _popups;  // the open popups, oldest first
};

// A popup that is hidden when closed, not destroyed.
class HidingPopupView : public PopupView {
 public:
  void Show() { Owner().SetActive(true); }
  void Close() override { Owner().SetActive(false); }
};

// Shows the popup of this class, and returns null if the scene has none. `fill` is called before the popup
// becomes active.
template <std::derived_from<HidingPopupView> Popup>
Popup* ShowPopup(const std::function<void(Popup&)>& fill = {}) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup) return nullptr;
  if (fill) fill(*popup);
  popup->Owner().SetActive(true);
  return popup;
}

// A popup that the back key doesn't close.
class WaitingPopupView : public HidingPopupView {
  void OnBackKey() override {}
};

// Registers the inactive popups below it, so that they can be found before they are first shown.
class PopupsRegistrator : public Component {
 protected:
  void WhenCreated() override;
};

/*
 * Ties the life of a popup to the manager's two collections. Creation registers it by class;
 * enabling moves it to the top, adds it to the open list and lets it take the back key; disabling
 * removes it from that list. The registration outlasts closing, so a hidden popup can be found and
 * shown again until its resources are released.
 */
#include "game/framework/core/popup_manager.h"

#include "engine/ui/deliberate.h"
#include "game/framework/core/back_key.h"

void PopupView::WhenCreated() {
  PopupManager::Instance()->RegisterPopup(this);
  OnCreate();
}

void PopupView::WhenEnabled() {
  Owner().SetSiblingIndex(std::numeric_limits<int>::max());  // moves it above all popups shown earlier
  PopupManager::Instance()->OnShowPopup(this);
  BackKey::Take(this, &PopupView::OnBackKey);
}

void PopupView::WhenDisabled() {
  Deliberate::WhenUncovered();
  // On shutdown the manager may be gone before its popups.
  if (PopupManager::IsAlive()) PopupManager::Instance()->OnClosePopup(this);
}

void PopupView::OnReleaseResource() {
  if (PopupManager::IsAlive()) PopupManager::Instance()->UnRegisterPopup(this);
}

void PopupManager::RegisterPopup(PopupView* popup) {
  // The key is the object's actual class, so a lookup by a base class doesn't find it.
  if (popup) _availablePopups[typeid(*popup)] = Ref<PopupView>(popup);
}

void PopupManager::UnRegisterPopup(PopupView* popup) {
  if (popup) _availablePopups.erase(typeid(*popup));
}

PopupView* PopupManager::GetRegisteredPopup(std::type_index type) const {
  const auto found = _availablePopups.find(type);
  return found == _availablePopups.end() ? nullptr : found->second.Get();
}

void PopupManager::OnShowPopup(PopupView* popup) {
  if (popup) _popups.push_back(Ref<PopupView>(popup));
}

void PopupManager::OnClosePopup(PopupView* popup) {
  // The popup needn't be the topmost one; the others keep their order.
  const auto found = std::find(_popups.begin(), _popups.end(), Ref<PopupView>(popup));
  if (popup && found != _popups.end()) _popups.erase(found);
}

PopupView* PopupManager::GetUpper() const {
  return _popups.empty() ? nullptr : _popups.back().Get();
}

bool PopupManager::IsShowing() const {
  return !_popups.empty();
}

void PopupManager::CloseCurrentPopup() {
  if (PopupView* upper = GetUpper()) upper->Close();
}

void PopupManager::CloseAllPopups() {
  std::size_t refusing = 0;  // they remain above the next one to close
  while (refusing < _popups.size()) {
    // A copy, because Close can erase the entry from the list. With A, B and C open and B
    // refusing, C closes, B stays and raises `refusing` to 1, then index 2 - 1 - 1 = 0 closes A,
    // and the loop ends.
    const Ref<PopupView> popup = _popups[_popups.size() - 1 - refusing];
    if (popup) popup->Close();
    // Also counts an entry whose popup no longer exists, without which the loop would never end.
    if (std::ranges::count(_popups, popup) > 0) ++refusing;
  }
}

void PopupsRegistrator::WhenCreated() {
  for (PopupView* popup : Owner().GetAllBelow<PopupView>(true)) {
    // Popups that are active themselves are left to register in their own WhenCreated.
    if (!popup->Owner().ActiveSelf()) PopupManager::Instance()->RegisterPopup(popup);
  }
}

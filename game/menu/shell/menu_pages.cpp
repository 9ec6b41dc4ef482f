/*
 * Keeps the stack of open pages in step with the activation of their objects. Opening a page only
 * activates it; its controller then calls Enter, which puts it on top and deactivates what it
 * covers. Deactivating the top page leads to Leave, which removes it and activates the one below.
 * Once the stack is empty, background and bar switch back to the first page.
 */
#include "game/menu/shell/menu_pages.h"

#include "engine/base/names.h"
#include "engine/picture/screen.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_page.h"

static constexpr int kMostPresses = 20;  // limit for closing pages on the way to the first one

SceneObject* MenuPages::FindPage(std::type_index pointer, std::string_view name) const {
  const auto found = std::ranges::find_if(pages_, [&](const Known& one) {
    // With an empty name, the first page added for the type wins.
    return one.pointer == pointer && one.page && (name.empty() || one.page->name == name);
  });
  return found == pages_.end() ? nullptr : found->page.Get();
}

void MenuPages::OpenPage(std::type_index pointer, std::string_view name) const {
  if (SceneObject* page = FindPage(pointer, name)) return page->SetActive(true);
  Log::Warning(std::string("The menu lacks a page for ") + names::Readable(pointer.name()));
}

SceneObject* MenuPages::Upper() const {
  return open_.empty() ? home.Get() : &open_.back()->Owner();
}

bool MenuPages::IsHome() const {
  return open_.empty() && home && home->ActiveSelf();
}

void MenuPages::Enter(MenuPageView& page) {
  KeepPicture();
  const Ref<SceneObject> covered = Upper();
  std::erase(open_, Ref<MenuPageView>(&page));
  open_.push_back(Ref<MenuPageView>(&page));
  // Comes after the push, so that the covered page's Leave finds another page on top and keeps its
  // entry.
  if (covered && covered != Ref<SceneObject>(&page.Owner())) covered->SetActive(false);
  (background.Get()->*page.background)();
}

void MenuPages::Leave(MenuPageView& page) {
  const bool isCovered = open_.empty() || open_.back() != Ref<MenuPageView>(&page);
  // If ActiveSelf is true, the whole menu is being deactivated, not just this page.
  if (isCovered || page.Owner().ActiveSelf()) return;
  KeepPicture();
  // Must precede the activation below: with A and B open, closing B leaves A, whose Enter then
  // finds itself on top and doesn't deactivate itself.
  open_.pop_back();
  if (SceneObject* below = Upper()) below->SetActive(true);
  if (!open_.empty()) return;
  background->OnHomeShowClick();
  bar->SwitchContainer(false);
}

void MenuPages::Back() {
  if (!open_.empty()) open_.back()->OnBtnBackClickEvent.Raise();
}

void MenuPages::GoHome() {
  for (int presses = 0; !open_.empty(); ++presses) {
    // Without the limit, a page that ignores its back button would keep this loop running forever.
    if (presses == kMostPresses) return Log::Warning(open_.back()->Description() + " doesn't close");
    Back();
  }
}

// The implementation of menu.h's templates. Only menu.h includes this file.
#pragma once

#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_hud_switcher.h"

MenuHUDSwitcher& AddTitle(SceneObject& page, const std::string& titleKey, const std::string& partKey);
Button& AddBackButton(SceneObject& page);

// `View` is deduced from what Controller::View() returns, so callers name just the controller. The
// HUD needs its `Pages` object beforehand, because the result of FindChild is dereferenced at
// once.
template <class Controller>
Controller& NewPage(const Menu& menu, const std::string& name, void (BackgroundView::*background)()) {
  using View = std::remove_cvref_t<decltype(std::declval<const Controller&>().View())>;
  SceneObject& page = menu.hud.Owner().FindChild("Pages")->AddChild(name);
  PlaceOf(page) = Place();  // objects without a Place are searched for 3D models in every frame
  page.SetActive(false);
  auto& view = page.Add<View>();
  auto& controller = page.Add<Controller>();
  controller.SetView(view);
  // For a view that doesn't derive from MenuPageView, `background` is silently ignored.
  if constexpr (std::derived_from<View, MenuPageView>) view.background = background;
  menu.pages.Add<Controller>(page);
  return controller;
}

// `Page` may be a base class of `View`, so a page can pass a method that it inherits.
template <class View, class Page>
MenuHUDSwitcher& AddHeader(View& view, const std::string& titleKey, const std::string& partKey,
                           void (Page::*back)()) {
  AddBackButton(view.Owner()).OnClick.Add(&view, back);
  return AddTitle(view.Owner(), titleKey, partKey);
}

// Which page of the menu is open. Pages lie on each other in the order in which they were opened, above the
// first one. Only the uppermost is awake; when it closes, the one below it comes back.
#pragma once

#include "engine/scene/scene_object.h"

class BackgroundView;
class MenuHUDView;
class MenuPageView;

// On the root of the menu's screen.
class MenuPages : public Component {
 public:
  // Set when the menu is put together.
  Ref<SceneObject> home;  // the first page
  Ref<BackgroundView> background;
  Ref<MenuHUDView> bar;

  static MenuPages* Of(const Component& part) { return part.Owner().Root().Get<MenuPages>(); }

  template <class Page>
  void Add(SceneObject& page) {
    pages_.push_back({typeid(Page*), &page});
  }

  // The class's name is enough: nobody needs a page's header to open it. When a class has several pages, the
  // name tells them apart.
  template <class Page>
  void Open(std::string_view name = {}) const {
    OpenPage(typeid(Page*), name);
  }
  template <class Page>
  Page* Find(std::string_view name = {}) const {  // none: the menu lacks it
    SceneObject* page = FindPage(typeid(Page*), name);
    return page ? page->template Get<Page>() : nullptr;
  }

  bool IsHome() const;  // only the first page is open
  void Back();          // what the arrow of the open page does
  void GoHome();        // page by page, since each may have something to finish

 private:
  template <class View>
  friend class MenuPageController;

  struct Known {
    std::type_index pointer;  // to the page's class, which may be incomplete where it is asked for
    Ref<SceneObject> page;
  };
  SceneObject* FindPage(std::type_index pointer, std::string_view name) const;
  void OpenPage(std::type_index pointer, std::string_view name) const;
  SceneObject* Upper() const;
  void Enter(MenuPageView& page);
  void Leave(MenuPageView& page);

  std::vector<Known> pages_;
  std::vector<Ref<MenuPageView>> open_;  // the uppermost last
};

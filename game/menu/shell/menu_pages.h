// Decides which page of the menu is open. Pages are stacked in the order they were opened, on top of the
// first page. Only the top one is active; when it closes, the one below it returns.
#pragma once

#include "engine/scene/scene_object.h"

class BackgroundView;
class MenuHUDView;
class MenuPageView;

// Belongs on the root object of the menu's screen.
class MenuPages : public Component {
 public:
  // Set when the menu is built.
  Ref<SceneObject> home;  // the first page
  Ref<BackgroundView> background;
  Ref<MenuHUDView> bar;

  static MenuPages* Of(const Component& part) { return part.Owner().Root().Get<MenuPages>(); }

  template <class Page>
  void Add(SceneObject& page) {
    pages_.push_back({typeid(Page*), &page});
  }

  // A forward declaration of the page's class is enough to open it. `name` selects one of several pages of
  // the same class.
  template <class Page>
  void Open(std::string_view name = {}) const {
    OpenPage(typeid(Page*), name);
  }
  template <class Page>
  Page* Find(std::string_view name = {}) const {  // null if the menu has no such page
    SceneObject* page = FindPage(typeid(Page*), name);
    return page ? page->template Get<Page>() : nullptr;
  }

  bool IsHome() const;  // true if only the first page is open
  void Back();          // like pressing the open page's back button
  void GoHome();        // closes one page after the other, since each may have something to finish

 private:
  template <class View>
  friend class MenuPageController;

  struct Known {
    std::type_index pointer;  // typeid(Page*), which also works with a forward declaration
    Ref<SceneObject> page;
  };
  SceneObject* FindPage(std::type_index pointer, std::string_view name) const;
  void OpenPage(std::type_index pointer, std::string_view name) const;
  SceneObject* Upper() const;
  void Enter(MenuPageView& page);
  void Leave(MenuPageView& page);

  std::vector<Known> pages_;
  std::vector<Ref<MenuPageView>> open_;  // the top page is the last
};

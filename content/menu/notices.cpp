// Messages that appear on their own: notices below the bar, the news of this version, and where to get more
// supplies.
#include "content/menu/home.h"
#include "content/menu/menu.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/notification_panel.h"
#include "game/widgets/item_widgets.h"

using namespace MenuLook;

namespace {

constexpr float kMargin = 48, kLine = 92;

// --- notices ---

NotificationPanel::Notice AddNotice(SceneObject& panel, const std::string& name) {
  // All notices share one place at the panel's top, one over the other, so each starts hidden.
  // Just `object` is set here; the callers add the texts and the icon that their kind has.
  const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kFinger}};
  SceneObject& notice = Panel(panel, name, place, Look::kCard).Owner();  // the page behind gets no presses
  notice.SetActive(false);
  return {.object = &notice};
}

// The text starts with an empty key; `desc` is the panel's access to it for setting the message
// later.
NotificationPanel::Notice AddWarning(SceneObject& panel, const std::string& name) {
  NotificationPanel::Notice notice = AddNotice(panel, name);
  notice.desc = &Localized(*notice.object, "Text", Place::Fill({.left = 24, .right = 24}), "", 34)
                     .With<LocalizationTextUI>();
  return notice;
}

NotificationPanel::Notice AddAboutThing(SceneObject& panel, const std::string& name) {
  NotificationPanel::Notice notice = AddNotice(panel, name);
  Image& icon = Ground(*notice.object, "Icon", {Anchor::Left, {16, 0}, {94, 94}}, Color::White);
  notice.itemIcon = &icon.With<PreviewIcon>();
  // The texts begin at 130, which is 20 after the icon that covers 16 to 110. They end 120 before
  // the right edge, where AddNotificationPanel puts the level of an upgrade: 90 wide and 28 from
  // the edge, 118 in all.
  const Place upper{{0, 1}, {1, 1}, {0, 1}, {130, -12}, {-130 - 120, 44}};
  const Place lower{{0, 0}, {1, 0}, {0, 0}, {130, 12}, {-130 - 120, 40}};
  notice.itemName =
      &Localized(*notice.object, "Name", upper, "", 36, Anchor::Left).With<LocalizationTextUI>();
  Text& text = Localized(*notice.object, "Text", lower, "", kSmallest, Anchor::Left);
  text.color = Look::kGood;
  notice.desc = &text.With<LocalizationTextUI>();
  notice.itemName->StayLeft();
  notice.desc->StayLeft();
  return notice;
}

// Needs an object `Notices` under the HUD, and a hub whose _menuHUDController is already set,
// because it is read here once for the panel. Through menu.hud.notices the HUD gets the object
// that holds all four notices.
void AddNotificationPanel(const Menu& menu) {
  SceneObject& object = menu.hud.Owner().FindChild("Notices")->AddChild("PanelNotification");
  PlaceOf(object) = BetweenColumns();
  auto& panel = object.Add<NotificationPanel>();
  panel.menuHUD = menu.hub._menuHUDController;
  panel.warning = AddWarning(object, "Warning");
  panel.system = AddWarning(object, "System");
  panel.upgrade = AddAboutThing(object, "Upgrade");
  panel.upgrade.curLevelText =
      &Caption(*panel.upgrade.object, "Level", {Anchor::Right, {-28, 0}, {90, 60}}, "", 50, Anchor::Right);
  panel.upgrade.curLevelText->color = Look::kAccent;
  panel.trial = AddAboutThing(object, "Trial");
  menu.hud.notices = &object;
}

// --- the news of this version ---

void AddWhatIsNew(const Menu& menu) {
  constexpr std::array<std::array<const char*, 2>, 4> kNews{{{"lock", "news_boxes"},
                                                             {"arrow_up", "news_levels"},
                                                             {"clock", "news_gifts"},
                                                             {"trophy", "news_cups"}}};
  // Grows by kLine with each entry of kNews. With four entries the last text ends at 140 + 3 * 92
  // + 88 = 504, and the button, which stands kMargin above the card's bottom, begins at 550.
  constexpr float kWidth = 1000, kHeight = 150 + kNews.size() * kLine + kFinger + 2 * kMargin - 16;
  constexpr float kText = kMargin + 100;  // where the text begins, to the right of its picture
  const auto [view, card] = AddPopup<PopupWhatIsNew>(menu.popups, {kWidth, kHeight}, "news_title");
  float top = 140;
  for (const auto& [icon, key] : kNews) {
    // The picture is 64 high and sits 12 lower than the text's box of 88, so both have the same
    // middle.
    Picture(card, icon, {Anchor::TopLeft, {kMargin, -top - 12}, {64, 64}}, std::string("Sprites/") + icon,
            Look::kAccent);
    Localized(card, key, {Anchor::TopLeft, {kText, -top}, {kWidth - kText - kMargin, 88}}, key, 34,
              Anchor::Left)
        .wraps = true;
    top += kLine;
  }
  PlainButton(card, "btnGoOn", {Anchor::Bottom, {0, kMargin}, {Columns(2), kFinger}}, "news_go_on",
              Look::kAccent)
      .OnClick.Add(&view, &PopupWhatIsNew::Close);
}

// --- where to get more supplies ---

void AddFindMore(const Menu& menu) {
  // The card's height of 570 is a fixed number, unlike that of the news: a further button needs
  // kFinger + 16 more.
  constexpr float kWidth = 900;
  const auto [view, card] =
      AddPopup<PopupFindMoreConsumesView>(menu.popups, {kWidth, 570}, "find_more_title");
  float top = 150;
  const auto add = [&](const char* name, const char* icon, const char* key) -> Button& {
    Button& way =
        RowButton(card, name, {Anchor::TopLeft, {kMargin, -top}, {kWidth - 2 * kMargin, kFinger}}, icon, key);
    // RowButton colours its rows with kPlate, which lets the scene shine through. These rows lie
    // on a card, so they get the colour of buttons instead.
    way.With<Image>().tint = Look::kButton;
    top += kFinger + 16;
    return way;
  };
  PopupFindMoreConsumesView* popup = &view;
  add("btnBattle", "crosshair", "find_more_battle")
      .OnClick.Add(popup, &PopupFindMoreConsumesView::OnBattlesButtonClick);
  add("btnCrates", "gift", "find_more_crates")
      .OnClick.Add(popup, &PopupFindMoreConsumesView::OnCratesButtonClick);
  add("btnBlackMarket", "clock", "find_more_market")
      .OnClick.Add(popup, &PopupFindMoreConsumesView::OnBlackMarketButtonClick);
}

}

void AddNotices(const Menu& menu) {
  AddNotificationPanel(menu);
  AddWhatIsNew(menu);
  AddFindMore(menu);
}

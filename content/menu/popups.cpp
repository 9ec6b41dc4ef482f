#include "content/menu/menu.h"
#include "content/menu/region_chooser.h"
#include "content/menu/social/social.h"
#include "content/pieces.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/services/localization_text.h"
#include "game/hub/main_scene_connection.h"
#include "game/menu/shell/shell_popups.h"

using namespace Pieces;

namespace {

constexpr float kWidth = 900, kMargin = 48;

// A card in the middle of a veil that catches all touches. It is filled from the top; buttons stand at its
// lower edge.
class Dialog {
 public:
  Dialog(SceneObject& popups, const std::string& name, float height, const std::string& sound = "open")
      : popup_(popups.AddChild(name)) {
    popup_.SetActive(false);
    Sounding(popup_, sound).playsAtStart = true;
    Panel(popup_, "Veil", Place(), Look::kVeil);
    card_ = &Panel(popup_, "Card", {Anchor::Center, {}, {kWidth, height}}, Look::kPanel).Owner();
  }

  SceneObject& Popup() { return popup_; }
  SceneObject& Card() { return *card_; }
  Place Next(float height) {
    const float top = std::exchange(top_, top_ + height + Look::kGap);
    return {Anchor::TopLeft, {kMargin, -top}, {kWidth - 2 * kMargin, height}};
  }
  Text& Heading(const std::string& key) { return AddText(key, 68, Look::kTitle, *card_); }
  Text& Body(const std::string& key, float height) { return Body(key, height, *card_); }
  Text& Body(const std::string& key, float height, SceneObject& parent) {
    Text& text = AddText(key, height, Look::kBody, parent);
    text.wraps = true;
    text.alignment = Anchor::TopLeft;
    return text;
  }
  // One of several beside each other, counted from the right.
  Button& AddButton(const std::string& name, const std::string& key, Color color, int place = 0,
                    int places = 1) {
    const float width = (kWidth - 2 * kMargin + Look::kGap) / static_cast<float>(places);
    const Place where{Anchor::BottomRight,
                      {-kMargin - width * static_cast<float>(place), kMargin},
                      {width - Look::kGap, kFinger}};
    return PlainButton(*card_, name, where, key, color);
  }
  void BackTo(float top) { top_ = top; }

 private:
  Text& AddText(const std::string& key, float height, float size, SceneObject& parent) {
    return Localized(parent, key, Next(height), key, size, Anchor::Left);
  }

  SceneObject& popup_;
  SceneObject* card_;
  float top_ = kMargin;
};

void AddPending(SceneObject& popups) {
  SceneObject& popup = popups.AddChild("PopupPending");
  popup.SetActive(false);
  auto& view = popup.Add<PopupPending>();
  popup.Add<CanvasGroup>();
  Panel(popup, "Veil", Place(), Look::kVeil);
  Localized(popup, "Wait", {Anchor::Center, {}, {800, 60}}, "menu_wait", Look::kHeading);
  Text& silence =
      Localized(popup, "Silence", {Anchor::Center, {0, -70}, {1000, 80}}, "menu_silence", Look::kBody);
  silence.Owner().SetActive(false);
  view.silence = &silence.Owner();
}

void AddLostConnection(SceneObject& popups, MainSceneConnection& hub) {
  Dialog dialog(popups, "PopupLostConnection", 482, "error");
  auto& view = dialog.Popup().Add<PopupLostConnectionView>();
  auto& controller = dialog.Popup().Add<PopupLostConnectionController>();
  controller.SetView(view);
  controller.mainSceneConnection = &hub;
  view.Title = &Label(dialog.Card(), "Title", dialog.Next(68), {}, Look::kTitle);
  dialog.Body("lost_connection_text", 120);
  dialog.AddButton("btnReconnect", "lost_connection_reconnect", Look::kAccent)
      .OnClick.Add(&view, &PopupLostConnectionView::OnBtnReconnect);
}

// One of the two shows: for who has won a match, and for who hasn't.
SceneObject& AddTrainingState(Dialog& dialog, const std::string& name, const std::string& title,
                              const std::string& text) {
  SceneObject& state = dialog.Card().AddChild(name);
  dialog.BackTo(kMargin);
  Localized(state, title, dialog.Next(68), title, Look::kTitle, Anchor::Left);
  dialog.Body(text, 170, state);
  return state;
}

void AddTrainingCompleted(SceneObject& popups) {
  Dialog dialog(popups, "PopupTrainingCompleted", 522);
  auto& view = dialog.Popup().Add<PopupTrainingCompletedView>();
  view.winState = &AddTrainingState(dialog, "winState", "training_won_title", "training_won_text");
  view.loseState = &AddTrainingState(dialog, "loseState", "training_lost_title", "training_lost_text");
  dialog.AddButton("btnSkip", "training_end", Look::kAccent, 0, 2)
      .OnClick.Add(&view, &PopupTrainingCompletedView::OnSkipButtonClick);
  dialog.AddButton("btnContinue", "training_continue", Look::kButton, 1, 2)
      .OnClick.Add(&view, &PopupTrainingCompletedView::OnContinueButtonClick);
}

void AddNewUpdate(SceneObject& popups) {
  Dialog dialog(popups, "PopupNewUpdate", 462);
  auto& view = dialog.Popup().Add<PopupNewUpdateView>();
  dialog.Heading("new_update_title");
  dialog.Body("new_update_text", 120);
  dialog.AddButton("btnUpdate", "new_update_button", Look::kAccent)
      .OnClick.Add(&view, &PopupNewUpdateView::OnUpdateClick);
}

void AddAlreadyLoggedIn(SceneObject& popups) {
  Dialog dialog(popups, "PopupAlreadyLoggedIn", 340);
  dialog.Popup().Add<PopupAlreadyLoggedInView>();
  dialog.Heading("logged_in_elsewhere_title");
  dialog.Body("logged_in_elsewhere_text", 140);
}

}

SceneObject& AddPopups(MainSceneConnection& hub) {
  SceneObject& popups = hub.Owner().AddChild("Popups");
  PlaceOf(popups) = Place();
  popups.Add<PopupsRegistrator>();
  AddFirstVisit(popups, hub);
  AddTrainingCompleted(popups);
  AddLostConnection(popups, hub);
  AddNewUpdate(popups);
  AddAlreadyLoggedIn(popups);
  AddRegionChooser(popups);
  AddPending(popups);
  return popups;
}

#include "content/menu/menu.h"
#include "content/menu/region_chooser.h"
#include "content/menu/social/social.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/deliberate.h"
#include "game/account/connection_popups.h"
#include "game/framework/platform/service_keys.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/lost_connection.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/shell/shell_popups.h"

using namespace MenuLook;

namespace {

constexpr Vec2 kSize{900, 442};

// Keeps the menu as dark as it was behind the last popup while the next one is requested. Also catches
// presses, because players hardly see what they would hit.
class LastingVeil : public Component {
 private:
  void AfterFrame() override {
    auto& veil = *Get<Image>();
    const PopupView* popup = PopupManager::Instance()->GetUpper();
    if (const SceneObject* last = popup ? popup->Owner().FindChild("Veil") : nullptr)
      veil.tint = last->Get<Image>()->tint;
    veil.SetEnabled(PopupQueue::CoversMenu());
  }
};

void AddPending(SceneObject& popups) {
  SceneObject& popup = AddHidden(popups, TypeName<PopupPending>(), Look::kVeil, "");
  auto& view = popup.Add<PopupPending>();
  popup.Add<CanvasGroup>();
  // needs a background, because it can appear in front of prices and names
  Ground(popup, "Card", {Anchor::Center, {}, {560, 120}}, Look::kPanel);
  Localized(popup, "Wait", {Anchor::Center, {}, {500, 60}}, "menu_wait", Look::kHeading);
  Image& silence = Ground(popup, "Silence", {Anchor::Center, {0, -126}, {1060, 100}}, Look::kPanel);
  Localized(silence.Owner(), "Words", {Anchor::Center, {}, {1000, 80}}, "menu_silence", Look::kBody);
  silence.Owner().SetActive(false);
  view.silence = &silence.Owner();
}

void AddLostConnection(SceneObject& popups, MainSceneConnection& hub) {
  const auto [view, card] =
      AddDemand<PopupLostConnectionView>(popups, kSize, "lost_connection_text", "error");
  auto& controller = view.Owner().Add<PopupLostConnectionController>();
  controller.SetView(view);
  controller.mainSceneConnection = &hub;
  auto& sentence = Child<Text>(card, "Title");
  const Vec2 corner = sentence.place.position;
  sentence.place.size = {kSize.x - 2 * corner.x, 140};
  sentence.size = 48;  // fits on two lines in every language
  sentence.wraps = true;
  const Place below{Anchor::TopLeft, corner - Vec2(0, 156), {sentence.place.size.x, 40}};
  view.Title = &Label(card, "Cause", below, {}, kSmallest);
  view.Title->color = Look::kFaintText;
  Answer(card, Anchor::Bottom, "btnReconnect", "lost_connection_reconnect")
      .OnClick.Add(&view, &PopupLostConnectionView::OnBtnReconnect);
}

// Adds one of two texts: one for players who have won a training match, the other for those who haven't.
SceneObject& AddTrainingState(SceneObject& card, const std::string& name, const std::string& title,
                              const std::string& text) {
  SceneObject& state = card.AddChild(name);
  PlaceOf(state) = Place();
  Localized(state, title, PlaceOf(*card.FindChild("Title")), title, Look::kTitle, Anchor::Left);
  Sentence(state, text, 170);
  return state;
}

void AddTrainingCompleted(SceneObject& popups) {
  const auto [view, card] = AddDemand<PopupTrainingCompletedView>(popups, {kSize.x, 492}, "");
  view.winState = &AddTrainingState(card, "winState", "training_won_title", "training_won_text");
  view.loseState = &AddTrainingState(card, "loseState", "training_lost_title", "training_lost_text");
  Answer(card, Anchor::BottomLeft, "btnContinue", "training_continue")
      .OnClick.Add(&view, &PopupTrainingCompletedView::OnContinueButtonClick);
  Answer(card, Anchor::BottomRight, "btnSkip", "training_end")
      .OnClick.Add(&view, &PopupTrainingCompletedView::OnSkipButtonClick);
}

void AddAlreadyLoggedIn(SceneObject& popups) {
  const auto [view, card] = AddDemand<PopupAlreadyLoggedInView>(popups, kSize, "logged_in_elsewhere_title");
  Sentence(card, "logged_in_elsewhere_text");
  Answer(card, Anchor::Bottom, "btnQuit", "quit_game")
      .OnClick.Add(&view, &PopupAlreadyLoggedInView::OnQuitClick);
}

}

SceneObject& AddPopups(MainSceneConnection& hub) {
  SceneObject& popups = hub.Owner().AddChild("Popups");
  PlaceOf(popups) = Place();
  popups.Add<Image>().tint = Look::kVeil;
  popups.Add<LastingVeil>();
  hub.Owner().Add<PopupsRegistrator>();
  AddFirstVisit(popups, hub);
  AddTrainingCompleted(popups);
  AddLostConnection(popups, hub);
  AddAlreadyLoggedIn(popups);
  AddRegionChooser(popups);
  AddPending(popups);
  return popups;
}

void AddNewUpdate(MainSceneConnection& hub) {
  // Opaque, because the loading screen behind it would wait forever.
  SceneObject& popup = AddHidden(hub.Owner(), TypeName<PopupNewUpdateView>(), Look::kGround, "open");
  auto& view = popup.Add<PopupNewUpdateView>();
  SceneObject& card = AddCard(popup, kSize, "new_update_title");
  // Moved up, so that no button appears where a player may be pressing "Reconnect" repeatedly.
  PlaceOf(card).position.y = 200;
  const bool hasStore = !Service::StorePage().empty();
  Sentence(card, hasStore ? "new_update_text" : "new_update_by_hand");
  Answer(card, Anchor::Bottom, "btnUpdate", hasStore ? "new_update_button" : "quit_game")
      .OnClick.Add(&view, &PopupNewUpdateView::OnUpdateClick);
}

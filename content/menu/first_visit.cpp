// The questions for new players, and the popup for changing the name later.
#include "game/menu/hub/first_visit.h"
#include "content/economy/economy.h"
#include "content/menu/menu.h"
#include "content/menu/social/social.h"
#include "engine/ui/deliberate.h"
#include "game/framework/platform/service_keys.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/social/rename.h"

using namespace MenuLook;

namespace {

constexpr float kWidth = Columns(3), kMargin = 48, kInner = kWidth - 2 * kMargin;
// Two halves and the gap fill kInner exactly, for a pair of buttons side by side.
constexpr float kHalf = (kInner - Look::kGap) / 2, kLinks = 90, kBox = 84;
constexpr float kFieldTop = 150, kHintTop = kFieldTop + kFinger + Look::kGap;

// An empty address means that there is nothing to open, so the matching buttons are hidden and the
// consent text changes.
bool HasTerms() {
  return !Service::TermsAddress().empty();
}
bool HasContact() {
  return !Service::GdprMailAddress().empty();
}

// Measures from the margin, not from the card's edge: AtFoot(0) sits 48 above the bottom, and
// AtFoot(kFinger + Look::kGap) is the next row up.
Place AtFoot(float up, float height = kFinger) {
  return {Anchor::Bottom, {0, kMargin + up}, {kInner, height}};
}

// The key doubles as the object's name, so a key should be used once per parent.
Text& Paragraph(SceneObject& parent, const std::string& key, const Place& place) {
  Text& text = Localized(parent, key, place, key, 32, Anchor::TopLeft);
  text.wraps = true;
  return text;
}

// Adds a grey label that is shown while the button is disabled.
SceneObject& AddGreyButton(SceneObject& card, const std::string& name, const std::string& key) {
  // Lies exactly where the real button lies, and is a plate with text rather than a button, so it
  // has no click handler. The view has to show one of the two.
  SceneObject& grey = Plate(card, name, AtFoot(0), Look::kCard).Owner();
  Localized(grey, "Words", Place(), key, kButtonText).color = Look::kFaintText;
  return grey;
}

// --- consent ---

void AddLinks(SceneObject& card, ProtectionRegulationPopupView& view) {
  // Clears the two rows below: the continue button and the agreement, each kFinger high and
  // followed by a gap.
  const float up = kMargin + 2 * kFinger + 2 * Look::kGap;
  Button& terms = PlainButton(card, "btnTerms", {Anchor::BottomLeft, {kMargin, up}, {kHalf, kLinks}},
                              "consent_terms", Look::kCard);
  terms.OnClick.Add(&view, &ProtectionRegulationPopupView::OnTermsClick);
  terms.Owner().SetActive(HasTerms());
  Button& mail = PlainButton(card, "btnMail", {Anchor::BottomRight, {-kMargin, up}, {kHalf, kLinks}},
                             "consent_write", Look::kCard);
  mail.OnClick.Add(&view, &ProtectionRegulationPopupView::OnBtnMailClick);
  mail.Owner().SetActive(HasContact());
}

// Adds a checkbox and its text. In right-to-left languages, the box is on the right.
void AddAgreement(SceneObject& card, ProtectionRegulationPopupView& view) {
  // The line with box and words is a child of the button, so the text belongs to the button as
  // much as the small box does.
  Button& agree = BareButton(card, "btnAgree", AtFoot(kFinger + Look::kGap));
  agree.OnClick.Add(&view, &ProtectionRegulationPopupView::OnAgreeClick);
  SceneObject& line = agree.Owner().AddChild("Line");
  // The width starts at 0 and follows from the content, because the length of the translated text
  // isn't known here. The height stays at kBox.
  PlaceOf(line) = {Anchor::Left, {0, 0}, {0, kBox}};
  line.Add<Row>().spacing = Look::kGap;
  line.Add<FitToContent>().height = false;
  SceneObject& box = line.AddChild("Box");
  PlaceOf(box) = {Anchor::TopLeft, {0, 0}, {kBox, kBox}};
  Plate(box, "Ground", Place(), Look::kInset);
  view.btnAgreeActive =
      &Picture(box, "btnAgreeActive", Place::Fill({12, 12, 12, 12}), "Sprites/check", Look::kGood).Owner();
  // The tick starts hidden, in step with the continue button, which AddConsent switches off. The
  // view changes both once the player agrees.
  view.btnAgreeActive->SetActive(false);
  Localized(line, "Words", {Anchor::TopLeft, {0, 0}, {0, kBox}}, "consent_accept", 36, Anchor::Left)
      .With<FitToContent>()
      .height = false;
}

void AddConsent(SceneObject& popups, MainSceneConnection& hub) {
  // One link is enough to make the card higher by a whole row, since both share it. With neither,
  // the card keeps its height of 770 and no empty strip remains.
  const float links = HasTerms() || HasContact() ? kLinks + Look::kGap : 0;
  const auto [view, card] =
      AddDemand<ProtectionRegulationPopupView>(popups, {kWidth, 770 + links}, "consent_title");
  hub._protectionRegulationPopupController = &view.Owner().Add<ProtectionRegulationPopupController>();
  hub._protectionRegulationPopupController->SetView(view);
  SceneObject& words = card.AddChild("Text");
  PlaceOf(words) = {Anchor::TopLeft, {kMargin, -128}, {kInner, 0}};
  // The column stacks the paragraphs, and each one fits its own height, so a longer translation
  // pushes the next one down instead of overlapping it.
  words.Add<Column>().spacing = 16;
  // The second paragraph depends on the contact: without a mail address, the text mustn't invite
  // the player to write to one.
  for (const char* key : {"consent_text", HasContact() ? "consent_ask_us" : "consent_ask_host"})
    Paragraph(words, key, {Anchor::TopLeft, {0, 0}, {kInner, 0}}).With<FitToContent>().width = false;
  AddLinks(card, view);
  AddAgreement(card, view);

  Button& go = PlainButton(card, "btnContinue", AtFoot(0), "consent_go_on", Look::kAccent);
  go.OnClick.Add(&view, &ProtectionRegulationPopupView::OnContinueClick);
  go.Owner().SetActive(false);
  view.btnContinueEnable = &go.Owner();
  view.btnContinueDisable = &AddGreyButton(card, "btnContinueDisable", "consent_go_on");
}

// --- names ---

InputField& AddNameField(SceneObject& card, float width) {
  auto& field = Child<InputField>(card, "inputField");
  field.place = {Anchor::TopLeft, {kMargin, -kFieldTop}, {width, kFinger}};
  // Typed text and placeholder get the same inset and size, so the text doesn't jump when the
  // player starts typing.
  for (const auto& part : {field.shownText, field.placeholder}) {
    part->place = Place::Fill({.left = 28, .right = 28});
    part->size = 46;
  }
  return field;
}

// Adds the hints about the name. One of them is shown at a time.
template <class View>
void AddHints(SceneObject& card, View& view) {
  const auto addHint = [&card](const char* key, Color color) {
    // All hints have the same place directly under the field, so they replace each other without
    // moving the rest of the card.
    Text& hint = Paragraph(card, key, {Anchor::TopLeft, {kMargin, -kHintTop}, {kInner, 80}});
    hint.color = color;
    return Ref<SceneObject>(&hint.Owner());
  };
  view.defaultHint = addHint("name_hint", Look::kFaintText);
  view.approveHint = addHint("name_free", Look::kGood);
  view.rejectHint = addHint("name_refused", Look::kBad);
  // The hint is hidden before it gets a sound that plays at start; an active hint could sound as
  // soon as the popup is built.
  view.rejectHint->SetActive(false);
  Sounding(*view.rejectHint, "error").playsAtStart = true;
}

void AddName(SceneObject& popups, MainSceneConnection& hub) {
  using View = PlayerNamePopupView;
  const auto [view, card] = AddDemand<View>(popups, {kWidth, 550}, "name_title");
  hub._namePopupController = &view.Owner().Add<PlayerNamePopupController>();
  hub._namePopupController->SetView(view);
  // Leaves room for the reset button on the right, which is kFinger wide, and a gap of 16.
  view.inputField = &AddNameField(card, kInner - kFinger - 16);
  view.inputField->OnPressed.Add(&view, &View::OnNickNameTextPressed);
  view.inputField->OnTyped.Add(&view, &View::OnNickNameTextChanging);
  view.inputField->OnEditEnded.Add(&view, &View::OnNickNameTextChanged);
  IconButton(card, "btnReset", {Anchor::TopRight, {-kMargin, -kFieldTop}, {kFinger, kFinger}}, "reload")
      .OnClick.Add(&view, &View::OnResetNickNameClick);
  AddHints(card, view);
  // Reaches from 30 to 120 below the upper edge, so it ends 30 above the name field at 150.
  Button& terms = PlainButton(card, "btnTerms", {Anchor::TopRight, {-kMargin, -30}, {kColumn, kLinks}},
                              "consent_terms", Look::kCard);
  terms.OnClick.Add(&view, &View::OnLicenseAgreementClick);
  terms.Owner().SetActive(HasTerms());

  Button& go = PlainButton(card, "btnSignIn", AtFoot(0), "name_accept", Look::kAccent);
  go.OnClick.Add(&view, &View::OnSignInButtonClick);
  // The view gets the accept button as two objects, the real one and its grey twin, and switches
  // between them as the name is checked.
  view.signInButtonEnabledState = &go.Owner();
  view.signInButtonDisabledState = &AddGreyButton(card, "btnSignInDisabled", "name_accept");
}

}

// Fills the hub's references to both controllers, so the hub can't use either popup before this
// has run.
void AddFirstVisit(SceneObject& popups, MainSceneConnection& hub) {
  AddConsent(popups, hub);
  AddName(popups, hub);
}

void AddRename(SceneObject& popups) {
  using View = ChangePlayerNamePopupView;
  const auto [view, card] = AddPopup<View>(popups, {kWidth, 550}, "rename_title");
  // Has to be set before the warning is built, which puts this price into its text at the end.
  view.premiumChangePrice = ReadRules().renamePrice;
  // There is no reset button here, so the field takes the full inner width.
  view.inputField = &AddNameField(card, kInner);
  view.inputField->OnPressed.Add(&view, &View::OnNickNameTextPressed);
  view.inputField->OnTyped.Add(&view, &View::OnNickNameTextChanging);
  view.inputField->OnEditEnded.Add(&view, &View::OnNickNameTextChanged);
  AddHints(card, view);

  // The free and the paid button share the right half, and the warning has the left. The view
  // shows whichever button applies.
  const Place right{Anchor::BottomRight, {-kMargin, kMargin}, {kHalf, kFinger}};
  view.changeButton = &PlainButton(card, "changeButton", right, "rename_change", Look::kAccent);
  view.premiumChangeButton = &TextButton(card, "premiumChangeButton", right, {}, Look::kGold);
  // Starts empty; the view writes the price into it through premiumChangePriceText.
  view.premiumChangePriceText = &Words(view.premiumChangeButton->Owner(), "coin", "");
  // Both buttons call the same handler, so the click itself doesn't say whether the change is
  // free. The loop needs both fields to be set already.
  for (const auto& button : {view.changeButton, view.premiumChangeButton}) {
    button->With<Priced>();
    button->OnClick.Add(&view, &View::OnChangeButtonClick);
  }
  Text& warning = Localized(card, "warning", {Anchor::BottomLeft, {kMargin, kMargin}, {kHalf, kFinger}},
                            "rename_free", kSmallest, Anchor::Left);
  warning.wraps = true;
  warning.color = Look::kFaintText;
  warning.With<LocalizationTextUI>().SetParameters(view.premiumChangePrice);
  view.warning = &warning.Owner();
}

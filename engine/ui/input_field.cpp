/*
 * Edits a line of text from the keys typed in each frame. At most one field is current: focusing
 * another ends the edit of the one before. An edit starts by remembering the text, changes it
 * through Type, and finishes in EndEdit, which keeps or restores it and raises the event.
 */
#include "engine/ui/input_field.h"

#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/time/time.h"

namespace {

constexpr Color kFaint{0.5f, 0.5f, 0.5f, 1};
Ref<InputField> current;
int typedInFrame = -1;

}

InputField::InputField()
    : UpdatedWidget(true), shownText(&Child<Text>("Text")), placeholder(&Child<Text>("Placeholder")) {
  for (const Ref<Text>& part : {shownText, placeholder}) {
    part->place = Place::Fill({.left = 10, .right = 10});
    part->alignment = Anchor::Left;
  }
  shownText->rich = false;
  placeholder->color = kFaint;
}

InputField* InputField::Current() {
  return current.Get();
}

bool InputField::TakesKeys() {
  // The frame still counts after Return or Escape has ended the edit, so that other code can leave
  // the same key press alone.
  return current || typedInFrame == Time::FrameCount();
}

void InputField::SetFocused(bool focused) {
  if (focused == focused_) return;
  if (!focused) return EndEdit(false);
  // Comes before the new field is stored, because EndEdit sets the current one to null.
  if (current) current->EndEdit(false);
  current = this;
  focused_ = true, cancelled_ = false;
  textBefore_ = text;
}

void InputField::SelectAll() {
  SetFocused(true);
  allSelected_ = focused_;
}

void InputField::WhenTapped(const PointerEvent&) {
  if (!interactable || readOnly || focused_) return;
  // The handlers may clear the field. Cancelling the edit still restores the text from before.
  const std::string before = text;
  OnPressed.Raise();
  SetFocused(true);
  // Replaces what SetFocused has stored, which is the text after the handlers.
  textBefore_ = before;
}

void InputField::TakeTyping() {
  typedInFrame = Time::FrameCount();
  if (readOnly) return;
  if (!Input::Typed().empty()) Type(Input::Typed());
  if (Input::Pressed(Key::Escape)) {
    EndEdit(true);
  } else if (Input::Pressed(Key::Return)) {
    EndEdit(false);
  }
}

void InputField::Type(const std::string& characters) {
  std::u32string typed;
  // Selected text is dropped by starting from nothing, so even a single backspace clears the
  // field. Working in code points lets a backspace remove a whole one instead of a byte.
  if (!std::exchange(allSelected_, false)) typed = ToCodePoints(text);
  for (const char32_t character : ToCodePoints(characters)) {
    if (character == U'\b') {
      if (!typed.empty()) typed.pop_back();
    } else if (character >= U' ') {
      typed += character;
    }
  }
  std::string changed = FromCodePoints(typed);
  if (changed == text) return;
  text = std::move(changed);
  OnTyped.Raise(std::string(text));
}

void InputField::EndEdit(bool cancelled) {
  if (!focused_) return;
  // The state changes before the event is raised, so a handler sees a finished edit and can focus
  // a field again.
  focused_ = allSelected_ = false, cancelled_ = cancelled;
  current = nullptr;
  if (cancelled) text = textBefore_;
  OnEditEnded.Raise(std::string(text));
}

void InputField::WhenDisabled() {
  UpdatedWidget::WhenDisabled();
  EndEdit(false);
}

void InputField::UpdateLayout() {
  if (shownText) shownText->text = text;
  if (placeholder) placeholder->SetEnabled(text.empty() && !focused_);
}

// A line of text that the player can edit.
#pragma once

#include "engine/ui/layout.h"
#include "engine/ui/text.h"

class InputField : public UpdatedWidget {
 public:
  InputField();

  std::string text;  // code can change it at any time, without raising events
  bool interactable = true;
  bool readOnly = false;
  Ref<Text> shownText, placeholder;  // the placeholder is visible while the text is empty

  Event<> OnPressed;           // tapped, before editing begins
  Event<std::string> OnTyped;  // after each change by the player
  // Editing has ended: with Return, by leaving the field, or with Escape, which cancels.
  Event<std::string> OnEditEnded;

  bool Focused() const { return focused_; }
  // The last edit was cancelled, which has restored the old text.
  bool Cancelled() const { return cancelled_; }
  void SetFocused(bool focused);  // false: ends editing and keeps the text
  void SelectAll();               // begins editing; what the player types first replaces the text
  bool AllSelected() const { return allSelected_; }
  static InputField* Current();  // the field being edited, or null
  static bool TakesKeys();       // a field is being edited, or was when this frame began

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent& event) override;

 private:
  friend class PointerEvents;
  void WhenDisabled() override;
  void UpdateLayout() override;
  void TakeTyping();
  void Type(const std::string& characters);
  void EndEdit(bool cancelled);

  std::string textBefore_;  // restored if the edit is cancelled
  bool focused_ = false, cancelled_ = false, allSelected_ = false;
};

// A line of text that the player types.
#pragma once

#include "engine/ui/layout.h"
#include "engine/ui/text.h"

class InputField : public SettledWidget {
 public:
  InputField();

  std::string text;  // code may change it at any time; that raises no event
  bool interactable = true;
  bool readOnly = false;
  Ref<Text> shownText, placeholder;  // its looks; the placeholder shows while the text is empty

  Event<> OnPressed;               // tapped, before the edit begins
  Event<std::string> OnTyped;      // with each change by the player
  Event<std::string> OnEditEnded;  // by Return, by leaving the field, or cancelled with Escape

  bool Focused() const { return focused_; }
  bool Cancelled() const { return cancelled_; }  // the last edit; its old text is back
  void SetFocused(bool focused);                 // off: the edit ends and keeps its text
  static InputField* Current();                  // the one that is being edited, or none
  static bool TakesKeys();                       // one is, or was when this frame began

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent& event) override;

 private:
  friend class PointerEvents;
  void WhenDisabled() override;
  void Settle() override;
  void TakeTyping();
  void Type(const std::string& characters);
  void EndEdit(bool cancelled);

  std::string textBefore_;  // what a cancelled edit brings back
  bool focused_ = false, cancelled_ = false;
};

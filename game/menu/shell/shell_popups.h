// General popups of the menu.
#pragma once

#include "game/framework/core/popup_manager.h"

// Offers to end the training, in which players don't meet other people. The first win also ends it, unless
// the player then chooses to continue.
class PopupTrainingCompletedView : public HidingPopupView {
 public:
  Ref<SceneObject> winState, loseState;  // for players who have won a match, and for the others

  void Close() override;         // also ends the training if the player has won
  void OnContinueButtonClick();  // continues the training; this popup returns after the next match
  void OnSkipButtonClick();      // ends the training in any case

 protected:
  void WhenEnabled() override;

 private:
  static bool HasWon();
  void EndTraining();
};

// Lists what is new in this version. Opens by itself once for each version.
class PopupWhatIsNew : public HidingPopupView {
 public:
  bool IsNeedShow() const;

 protected:
  void WhenEnabled() override;
};

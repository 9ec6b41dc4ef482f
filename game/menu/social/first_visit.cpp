#include "game/menu/social/first_visit.h"

void ProtectionRegulationPopupView::OnContinueClick() {}

void PlayerNamePopupView::OnSignInButtonClick() {}

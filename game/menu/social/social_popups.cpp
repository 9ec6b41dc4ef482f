/*
 * Defines the profile popup's Show, whose body is empty.
 */
#include "game/menu/social/social_popups.h"

void PopupPlayerProfileView::Show(const std::string&) {}

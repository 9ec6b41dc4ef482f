/*
 * Defines the component's handlers with empty bodies, so a pickup leaves the notes unchanged.
 */
#include "game/match_ui/weapons_ui.h"

void kv_WeaponsUI::OnPickUpAmmo(int) {}
void kv_WeaponsUI::OnPicUpMedKit(float) {}
void kv_WeaponsUI::WhenCreated() {}
void kv_WeaponsUI::WhenStarted() {}
void kv_WeaponsUI::WhenEnabled() {}
void kv_WeaponsUI::WhenDisabled() {}
void kv_WeaponsUI::EachFrame() {}

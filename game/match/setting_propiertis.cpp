#include "game/match/setting_propiertis.h"

void kv_SettingPropiertis::SettingPropiertis() {}
void kv_SettingPropiertis::GetRoomInfo() {}
void kv_SettingPropiertis::WhenStarted() {}
void kv_SettingPropiertis::WhenRoomJoined() {}

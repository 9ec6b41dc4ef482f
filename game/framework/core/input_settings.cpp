#include "game/framework/core/input_settings.h"

#include "engine/storage/settings.h"

namespace {

constexpr const char* kSensitivityX = "sensitiveX";
constexpr const char* kSensitivityY = "sensitiveY";
constexpr const char *kAutoAttack = "autoAttack", *kAutoAim = "autoAim";
constexpr const char* kProposed = "assistsProposed";  // 1: the player hasn't chosen the stored assists
constexpr const char* kReset = "resetSensitive";      // 1 or missing: stored sensitivities use an old scale

void LoadFlag(const char* key, bool& flag) {
  if (Settings::Has(key)) flag = Settings::GetInt(key) == 1;
}

}

// Older versions didn't store kProposed, so their players may have chosen.
void InputSettings::ProposeAssists(bool on) {
  if (Settings::Has(kAutoAttack) && Settings::GetInt(kProposed) != 1) return;
  Settings::SetInt(kProposed, 1);
  for (const char* assist : {kAutoAttack, kAutoAim}) Settings::SetInt(assist, on);
}

void InputSettings::Choose(bool& assist, bool value) {
  Settings::Delete(kProposed);
  Set(assist, value);
}

void InputSettings::Save() {
  Settings::SetFloat(kSensitivityX, _sensivityX);
  Settings::SetFloat(kSensitivityY, _sensivityY);
  Settings::SetInt(kAutoAttack, _autoAttack);
  Settings::SetInt(kAutoAim, _autoAim);
  Settings::SetInt("invAxisX", _invAxisX);
  Settings::SetInt("invAxisY", _invAxisY);
}

void InputSettings::Load() {
  if (Settings::GetInt(kReset, 1) == 1) {
    Settings::SetInt(kReset, 0);
    Settings::SetFloat(kSensitivityX, _sensivityX);
    Settings::SetFloat(kSensitivityY, _sensivityY);
  }
  _sensivityX = Settings::GetFloat(kSensitivityX, _sensivityX);
  _sensivityY = Settings::GetFloat(kSensitivityY, _sensivityY);
  LoadFlag(kAutoAim, _autoAim);
  LoadFlag(kAutoAttack, _autoAttack);
  LoadFlag("invAxisX", _invAxisX);
  LoadFlag("invAxisY", _invAxisY);
}

#include "game/framework/core/input_settings.h"

#include "engine/storage/settings.h"

namespace {

constexpr const char* kSensitivityX = "sensitiveX";
constexpr const char* kSensitivityY = "sensitiveY";
constexpr const char *kAutoAttack = "autoAttack", *kAutoAim = "autoAim";
constexpr const char* kReset = "resetSensitive";  // 1 or missing: stored sensitivities use an old scale

void LoadFlag(const char* key, bool& flag) {
  if (Settings::Has(key)) flag = Settings::GetInt(key) == 1;
}

}

void InputSettings::StartWithoutAssists() {
  for (const char* choice : {kAutoAttack, kAutoAim}) {
    if (!Settings::Has(choice)) Settings::SetInt(choice, 0);
  }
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

/*
 * Reads and writes the player's controls under one key each. Each assist has a second key that
 * tells a proposed value from a chosen one. ProposeAssists writes directly to the stored settings,
 * so Load has to come after it, while the setters change the fields and notify observers.
 */
#include "game/framework/core/input_settings.h"

#include "engine/storage/settings.h"

namespace {

constexpr const char* kSensitivityX = "sensitiveX";
constexpr const char* kSensitivityY = "sensitiveY";
constexpr const char *kAutoAttack = "autoAttack", *kAutoAim = "autoAim";
constexpr const char* kReset = "resetSensitive";  // 1 or missing: stored sensitivities use an old scale

// The key that is 1 if the player hasn't chosen the stored value of this assist.
std::string Proposed(const char* assist) {
  return std::string(assist) + "Proposed";
}

// A missing key leaves the default in place; a stored number other than 1 turns the flag off.
void LoadFlag(const char* key, bool& flag) {
  if (Settings::Has(key)) flag = Settings::GetInt(key) == 1;
}

}

// Older versions didn't store what was proposed, so their players may have chosen.
void InputSettings::ProposeAssists(bool on) {
  for (const char* assist : {kAutoAttack, kAutoAim}) {
    // With nothing stored, the value and its mark are written, and a later proposal may still
    // replace them. Once the player's choice is saved, the key exists without the mark, and the
    // assist is skipped.
    if (Settings::Has(assist) && Settings::GetInt(Proposed(assist)) != 1) continue;
    Settings::SetInt(assist, on);
    Settings::SetInt(Proposed(assist), 1);
  }
}

void InputSettings::SetAutoAim(bool value) {
  Settings::Delete(Proposed(kAutoAim));
  Set(_autoAim, value);
}
void InputSettings::SetAutoAttack(bool value) {
  Settings::Delete(Proposed(kAutoAttack));
  Set(_autoAttack, value);
}

void InputSettings::ResetAssists(bool on) {
  SetAutoAim(on);
  SetAutoAttack(on);
  // Has to come after the setters, because they delete these marks and the values would then count
  // as chosen.
  for (const char* assist : {kAutoAttack, kAutoAim}) Settings::SetInt(Proposed(assist), 1);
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
  // Overwrites stored sensitivities with the current ones, 30 by default, and clears the key, so
  // that later loads keep what the player sets.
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

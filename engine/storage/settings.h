// Numbers and texts that are stored only on this device. Settings of the account are in the game's
// PlayerSettingsData. The changes of a frame are written together at its end, so they survive if the process
// is killed.
#pragma once

namespace Settings {

// Return the default if the key is missing or its value has another type.
int GetInt(const std::string& key, int byDefault = 0);
float GetFloat(const std::string& key, float byDefault = 0);
std::string GetText(const std::string& key, const std::string& byDefault = {});
void SetInt(const std::string& key, int value);
void SetFloat(const std::string& key, float value);
void SetText(const std::string& key, const std::string& value);
bool Has(const std::string& key);
void Delete(const std::string& key);
void DeleteAll();  // keeps the secrets

}

// What is kept on this device alone: numbers and texts by key. The account's own things are in the game's
// PlayerSettingsData. What a frame has changed is written at its end, all or
// nothing, and so survives a killed process.
#pragma once

namespace Settings {

// The default is given for a missing key and for a value of another kind.
int GetInt(const std::string& key, int byDefault = 0);
float GetFloat(const std::string& key, float byDefault = 0);
std::string GetText(const std::string& key, const std::string& byDefault = {});
void SetInt(const std::string& key, int value);
void SetFloat(const std::string& key, float value);
void SetText(const std::string& key, const std::string& value);
bool Has(const std::string& key);
void Delete(const std::string& key);
void DeleteAll();  // leaves the secrets

}

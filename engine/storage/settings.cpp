/*
 * Translates between the types of the callers and those in Stores::settings: int is kept as
 * std::int64_t, float as double. A getter only finds a value of its own type, so after SetInt("x",
 * 3), GetFloat("x") returns the default. Changes reach the disk with Stores::Write.
 */
#include "engine/storage/settings.h"

#include "engine/storage/stores_parts.h"

namespace Settings {

int GetInt(const std::string& key, int byDefault) {
  const auto* value = Stores::settings.FindAs<std::int64_t>(key);
  return value ? static_cast<int>(*value) : byDefault;
}
float GetFloat(const std::string& key, float byDefault) {
  const auto* value = Stores::settings.FindAs<double>(key);
  return value ? static_cast<float>(*value) : byDefault;
}
std::string GetText(const std::string& key, const std::string& byDefault) {
  const auto* value = Stores::settings.FindAs<std::string>(key);
  return value ? *value : byDefault;
}
void SetInt(const std::string& key, int value) {
  Stores::settings.Set(key, std::int64_t{value});
}
void SetFloat(const std::string& key, float value) {
  Stores::settings.Set(key, double{value});
}
void SetText(const std::string& key, const std::string& value) {
  Stores::settings.Set(key, value);
}
bool Has(const std::string& key) {
  // True for a value of any type, so a getter may still return its default.
  return Stores::settings.Find(key) != nullptr;
}
void Delete(const std::string& key) {
  Stores::settings.Delete(key);
}
void DeleteAll() {
  Stores::settings.DeleteAll();
}

}

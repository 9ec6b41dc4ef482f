// Reads JSON files from the content folder, as records or as resources.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

namespace Resources {

// Reads one of the game's own files, or a text that was added under the same path. Empty if it is missing or
// doesn't fit the type, which logs a warning. Objects may have any number of members: ParseJson limits that,
// because it also reads untrusted texts.
template <class T>
std::optional<T> ReadFile(const std::string& path) {
  const auto file = Load<TextResource>(path);
  if (!file) return {};
  try {
    return Json::parse(file->text).get<T>();
  } catch (const Json::exception& problem) {
    Log::Warning(path + ": " + problem.what());
    return {};
  }
}

// Reads the file if it has one of the members that identify this kind of resource. Several kinds can share a
// folder.
std::optional<Json> ReadJsonOfKind(const std::string& path, const std::vector<std::string>& knownBy);

// If `make` throws a Json::exception, that is logged, and there is no such resource.
template <class T>
void AddJsonKind(std::vector<std::string> knownBy,
                 std::shared_ptr<T> (*make)(const Json& file, const std::string& path)) {
  AddKind<T>([knownBy = std::move(knownBy), make](const std::string& path) -> std::shared_ptr<T> {
    const auto file = ReadJsonOfKind(path, knownBy);
    if (!file) return nullptr;
    try {
      return make(*file, path);
    } catch (const Json::exception& problem) {
      Log::Error(path + ": " + problem.what());
      return nullptr;
    }
  });
}

}

// JSON files of the content folder: as records, and as kinds of resources.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

namespace Resources {

// The whole file, or the text that was added in its place. None when it is missing or doesn't fit.
template <class T>
std::optional<T> ReadFile(const std::string& path) {
  const auto file = Load<TextResource>(path);
  return file ? ReadJson<T>(file->text, path) : std::nullopt;
}

// The file of a path when it has one of the members by which a kind is known: several kinds may share a
// folder.
std::optional<Json> ReadJsonOfKind(const std::string& path, const std::vector<std::string>& knownBy);

// `make` may throw a Json::exception, which is logged: then there is no such resource.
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

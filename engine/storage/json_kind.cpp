/*
 * Reads a JSON file from the content folder and accepts it by its members.
 */
#include "engine/storage/json_kind.h"

#include "engine/storage/files.h"

std::optional<Json> Resources::ReadJsonOfKind(const std::string& path,
                                              const std::vector<std::string>& knownBy) {
  const auto text = Files::Read(Files::ContentFolder() / (path + ".json"));
  auto file = text ? ParseJson(*text, path) : std::nullopt;
  const auto has = [&](const std::string& member) { return file->contains(member); };
  // `has` reads through `file`, so the test for an empty optional must come first.
  if (!file || !file->is_object() || std::none_of(knownBy.begin(), knownBy.end(), has)) return std::nullopt;
  return file;
}

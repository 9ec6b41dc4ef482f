// JSON files of the content folder that the game can't begin without. What is wrong with one is thrown as a
// std::runtime_error that says where: "content/Configs/Bots.json: Bots[3]: has the unknown member Nmae".
#pragma once

#include "engine/base/known_members.h"

Json ReadContentFile(const std::string& path);  // below content/, without ".json"

// Puts the place before what `use` throws.
[[noreturn]] void ThrowWithin(const std::string& place, const std::exception& fault);
template <class Use>
auto Within(const std::string& place, Use&& use) {
  try {
    return use();
  } catch (const std::exception& fault) {
    ThrowWithin(place, fault);
  }
}

// Each text with a slash in it must be the path of a resource. Throws the one that leads nowhere.
void CheckPaths(const Json& in);

std::string PlaceOfFile(const std::string& path);  // "content/Configs/Bots.json"
template <class Record>
Record ReadContentFile(const std::string& path) {
  const Json file = ReadContentFile(path);
  return Within(PlaceOfFile(path), [&] { return ReadStrictly<Record>(file); });
}

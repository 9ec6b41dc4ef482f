// Reads the JSON files in content/ that the game can't start without. Errors are thrown as std::runtime_error
// with the exact place: "content/Configs/Bots.json: Bots[3]: has the unknown member Nmae".
#pragma once

#include "engine/base/known_members.h"

Json ReadContentFile(const std::string& path);  // path: relative to content/, without ".json"

// Runs `use`, and adds the place to the message of any exception that it throws.
[[noreturn]] void ThrowWithin(const std::string& place, const std::exception& fault);
template <class Use>
auto Within(const std::string& place, Use&& use) {
  try {
    return use();
  } catch (const std::exception& fault) {
    ThrowWithin(place, fault);
  }
}

// Checks that every text with a slash in it is the path of an existing resource. Throws for the first one
// that isn't.
void CheckPaths(const Json& in);

std::string PlaceOfFile(const std::string& path);  // "content/Configs/Bots.json"
template <class Record>
Record ReadContentFile(const std::string& path) {
  const Json file = ReadContentFile(path);
  return Within(PlaceOfFile(path), [&] { return ReadStrictly<Record>(file); });
}

/*
 * Loads content files and turns each failure into a std::runtime_error that starts with the file's
 * place; the check of paths walks down through arrays and objects until it reaches texts.
 */
#include "content/content_file.h"

#include "engine/storage/json_kind.h"

std::string PlaceOfFile(const std::string& path) {
  return "content/" + path + ".json";
}

Json ReadContentFile(const std::string& path) {
  if (!Resources::Has(path)) throw std::runtime_error(PlaceOfFile(path) + " is missing");
  auto file = Resources::ReadFile<Json>(path);
  if (!file) throw std::runtime_error(PlaceOfFile(path) + " isn't valid JSON");
  return std::move(*file);
}

void ThrowWithin(const std::string& place, const std::exception& fault) {
  throw std::runtime_error(place + ": " + fault.what());
}

void CheckPaths(const Json& in) {
  using json_binding::AtPlace;
  if (in.is_string()) {
    const auto& path = in.get_ref<const std::string&>();
    // Text without a slash isn't looked up, so plain words pass.
    if (path.find('/') != path.npos && !Resources::Has(path))
      throw json_binding::WrongKind("there is no " + path);
  } else if (in.is_array()) {
    for (std::size_t i = 0; i < in.size(); ++i) AtPlace(i, [&] { CheckPaths(in[i]); });
  } else if (in.is_object()) {
    // The capture makes a variable of its own because before C++20 lambdas can't capture
    // structured bindings.
    for (const auto& [name, value] : in.items()) AtPlace(name, [&value = value] { CheckPaths(value); });
  }
}

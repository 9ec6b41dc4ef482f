#include "content/content_file.h"

#include "engine/storage/resources.h"

std::string PlaceOfFile(const std::string& path) {
  return "content/" + path + ".json";
}

Json ReadContentFile(const std::string& path) {
  const auto text = Resources::Load<TextResource>(path);
  if (!text) throw std::runtime_error(PlaceOfFile(path) + " is missing");
  auto file = ParseJson(text->text, path);
  if (!file) throw std::runtime_error(PlaceOfFile(path) + " is no JSON");
  return std::move(*file);
}

void ThrowWithin(const std::string& place, const std::exception& fault) {
  throw std::runtime_error(place + ": " + fault.what());
}

void CheckPaths(const Json& in) {
  using json_binding::ThrowWithin, json_binding::WrongKind;
  if (in.is_string()) {
    const auto& path = in.get_ref<const std::string&>();
    if (path.find('/') != path.npos && !Resources::Has(path)) throw WrongKind("there is no " + path);
  } else if (in.is_array()) {
    std::size_t place = 0;
    try {
      for (; place < in.size(); ++place) CheckPaths(in[place]);
    } catch (const WrongKind& fault) {
      ThrowWithin(place, fault);
    }
  } else if (in.is_object()) {
    std::string_view current;
    try {
      for (const auto& [name, value] : in.get_ref<const Json::object_t&>()) current = name, CheckPaths(value);
    } catch (const WrongKind& fault) {
      ThrowWithin(current, fault);
    }
  }
}

#include "engine/base/names.h"

#include <cxxabi.h>

#include "engine/base/text.h"

namespace names {

std::string Readable(const char* mangled) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(mangled, nullptr, nullptr, &status), &std::free);
  if (!text) return mangled;
  return Replace(Replace(text.get(), "(anonymous namespace)::", ""), "::", ".");
}

std::string Readable(const std::type_info& type) {
  return Readable(type.name());
}

std::string WithoutNamespaces(std::string_view name) {
  std::string result;
  for (const char c : name) {
    if (c != '.') {
      result += c;
      continue;
    }
    // What stood before the dot was a namespace: back to the mark before it.
    const auto mark = result.find_last_of("<>, *&()");
    result.erase(mark == result.npos ? 0 : mark + 1);
  }
  return result;
}

}

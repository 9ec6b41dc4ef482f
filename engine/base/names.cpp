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

namespace {

// Returns where the text's last name begins. Its template arguments and parameters belong to the name.
std::size_t LastNameStart(std::string_view text) {
  int depth = 0;
  for (std::size_t i = text.size(); i > 0; --i) {
    const char c = text[i - 1];
    if (c == '>' || c == ')') {
      ++depth;
    } else if (c == '<' || c == '(') {
      if (depth-- == 0) return i;
    } else if (depth == 0 && (c == ' ' || c == ',')) {
      return i;
    }
  }
  return 0;
}

}

std::string WithoutNamespaces(std::string_view name) {
  std::string result;
  for (const char c : name) {
    if (c == '.') {
      result.erase(LastNameStart(result));  // it was a namespace or an enclosing class
    } else {
      result += c;
    }
  }
  return result;
}

}

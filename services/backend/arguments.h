// The arguments of a request, and how it is refused.
#pragma once

#include "services/backend/records.h"

// Throw this to end a request. All its changes are undone.
struct Refused {
  BackendError error;
};
[[noreturn]] void Refuse(int code, std::string message,
                         OrderedMap<std::string, std::vector<std::string>> details = {});

// The arguments of a request. If one is missing, invalid or too long, the request is refused with error 1000.
class Arguments {
 public:
  explicit Arguments(const Json& json) : json_(json) {}
  std::string Text(const char* name, std::size_t longest = 128) const;
  std::string TextOr(const char* name, std::string otherwise,
                     std::size_t longest = 128) const;  // `otherwise` is returned if absent or null
  int Int(const char* name, int lowest, int highest) const;
  int Figure(const char* name, int lowest,
             int highest) const;      // clamped to the range: for match results reported by the game
  bool Flag(const char* name) const;  // accepts true, false, 1 and 0
  bool Has(const char* name) const { return json_.is_object() && json_.contains(name); }
  std::vector<std::string> Texts(const char* name, std::size_t most = 100) const;
  std::vector<int> Ints(const char* name, int lowest, int highest, std::size_t most = 100) const;
  template <class T>
  T Record() const;  // all arguments as one record

 private:
  const Json& Member(const char* name) const;
  const Json& json_;
};

template <class T>
T Arguments::Record() const {
  try {
    return json_.is_null() ? T{} : json_.get<T>();
  } catch (const Json::exception&) {
    Refuse(BackendError::kInvalidParameters, "Invalid parameters");
  }
}

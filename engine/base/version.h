// Dotted versions of two to four numbers. A missing number ranks below any present one: 1.2 < 1.2.0 < 1.10.
#pragma once

class Version {
 public:
  Version() = default;
  static std::optional<Version> From(std::string_view text);

  auto operator<=>(const Version&) const = default;

 private:
  std::array<int, 4> numbers_{0, 0, -1, -1};
};

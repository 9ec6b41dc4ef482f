// A message in the developer console.
#pragma once

#include "engine/base/math.h"

struct ConsoleMessage {
  // NORVEL: a message from the engine's log.
  enum class Type { NORMAL, WARNING, ERROR, SYSTEM, INPUT, OUTPUT, NORVEL };

  static constexpr Color defaultColor{1, 1, 1, 1};
  static constexpr Color warningColor{1, 0.92156863f, 0.015686275f, 1};
  static constexpr Color errorColor{1, 0, 0, 1};
  static constexpr Color systemColor{0, 1, 0, 1};
  static constexpr Color inputColor{0, 1, 0, 1};
  static constexpr Color outputColor{0, 1, 1, 1};

  ConsoleMessage() = default;
  ConsoleMessage(std::string_view message, Type type, Color color, std::string customType = {});

  std::string text;        // starts with the time for messages from the game's own code
  std::string customType;  // the queue that holds it; empty: the default one
  Type type = Type::NORMAL;
  Color color = defaultColor;

  std::string ToString() const;  // the text with colour tags
};

std::string ColorToHex(const Color& color);  // "FFEB04"

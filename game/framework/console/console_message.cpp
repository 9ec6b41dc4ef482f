/*
 * Turns console messages into rich text for the window and the log files. The constructor puts the
 * local time in front of the game's own messages, and ToString adds the colour tag and a marker
 * for the type.
 */
#include "game/framework/console/console_message.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"

namespace {

bool HasTime(ConsoleMessage::Type type) {
  return type == ConsoleMessage::Type::NORMAL || type == ConsoleMessage::Type::WARNING ||
         type == ConsoleMessage::Type::ERROR;
}

// The first ">" closes the colour tag that ToString leaves open, so a warning reads "* text" on
// the screen.
std::string_view Opener(ConsoleMessage::Type type) {
  switch (type) {
    case ConsoleMessage::Type::WARNING:
      return ">* ";
    case ConsoleMessage::Type::ERROR:
      return ">** ";
    case ConsoleMessage::Type::SYSTEM:
      return "># ";
    case ConsoleMessage::Type::INPUT:
      return ">>>> ";
    case ConsoleMessage::Type::NORVEL:
      return ">*** ";
    default:
      return ">";
  }
}

std::string OutputLines(std::string_view text) {
  while (text.starts_with('\n')) text.remove_prefix(1);
  while (text.ends_with('\n')) text.remove_suffix(1);
  std::string lines;
  for (const std::string& line : Split(text, "\n")) lines += "= " + line + "\n";
  return lines;
}

}

ConsoleMessage::ConsoleMessage(std::string_view message, Type type, Color color, std::string customType)
    : text(message), customType(std::move(customType)), type(type), color(color) {
  if (HasTime(type)) text = "[" + Clock::Shared().Local().ToText("HH:mm:ss") + "] " + text;
}

std::string ConsoleMessage::ToString() const {
  const std::string start = "<color=#" + ColorToHex(color);
  if (type == Type::OUTPUT) return start + ">" + OutputLines(text) + "</color>";
  // Engine lines already bring their own line break.
  return start + std::string(Opener(type)) + text + (type == Type::NORVEL ? "</color>" : "</color>\n");
}

std::string ColorToHex(const Color& color) {
  std::string hex;
  for (const float channel : {color.r, color.g, color.b}) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    // Truncates rather than rounds: 0.5 gives 127, which becomes "7F". Alpha is left out.
    const auto byte = static_cast<unsigned>(Clamp01(channel) * 255);
    hex += digits[byte / 16];
    hex += digits[byte % 16];
  }
  return hex;
}

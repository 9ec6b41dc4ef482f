/*
 * Translates both ways between SDL and the engine: a scancode becomes a Key, and a letter's Key
 * becomes the name of what the current layout has at that position. Letters, digits and function
 * keys are calculated from their place in a run, the others looked up in a table. Nothing is
 * stored between calls.
 */
#include "engine/window/input/keyboard.h"

namespace {

constexpr std::pair<SDL_Scancode, Key> kKeys[] = {
    {SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, Key::Return},
    {SDL_SCANCODE_KP_ENTER, Key::Return},
    {SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_INSERT, Key::Insert},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, Key::RightAlt},
    {SDL_SCANCODE_GRAVE, Key::BackQuote},
    {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
    {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
    {SDL_SCANCODE_MINUS, Key::Minus},
    {SDL_SCANCODE_EQUALS, Key::Equals},
    {SDL_SCANCODE_COMMA, Key::Comma},
    {SDL_SCANCODE_PERIOD, Key::Period},
    {SDL_SCANCODE_SLASH, Key::Slash},
    {SDL_SCANCODE_BACKSLASH, Key::Backslash},
    {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
    {SDL_SCANCODE_APOSTROPHE, Key::Quote},
};

// Both enumerations must list a run in the same unbroken order: SDL_SCANCODE_C is 2 after
// SDL_SCANCODE_A, so it becomes the Key 2 after Key::A.
Key Along(Key first, int from, int code) {
  return static_cast<Key>(static_cast<int>(first) + code - from);
}

// Only for letters, and only while Key::A is 0, because the key's number is added to
// SDL_SCANCODE_A.
SDL_Keycode CodeOn(Key key) {
  return SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(SDL_SCANCODE_A + static_cast<int>(key)));
}

}

std::optional<Key> Keyboard::KeyAt(SDL_Scancode code) {
  if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Along(Key::A, SDL_SCANCODE_A, code);
  // SDL puts 0 after 9, so this run begins at 1 and Digit0 is in the table.
  if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Along(Key::Digit1, SDL_SCANCODE_1, code);
  if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Along(Key::F1, SDL_SCANCODE_F1, code);
  for (const auto& [known, key] : kKeys) {
    if (known == code) return key;
  }
  return {};
}

// Empty if the keyboard is set to another script, because its keys usually show the Latin letters, too. Some
// of these scripts have a comma or an apostrophe on a letter key, so this always checks the same key.
std::string Keyboard::LetterOn(Key key) {
  // A Russian layout has U+0444 at the position of A, which is above this limit; a French one has
  // q, 0x71, which is below.
  constexpr SDL_Keycode kLastLatin = 0x24F;
  return CodeOn(Key::A) <= kLastLatin ? SDL_GetKeyName(CodeOn(key)) : "";
}

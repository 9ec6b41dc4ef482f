/*
 * Keeps one shared text per key. Write() bases each new text on the one held before, and undoing a
 * change redirects its text to that base, so later changes find it too.
 */
#include "services/backend/held_texts.h"

namespace {

std::shared_ptr<HeldTexts::Text> Stored(std::shared_ptr<HeldTexts::Text> text) {
  while (text->instead) text = text->instead;
  return text;
}

}

const std::string& HeldTexts::Change::Base() const {
  return Stored(base)->text;
}

void HeldTexts::Change::Undo() const {
  // With "A" stored, then "B" and "C" written, undoing "B" makes Base() of the change to "C"
  // return "A".
  written->instead = Stored(base);
}

void HeldTexts::LoadedAll(const Texts& texts) {
  Forget();
  Loaded(texts);
}

void HeldTexts::Loaded(const Texts& texts) {
  for (const auto& [key, text] : texts) held_[key] = std::make_shared<Text>(text);
}

std::vector<HeldTexts::Change> HeldTexts::Write(const Texts& texts,
                                                const std::vector<std::string>& keysToRemove) {
  std::vector<Change> changes;
  const auto write = [&](const std::string& key, const std::string& text) {
    auto& held = held_[key];
    held = held ? Stored(held) : std::make_shared<Text>();
    if (held->text == text) return;
    changes.push_back({key, held, std::make_shared<Text>(text)});
    held = changes.back().written;
  };
  for (const auto& [key, text] : texts) write(key, text);
  // Removing a key that holds nothing yields no change.
  for (const std::string& key : keysToRemove) write(key, "");
  return changes;
}

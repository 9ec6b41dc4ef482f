// A panel that the hosted services and the device show to the player: a title, a text, an input field and
// buttons. It covers everything else, on its own canvas that survives scene changes.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

struct PanelContent {
  std::string title, text;
  std::vector<std::string> buttons;       // at least one: the first agrees, the last declines
  std::optional<std::string> input = {};  // adds an input field that starts with this text
  std::optional<double> countdown = {};   // real seconds until it closes by itself with kRanOut
  bool costs = false;                     // the answer may cost something: see Deliberate
};

class Panel : public Component {
 public:
  static constexpr int kRanOut = -1;
  using Answer = std::function<void(int button, const std::string& input)>;

  // Calls `answer` once, but never during this call. If there are several panels, the newest is on top.
  static Panel& Show(PanelContent content, Answer answer);
  static Panel* Top();  // null if there is none

  // Translates the services' own texts into the player's language. Without a translator, they stay English.
  static void SetTranslator(std::function<std::string(const std::string&)> translator);
  static std::string Say(const std::string& english);

  void Choose(int button);  // as if the button had been pressed
  void Decline() { Choose(static_cast<int>(buttons.size()) - 1); }
  const PanelContent& Content() const { return content_; }

  Ref<Text> title, text, countdown;
  Ref<InputField> input;
  std::vector<Ref<Button>> buttons;

 private:
  void WhenDisabled() override;
  void EachFrame() override;

  PanelContent content_;
  Answer answer_;
  std::optional<int> chosen_;
  double endsAt_ = 0;  // real time
};

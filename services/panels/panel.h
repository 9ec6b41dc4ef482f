// The panel that the hosted services and the device show to the player: a title, a text, a field to type in,
// and buttons. It lies over everything on a canvas of its own that outlives scenes.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

struct PanelContent {
  std::string title, text;
  std::vector<std::string> buttons;       // at least one: the first agrees, the last declines
  std::optional<std::string> input = {};  // with a field to type in; this text stands in it at first
  std::optional<double> countdown = {};   // real seconds until it closes itself, as kRanOut
  bool costs = false;                     // what the first button agrees to: see Costly
};

class Panel : public Component {
 public:
  static constexpr int kRanOut = -1;
  using Answer = std::function<void(int button, const std::string& input)>;

  // Answers once, never inside this call. Several panels lie on one another, the newest on top.
  static Panel& Show(PanelContent content, Answer answer);
  static Panel* Top();  // or none

  // The services' own words in the player's language. Without a translator, as they are.
  static void SetTranslator(std::function<std::string(const std::string&)> translator);
  static std::string Say(const std::string& english);

  void Choose(int button);  // as if it had been tapped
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

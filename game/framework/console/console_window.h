// The console's window in the upper part of the screen: the messages, in pages, and below them a field for
// commands.
#pragma once

#include "engine/scene/component.h"
#include "game/framework/console/console_message.h"

class InputField;
class ScrollView;
class Text;

class ConsoleWindow : public Component {
 public:
  static constexpr int kAllTypes = -1;

  bool IsOpen() const;
  void SetOpen(bool open);
  void AddPage(int val);  // 1: to newer messages; else to older ones
  void ShowNewest();
  void ShowOnly(int messageType);  // a ConsoleMessage::Type or kAllTypes
  void WhenLogged();               // doesn't leave the page if the player is reading older messages

  std::string currentShowMessageCustom;  // the queue that is shown; reset to the default one on opening

 protected:
  void EachFrame() override;

 private:
  using Lines = std::vector<const ConsoleMessage*>;  // only valid until the next message is logged
  Lines GetAllCurrentTypeMessages() const;

  // Keys and gestures.
  void UpdateKeyCode();
  void TurnPages();
  void RecallLines();
  void ProcessInput(const std::string& cmd);

  // A page has about ten thousand characters. Neighbouring pages share one message.
  int FindBeginMsgIndexFromEnd(const Lines& lines) const;
  int FindEndMsgIndexFromBegin(const Lines& lines) const;
  int currentPersent(const Lines& lines) const;

  void DrawWindow();
  void DrawingContent();

  Ref<SceneObject> ui_root_obj;
  Ref<Text> text_content, text_pageCount;
  Ref<ScrollView> sr_content;
  Ref<InputField> input;

  int currentShowMessageType = kAllTypes;
  int beginMsgIndex = 0, endMsgIndex = 0;
  bool needAutoToMax = true;  // the page always shows the newest message
  bool isNeedRefreshContent = true;
  double preOpenTime = 0;  // time of the last three-finger gesture, in real seconds
};

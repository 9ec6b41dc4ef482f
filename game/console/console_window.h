// The console's window over the upper part of the screen: the lines, page by page, and below them a field for
// commands.
#pragma once

#include "engine/scene/component.h"
#include "game/console/console_message.h"

class InputField;
class ScrollView;
class Text;

class ConsoleWindow : public Component {
 public:
  static constexpr int kAllTypes = -1;

  bool IsOpen() const;
  void SetOpen(bool open);
  void AddPage(int val);  // 1: towards the newest lines; else back
  void ShowNewest();
  void ShowOnly(int messageType);  // a ConsoleMessage::Type or kAllTypes
  void WhenLogged();               // who reads older pages stays there

  std::string currentShowMessageCustom;  // the queue that is shown; opening goes back to the default one

 protected:
  void EachFrame() override;

 private:
  using Lines = std::vector<const ConsoleMessage*>;  // until something is logged
  Lines GetAllCurrentTypeMessages() const;

  // Keys and fingers.
  void UpdateKeyCode();
  void TurnPages();
  void RecallLines();
  void ProcessInput(const std::string& cmd);

  // A page is a run of lines that fills some ten thousand characters; neighbours share a line.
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
  bool needAutoToMax = true;  // the page follows the newest line
  bool isNeedRefreshContent = true;
  double preOpenTime = 0;  // of the last three-finger gesture, in real seconds
};

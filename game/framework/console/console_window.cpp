/*
 * Shows one queue of the console as pages of text and passes typed commands on. Each frame first
 * handles keys and touches, which may open the window or turn a page, and then redraws the text if
 * something asked for it. The page is the range from beginMsgIndex to endMsgIndex, both included,
 * in a list that AddPage and DrawingContent build anew from the queue. While needAutoToMax is set,
 * the range follows the newest message; turning back ends that.
 */
#include "game/framework/console/console_window.h"

#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/console/console.h"
#include "services/device/device.h"

namespace {

constexpr int kPageLength = 9'999;    // characters, not counting the message that exceeds this
constexpr double kGestureRest = 1.0;  // seconds between two gestures

// The layout, in units of a screen that is 640 high.
constexpr int kOrder = 88'888;  // shows the window above everything else
constexpr Vec2 kReference{960, 640};
constexpr float kLowerEdge = 0.3f;  // lower edge of the window, as a fraction of the screen's height
constexpr float kFieldHeight = 30, kMargin = 10;
constexpr float kLineSize = 12, kFieldSize = 14;
constexpr Color kVeil{0, 0, 0, 0.8f}, kFaint{0.5f, 0.5f, 0.5f, 1};

std::vector<Vec2> Fingers() {
  std::vector<Vec2> places;
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != TouchPhase::Ended) places.push_back(touch.position);
  }
  return places;
}

// The colour tags count too, because the page holds the text with its tags.
int LengthOf(const ConsoleMessage& line) {
  return CharacterCount(line.ToString());
}

}

bool ConsoleWindow::IsOpen() const {
  return ui_root_obj && ui_root_obj->Active();
}

void ConsoleWindow::SetOpen(bool open) {
  if (open == IsOpen()) return;
  // The layout is built at the first opening. Every switch returns to the default queue and the
  // newest page, but keeps the type chosen with ShowOnly.
  if (!ui_root_obj) DrawWindow();
  currentShowMessageCustom.clear();
  ShowNewest();
  input->text.clear();
  ui_root_obj->SetActive(open);
  input->SetFocused(open);  // during a match, the mouse turns the view, so it can't select the field
  Log::Write("DEVICEMODEL:" + Device::Facts().model);
}

void ConsoleWindow::EachFrame() {
  if (!Console::isConsoleAllowed) return;
  UpdateKeyCode();
  // While the window is closed, the flag isn't touched, so a request for a redraw waits until it
  // opens.
  if (IsOpen() && std::exchange(isNeedRefreshContent, false)) DrawingContent();
}

// --- keys and gestures ---

void ConsoleWindow::UpdateKeyCode() {
  if (Input::Released(Key::BackQuote)) SetOpen(!IsOpen());
  const auto fingers = Fingers();
  // The pause keeps three resting fingers from switching the window in every frame. Only an
  // accepted gesture starts it.
  if (fingers.size() == 3 && Time::RealNow() - preOpenTime >= kGestureRest) {
    const auto isUpper = [](Vec2 finger) { return finger.y >= Screen::Size().y / 2; };
    if (!std::ranges::all_of(fingers, isUpper)) return;
    preOpenTime = Time::RealNow();
    SetOpen(!IsOpen());
  }
  // While the field has focus, brackets are typed text and must not turn pages.
  if (IsOpen()) input->Focused() ? RecallLines() : TurnPages();
}

void ConsoleWindow::RecallLines() {
  ConsoleHistory& history = Console::Instance()->_history;
  if (Input::Released(Key::Up)) input->text = history.Fetch(input->text, true);
  if (Input::Released(Key::Down)) input->text = history.Fetch(input->text, false);
}

// Turns pages with the keys, or when the player taps the upper edge of the screen on the left or right.
void ConsoleWindow::TurnPages() {
  if (Input::Released(Key::LeftBracket)) AddPage(-1);
  if (Input::Released(Key::RightBracket)) AddPage(1);
  const auto& touches = Input::Touches();
  if (touches.size() != 1 || touches[0].phase != TouchPhase::Began) return;
  const Vec2 place = touches[0].position / Screen::Size();
  // On a screen of 960 by 640, the strip begins at y = 576, and x up to 480 turns back.
  if (place.y >= 0.9f) AddPage(place.x <= 0.5f ? -1 : 1);
}

// Editing also ends when the player taps elsewhere or closes the window. Only Return runs the command.
void ConsoleWindow::ProcessInput(const std::string& cmd) {
  const bool isSent = Input::Pressed(Key::Return) && !input->Cancelled();
  input->text.clear();
  if (!isSent) return;
  Console::Instance()->ExecCMDInputString(cmd);
  input->SetFocused(true);
}

// --- pages ---

ConsoleWindow::Lines ConsoleWindow::GetAllCurrentTypeMessages() const {
  // The pointers lead into the queue itself, so the list must not outlive a change to it.
  Lines lines;
  for (const ConsoleMessage& line : Console::FindCustomQueue(currentShowMessageCustom)) {
    if (currentShowMessageType == kAllTypes || currentShowMessageType == static_cast<int>(line.type))
      lines.push_back(&line);
  }
  return lines;
}

void ConsoleWindow::ShowNewest() {
  needAutoToMax = isNeedRefreshContent = true;
}
void ConsoleWindow::ShowOnly(int messageType) {
  currentShowMessageType = messageType;
  ShowNewest();
}
void ConsoleWindow::WhenLogged() {
  // |= keeps a redraw that is already due, even if the reader stays on an older page.
  isNeedRefreshContent |= needAutoToMax;
}

// A message longer than a page gets its own page, and the next page doesn't repeat it.
void ConsoleWindow::AddPage(int val) {
  const Lines lines = GetAllCurrentTypeMessages();
  const int last = static_cast<int>(lines.size()) - 1;
  // With ten messages of 4,000 characters, the newest page is 7 to 9 and the one before it 5 to 7.
  // A page of one message needs a step of 1, or the search would stop at the same message again.
  const int step = beginMsgIndex == endMsgIndex ? 1 : 0;
  if (val == 1 && endMsgIndex < last) {
    beginMsgIndex = endMsgIndex + step;
    endMsgIndex = FindEndMsgIndexFromBegin(lines);
    needAutoToMax = endMsgIndex == last;
  } else if (val != 1 && beginMsgIndex > 0) {
    endMsgIndex = std::min(beginMsgIndex - step, last);
    beginMsgIndex = FindBeginMsgIndexFromEnd(lines);
    // Going back to the start can leave a short page, such as 0 to 1 in that example, so it is
    // filled up again to 0 to 2.
    if (beginMsgIndex == 0) endMsgIndex = FindEndMsgIndexFromBegin(lines);
    needAutoToMax = false;
  }
  isNeedRefreshContent = true;
}

// Message 0 needs no measuring, as the result is 0 either way. An empty list, with endMsgIndex at
// -1, also gives 0.
int ConsoleWindow::FindBeginMsgIndexFromEnd(const Lines& lines) const {
  int length = 0;
  for (int i = endMsgIndex; i > 0; --i) {
    length += LengthOf(*lines[i]);
    if (length > kPageLength) return i;
  }
  return 0;
}

int ConsoleWindow::FindEndMsgIndexFromBegin(const Lines& lines) const {
  const int last = static_cast<int>(lines.size()) - 1;
  int length = 0;
  for (int i = beginMsgIndex; i < last; ++i) {
    length += LengthOf(*lines[i]);
    if (length > kPageLength) return i;
  }
  return last;
}

int ConsoleWindow::currentPersent(const Lines& lines) const {
  if (lines.empty()) return 0;
  const int last = static_cast<int>(lines.size()) - 1;
  // This also covers a single message, where the division would be 0 by 0.
  if (endMsgIndex == last) return 100;
  return static_cast<int>(static_cast<float>(endMsgIndex) / static_cast<float>(last) * 100);
}

void ConsoleWindow::DrawingContent() {
  const Lines lines = GetAllCurrentTypeMessages();
  const int last = static_cast<int>(lines.size()) - 1;
  // In an empty list last is -1, so the loop below adds nothing.
  endMsgIndex = needAutoToMax ? last : std::min(endMsgIndex, last);
  if (needAutoToMax) beginMsgIndex = FindBeginMsgIndexFromEnd(lines);
  std::string text;
  for (int i = beginMsgIndex; i <= endMsgIndex; ++i) text += lines[i]->ToString();
  text_content->text = text;
  text_pageCount->text = ToText(currentPersent(lines)) + "%";
  sr_content->SetVerticalPosition(0);
}

// --- the layout ---

void ConsoleWindow::DrawWindow() {
  ui_root_obj = &Owner().AddChild("Lumbrel_Console_UI");
  ui_root_obj->SetActive(false);
  auto& canvas = ui_root_obj->Add<Canvas>();
  canvas.order = kOrder;
  canvas.SetReference(kReference, 1);

  auto& ground = canvas.Child<Image>("blackground");
  ground.tint = kVeil;
  ground.place = {{0, kLowerEdge}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}};

  sr_content = &canvas.Child<ScrollView>("scrollview");
  sr_content->place = {{0, kLowerEdge}, {1, 1}, {0.5f, 1}, {0, 0}, {0, -kFieldHeight}};
  sr_content->With<Image>().tint = Color::Black;
  text_content = &sr_content->content->Add<Text>();
  // The text grows upwards, so that its end stays visible.
  text_content->place = {{0, 0}, {1, 1}, {0, 0}, {kMargin, 0}, {-2 * kMargin, 0}};
  text_content->size = kLineSize;
  text_content->alignment = Anchor::BottomLeft;
  text_content->wraps = true;
  text_content->With<FitToContent>().width = false;

  input = &canvas.Child<InputField>("input");
  // The window's lower edge lies at 0.3 * 640 = 192 units. The field fills 192 to 222, and the
  // list above gives up the same 30 units.
  input->place = {{0, kLowerEdge}, {1, kLowerEdge}, {0, 0}, {0, 0}, {0, kFieldHeight}};
  input->With<Image>().tint = Color::Black;
  input->placeholder->text = ">";
  input->placeholder->size = input->shownText->size = kFieldSize;
  input->OnEditEnded.Add(this, &ConsoleWindow::ProcessInput);
  text_pageCount = &input->Child<Text>("pageamount");
  text_pageCount->place = Place::Fill({.right = kMargin});
  text_pageCount->size = kFieldSize;
  text_pageCount->color = kFaint;
  text_pageCount->alignment = Anchor::Right;
}

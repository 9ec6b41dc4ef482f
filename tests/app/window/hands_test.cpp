// What keyboard, mouse, gamepads and touch screens send to the window, and what the game makes of it.
#include <SDL.h>

#include "content/pieces.h"
#include "engine/input/input.h"
#include "engine/scene/application.h"
#include "engine/window/window.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "tests/support/virtual_display.h"
#include "tests/support/virtual_gamepad.h"
#include "tests/support/world_test.h"

// Empty means that there is no touch device at all. The value outlives a test, so a test that sets
// it must reset it at its end.
static std::optional<SDL_TouchDeviceType> touchDevice;

// These replace SDL's functions to simulate a device that reports touches.
int SDL_GetNumTouchDevices() {
  return touchDevice.has_value();
}
SDL_TouchID SDL_GetTouchDevice(int) {
  // Any ID will do, because the function below ignores it and answers from touchDevice alone.
  return 0;
}
SDL_TouchDeviceType SDL_GetTouchDeviceType(SDL_TouchID) {
  return touchDevice.value_or(SDL_TOUCH_DEVICE_INVALID);
}

// Room for a single event, which is handed out before anything in SDL's own queue.
static std::optional<SDL_Event> given;

// Replaces SDL's function, because newer versions crash if a program itself adds typed text to the events.
int SDL_PollEvent(SDL_Event* event) {
  // The exchange empties the slot, so the same event is never delivered twice and the next call
  // goes on to the queue.
  if (given) return *event = *std::exchange(given, {}), 1;
  SDL_PumpEvents();
  // SDL_PeepEvents returns -1 on an error, which the comparison turns into "no event". It doesn't
  // collect new events itself, hence the pump before it.
  return SDL_PeepEvents(event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0;
}

static bool waitsForScreen = false;

// Replaces SDL's function, because virtual displays never let the game wait.
int SDL_GL_SetSwapInterval(int interval) {
  // Any interval but 0 counts as waiting, including the -1 that SDL uses for adaptive
  // synchronisation.
  waitsForScreen = interval != 0;
  return 0;
}

namespace {

using Controls = CrossPlatformInputManager;

constexpr int kWidth = 640, kHeight = 360;

// Each helper fills in one SDL event and passes it to Do, which plays a frame with it. After a
// helper returns, the game has therefore already reacted, and tests can check the result at once.
class HandsTest : public WorldTest {
 protected:
  // The first frame takes what piled up while the window and the gamepad were created, so a test
  // begins with an empty queue.
  HandsTest() : window(Window::Open({kWidth, kHeight})), screen(Pieces::NewScreen("Screen")) { Next(); }

  // Events are taken before the frame is played, so this same frame already sees what they
  // changed.
  void Next() {
    window->TakeEvents();
    PlayFrame();
  }
  void Do(const SDL_Event& event) {
    given = event;
    Next();
  }
  void Window(Uint8 what) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    Do(event);
  }
  // Takes a position counted from the bottom, like ScreenRect, while SDL counts from the top: a y
  // of 100 is sent as 360 - 100 = 260. The movement to the right is independent of the position,
  // so repeated calls for one place can still report movement.
  void Move(Vec2 pixel, int right = 0) {
    SDL_Event event{.type = SDL_MOUSEMOTION};
    event.motion.x = static_cast<int>(pixel.x), event.motion.y = kHeight - static_cast<int>(pixel.y);
    event.motion.xrel = right;
    Do(event);
  }
  // The pointer has to move first, because PressMouse sends no position. Pressing and releasing
  // happen in separate frames.
  void Click(const Widget& widget) {
    Move(widget.ScreenRect().Centre());
    for (const Uint8 state : {SDL_PRESSED, SDL_RELEASED}) PressMouse(state);
  }
  void PressMouse(Uint8 state) {
    SDL_Event event{.type = state ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP};
    event.button.button = SDL_BUTTON_LEFT, event.button.state = state;
    Do(event);
  }
  void Touch(const Widget& widget) {
    for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP}) PressFinger(type, widget);
    Next();
  }
  void PressFinger(Uint32 type, const Widget& widget) {
    // SDL gives the position of a finger as a fraction of the window, again from the top: the
    // pixel (320, 90) becomes (0.5, 0.25), and is sent as (0.5, 0.75).
    const Vec2 at = widget.ScreenRect().Centre() / Vec2(kWidth, kHeight);
    SDL_Event event{.type = type};
    // This finger ID doesn't fit into 32 bits. SDL's type has 64, so code that shortens it would
    // mix up fingers.
    event.tfinger.fingerId = 7'000'000'000, event.tfinger.x = at.x, event.tfinger.y = 1 - at.y;
    Do(event);
  }
  // Only the place of the key is filled in, not the letter on it. Tests that need the letter build
  // their own event.
  void PressKey(SDL_Scancode code, Uint8 state = SDL_PRESSED) {
    SDL_Event event{.type = state ? SDL_KEYDOWN : SDL_KEYUP};
    event.key.keysym.scancode = code, event.key.state = state;
    Do(event);
  }
  // The event carries the ID of the fixture's gamepad. Other gamepads are used through their own
  // Press and Push, followed by Next.
  void PressButton(SDL_GameControllerButton button, Uint8 state = SDL_PRESSED) {
    SDL_Event event{.type = state ? SDL_CONTROLLERBUTTONDOWN : SDL_CONTROLLERBUTTONUP};
    event.cbutton.which = gamepad.Id();
    event.cbutton.button = static_cast<Uint8>(button), event.cbutton.state = state;
    Do(event);
  }
  // Sticks range from -32768 to 32767, where negative values of a Y axis mean up. Triggers start
  // at 0.
  void PushAxis(SDL_GameControllerAxis axis, Sint16 value) {
    SDL_Event event{.type = SDL_CONTROLLERAXISMOTION};
    event.caxis.which = gamepad.Id();
    event.caxis.axis = static_cast<Uint8>(axis), event.caxis.value = value;
    Do(event);
  }
  void Type(const char* text) {
    SDL_Event event{.type = SDL_TEXTINPUT};
    // The event holds the text in an array of fixed size, so longer text would be cut off.
    std::snprintf(event.text.text, sizeof event.text.text, "%s", text);
    Do(event);
  }

  // Members are created in this order and destroyed in reverse, so the display exists for as long
  // as the window does.
  VirtualDisplay display;
  // The colons are needed because the method Window hides the class of that name here. It is a
  // pointer so that a test can close the window and open another.
  std::unique_ptr<::Window> window;
  VirtualGamepad gamepad;
  SceneObject& screen;
};

TEST_F(HandsTest, MouseTouchesAndKeysReachTheRightWidgets) {
  Button& button = Pieces::TextButton(screen, "Play", {Anchor::TopRight, {-60, -60}, {400, 120}}, "Play");
  int clicks = 0;
  button.OnClick.Add([&] { ++clicks; });
  Click(button);
  EXPECT_EQ(clicks, 1);
  Touch(button);
  EXPECT_EQ(clicks, 2);

  InputField& field = Child<InputField>(screen, "Name");
  field.place = {Anchor::BottomLeft, {60, 60}, {600, 90}};
  Click(field);
  Next();
  Type("Жук");
  PressKey(SDL_SCANCODE_BACKSPACE);
  Next();
  // Each of these letters takes two bytes. Backspace must remove both, leaving four of the six
  // bytes and no broken letter.
  EXPECT_EQ(field.text, "Жу");
}

TEST_F(HandsTest, ATouchpadIsNoTouchScreen) {
  Button& button = Pieces::TextButton(screen, "Play", {Anchor::TopRight, {-60, -60}, {400, 120}}, "Play");
  int clicks = 0;
  button.OnClick.Add([&] { ++clicks; });
  EXPECT_FALSE(window->HasTouchScreen());
  // This is how SDL describes a touchpad, whose fingers move a pointer instead of touching what is
  // on the screen.
  touchDevice = SDL_TOUCH_DEVICE_INDIRECT_RELATIVE;
  EXPECT_FALSE(window->HasTouchScreen());
  Touch(button);
  EXPECT_EQ(clicks, 0);
  touchDevice = SDL_TOUCH_DEVICE_DIRECT;
  EXPECT_TRUE(window->HasTouchScreen());
  Touch(button);
  EXPECT_EQ(clicks, 1);
  touchDevice.reset();
}

TEST_F(HandsTest, HintsShowTheLettersOfThePlayersKeyboard) {
  // The key is the same each time. French keyboards have a Z there. Russian and Hebrew ones have
  // no Latin letter on it in their basic layout, and the hint falls back to W.
  const std::pair<std::string, std::string> letters[] = {{"us", "W"}, {"fr", "Z"}, {"ru", "W"}, {"il", "W"}};
  for (const auto& [keyboard, letter] : letters) {
    // Without the new layout the checks would be meaningless, so a failure ends the test.
    ASSERT_EQ(std::system(("setxkbmap " + keyboard).c_str()), 0);
    Next();
    EXPECT_EQ(Input::LetterOn(Key::W), letter) << keyboard;
  }
}

TEST_F(HandsTest, TheEndOfTypedTextStaysVisible) {
  InputField& field = Child<InputField>(screen, "Name");
  field.place = {Anchor::BottomLeft, {60, 60}, {600, 90}};
  const auto caretAt = [&](const std::string& text) {  // 0: at the field's left edge; 1: at its right edge
    field.text = text;
    Next();
    const Rect rect = field.ScreenRect();
    const auto picture = window->Picture();
    // The picture's rows start at the top, but the field's position is counted from the bottom.
    const int row = picture->Height() - static_cast<int>(rect.Centre().y);
    // Skips the field's frame, which is orange like the caret.
    for (float x = rect.x + 3; x < rect.Max().x - 3; ++x) {
      const std::uint8_t* pixel = &picture->Pixels()[(row * picture->Width() + static_cast<int>(x)) * 4];
      // Orange has much red and little blue: with 60 blue, anything above 180 red counts. White
      // and grey never do, so letters in those colours aren't taken for the caret.
      if (pixel[0] > 2 * pixel[2] + 60) return (x - rect.x) / rect.width;
    }
    // Lies below every allowed range, so a missing caret fails the test.
    return -1.0f;
  };
  Click(field);
  struct Case {
    const char* letters;
    int times;
    float from, to;
  };
  // Short text leaves the caret near the side where the text starts, and long text must scroll to
  // keep it in view. Arabic letters run to the left, so their end is at the left edge. Arabic
  // digits run to the right, even in Arabic text, so their end is at the right edge.
  for (const auto& [letters, times, from, to] : {Case{"Rook", 1, 0.05f, 0.5f},
                                                 {"Rook", 30, 0.9f, 1},
                                                 {"\u0633\u0644\u0645", 1, 0.5f, 0.95f},
                                                 {"\u0633\u0644\u0645", 60, 0, 0.1f},
                                                 {"\u0661\u0662", 60, 0.9f, 1}}) {
    std::string text;
    for (int i = 0; i < times; ++i) text += letters;
    const float caret = caretAt(text);
    EXPECT_GE(caret, from) << text;
    EXPECT_LE(caret, to) << text;
  }
}

TEST_F(HandsTest, PastingWorksOnAnyKeyboard) {
  InputField& field = Child<InputField>(screen, "Name");
  field.place = {Anchor::BottomLeft, {60, 60}, {600, 90}};
  Click(field);
  Next();
  ::Window::Copy("Rook");
  // What the V key gives on Latin, Arabic and Russian keyboards. For the latter two, the letter
  // also arrives as typed text although Ctrl is held, and must not be added to what was pasted.
  for (const auto& [letter, text] : {std::pair{0x76, ""}, {0x631, "\u0631"}, {0x43C, "\u043C"}}) {
    field.text.clear();
    SDL_Event event{.type = SDL_KEYDOWN};
    // Ctrl is never pressed as a key here: the event itself says that it is held.
    event.key.keysym = {SDL_SCANCODE_V, letter, KMOD_LCTRL, 0}, event.key.state = SDL_PRESSED;
    Do(event);
    Type(text);
    Next();
    EXPECT_EQ(field.text, "Rook") << letter;
  }
  // Once Ctrl is released, typed text must count again.
  PressKey(SDL_SCANCODE_LCTRL, SDL_RELEASED);
  Type("s");
  Next();
  EXPECT_EQ(field.text, "Rooks");
}

TEST_F(HandsTest, MinimisingTheWindowPausesAndClosingItQuits) {
  PressKey(SDL_SCANCODE_W);
  EXPECT_TRUE(Input::Held(Key::W));
  // No release of W is ever sent, so only the loss of the focus can have ended it.
  Window(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_FALSE(Input::Held(Key::W))
      << "the key must count as released, because another window receives its release";
  // Losing the focus alone doesn't pause: the window may still be visible.
  EXPECT_FALSE(Application::IsPaused());
  Window(SDL_WINDOWEVENT_MINIMIZED);
  EXPECT_TRUE(Application::IsPaused());
  Window(SDL_WINDOWEVENT_RESTORED);
  EXPECT_FALSE(Application::IsPaused());
  Do({.type = SDL_QUIT});
  EXPECT_TRUE(Application::HasQuit());
}

TEST_F(HandsTest, TheGameOnlyWaitsForTheScreenWhileItHasTheFocus) {
  // The old window is closed before the flag is set, so only the opening of the new one can clear
  // it.
  window.reset();
  waitsForScreen = true;  // SDL's default
  window = ::Window::Open({kWidth, kHeight});
  EXPECT_FALSE(waitsForScreen) << "the game would start slowly behind other windows";
  // The second visit shows that waiting is switched on again after it was switched off, and not
  // just once.
  for (int visit = 0; visit < 2; ++visit) {
    Window(SDL_WINDOWEVENT_FOCUS_GAINED);
    EXPECT_TRUE(waitsForScreen) << "the picture would tear";
    Window(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(waitsForScreen) << "the game would be slow while another window covers it";
  }
}

TEST_F(HandsTest, LosingTheFocusDoesntCountAsReleasing) {
  Button& button = Pieces::TextButton(screen, "Play", {Anchor::TopRight, {-60, -60}, {400, 120}}, "Play");
  auto& grenade = Child<TouchButton>(screen, "Grenade");
  grenade.Name = "AttackGrenade";
  grenade.place = {Anchor::BottomLeft, {60, 60}, {200, 200}};
  int clicks = 0;
  button.OnClick.Add([&] { ++clicks; });
  Move(button.ScreenRect().Centre());
  PressMouse(SDL_PRESSED);
  Window(SDL_WINDOWEVENT_FOCUS_LOST);
  // The release still arrives, but the press it belongs to has ended. It must not complete a
  // click.
  PressMouse(SDL_RELEASED);
  EXPECT_EQ(clicks, 0);
  Click(button);
  EXPECT_EQ(clicks, 1);

  Controls::SwitchTo(Controls::Source::Hardware);
  Input::HoldPointer(true);
  // The G key and the button on the screen both control AttackGrenade, and have to behave the
  // same.
  const std::vector<std::function<void(Uint8)>> ways{
      [&](Uint8 state) { PressKey(SDL_SCANCODE_G, state); },
      [&](Uint8 state) {
        // This movement comes after the focus was lost, and must not revive the ended press.
        if (!state) PressFinger(SDL_FINGERMOTION, grenade);  // fingers always move a little
        PressFinger(state ? SDL_FINGERDOWN : SDL_FINGERUP, grenade);
      }};
  for (const auto& press : ways) {
    press(SDL_PRESSED);
    EXPECT_TRUE(Controls::GetButton("AttackGrenade"));
    SDL_Event taken{.type = SDL_KEYUP};  // when a window loses the focus, the system releases its keys first
    taken.key.keysym.scancode = SDL_SCANCODE_G;
    // It waits in SDL's queue until the next frame, which is the one that also gets the loss of
    // the focus. No frame ever sees the release on its own.
    SDL_PushEvent(&taken);
    Window(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(Controls::GetButton("AttackGrenade"));
    EXPECT_FALSE(Controls::GetButtonUp("AttackGrenade"));
    press(SDL_RELEASED);
    EXPECT_FALSE(Controls::GetButtonUp("AttackGrenade"));
    // A complete press afterwards must work as usual: ignoring the earlier release must leave
    // nothing behind.
    press(SDL_PRESSED);
    press(SDL_RELEASED);
    EXPECT_TRUE(Controls::GetButtonUp("AttackGrenade"));
  }
}

TEST_F(HandsTest, ADisconnectedGamepadReleasesOnlyItsOwnButtons) {
  Controls::SwitchTo(Controls::Source::Hardware);
  Input::HoldPointer(true);
  // Together with the fixture's own, four gamepads are connected. Each of these has another role,
  // so the checks show whose input was lost.
  VirtualGamepad idle, runner, thrower;
  Next();
  PressKey(SDL_SCANCODE_R);
  thrower.Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
  runner.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 32767);
  runner.Push(SDL_CONTROLLER_AXIS_LEFTY, -32768);
  Next();
  const auto runsAndFires = [] { return Input::RawAxis("Vertical") == 1 && Controls::GetButton("Attack"); };
  EXPECT_TRUE(runsAndFires());
  // Less than 3% of the full range. It must not replace the full push of the other gamepad on the
  // same axis.
  idle.Push(SDL_CONTROLLER_AXIS_LEFTY, 900);  // sticks always move a little
  Next();
  EXPECT_TRUE(runsAndFires());
  idle.FallAsleep();
  Next();
  EXPECT_TRUE(runsAndFires());
  EXPECT_TRUE(Controls::GetButton("AttackGrenade"));
  thrower.FallAsleep();
  Next();
  EXPECT_TRUE(runsAndFires());
  EXPECT_FALSE(Controls::GetButton("AttackGrenade"));
  EXPECT_FALSE(Controls::GetButtonUp("AttackGrenade"))
      << "a gamepad that is switched off must not release the button: it would throw the grenade";
  runner.FallAsleep();
  Next();
  EXPECT_EQ(Input::RawAxis("Vertical"), 0);
  EXPECT_FALSE(Controls::GetButton("Attack"));
  EXPECT_TRUE(Controls::GetButton("Reload"))
      << "the key is still held, so the gamepad must not release the button";
}

TEST_F(HandsTest, AGamepadListedTwiceCountsOnce) {
  Input::HoldPointer(true);
  VirtualGamepad twin;
  Next();
  // Both gamepads report the same push, as one device with two entries would. If they were added
  // up, the axis would show more than it does for one.
  PushAxis(SDL_CONTROLLER_AXIS_LEFTX, 16000);
  const float once = Input::RawAxis("Horizontal");
  EXPECT_GT(once, 0);
  twin.Push(SDL_CONTROLLER_AXIS_LEFTX, 16000);
  Next();
  EXPECT_EQ(Input::RawAxis("Horizontal"), once);
  twin.FallAsleep();
  Next();
  // PushAxis would use the fixture's gamepad, so this event is built by hand. Its value is twice
  // as large as 16000, so it would be noticed if it counted.
  SDL_Event late{.type = SDL_CONTROLLERAXISMOTION};
  late.caxis.which = twin.Id(), late.caxis.axis = SDL_CONTROLLER_AXIS_LEFTX, late.caxis.value = 32767;
  Do(late);
  EXPECT_EQ(Input::RawAxis("Horizontal"), once)
      << "a late event of a removed gamepad must be ignored: nothing would ever end it";
}

TEST_F(HandsTest, GamepadsWorkInMenusAndMatches) {
  Button& button = Pieces::TextButton(screen, "Play", {Anchor::TopRight, {-60, -60}, {400, 120}}, "Play");
  int clicks = 0;
  button.OnClick.Add([&] { ++clicks; });
  // The pointer starts to the left of the middle, so that the stick has a way to go.
  Move(button.ScreenRect().Centre() - Vec2(60, 0));
  PushAxis(SDL_CONTROLLER_AXIS_RIGHTX, 32767);
  PushAxis(SDL_CONTROLLER_AXIS_RIGHTX, 1000);  // released
  const float pointed = Input::PointerPosition().x;
  EXPECT_GT(pointed, button.ScreenRect().Centre().x - 60);
  PressButton(SDL_CONTROLLER_BUTTON_A);
  PressButton(SDL_CONTROLLER_BUTTON_A, SDL_RELEASED);
  EXPECT_EQ(clicks, 1);
  // Pressing must not move the pointer, and neither must the 1000 that the stick still reports.
  EXPECT_EQ(Input::PointerPosition().x, pointed);

  // From here on the game holds the pointer, and the same button A no longer clicks: it counts as
  // the space bar.
  Input::HoldPointer(true);
  Next();
  PressButton(SDL_CONTROLLER_BUTTON_A);
  PushAxis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 30000);
  PushAxis(SDL_CONTROLLER_AXIS_LEFTY, -32768);
  EXPECT_TRUE(Input::Held(Key::Space));
  EXPECT_TRUE(Input::Held(Key::MouseLeft));
  EXPECT_EQ(Input::Axis("Vertical"), 1);
}

TEST_F(HandsTest, InputHeldWhileAPageOpensChoosesNothingThere) {
  Button& button = Pieces::TextButton(screen, "Leave", {Anchor::TopRight, {-60, -60}, {400, 120}}, "Leave");
  // Fifty frames are enough time for a held direction to have its effect, if it has one.
  const auto isReached = [&] {
    for (int frame = 0; frame < 50; ++frame) Next();
    return button.ScreenRect().Contains(Input::PointerPosition());
  };
  // 9000 is over a quarter of the full range, and must still count as released.
  const auto stick = [&](bool pushed) { PushAxis(SDL_CONTROLLER_AXIS_LEFTY, pushed ? -32768 : 9000); };
  const auto cross = [&](bool pressed) {
    PressButton(SDL_CONTROLLER_BUTTON_DPAD_UP, pressed ? SDL_PRESSED : SDL_RELEASED);
  };
  for (const auto& push : std::initializer_list<std::function<void(bool)>>{stick, cross}) {
    Input::HoldPointer(true);
    Next();
    push(true);
    Input::HoldPointer(false);
    Next();
    // Puts the pointer into the bottom left corner, away from the button. It isn't straight below
    // the button, so a push upwards must choose the widget and not merely glide up.
    Move({1, 1}, 1);
    EXPECT_FALSE(isReached());
    push(false);  // worn sticks don't return exactly to the middle
    push(true);
    EXPECT_TRUE(isReached());
    // Otherwise, the next way of pushing would begin with this one still held.
    push(false);
  }
}

TEST_F(HandsTest, TheMouseTurnsTheViewUnlessAMenuIsOpen) {
  Controls::SwitchTo(Controls::Source::Hardware);
  float turned = 0;
  Controls::updateTouchPad.Add([&](float right, float) { turned += right; });
  Child<TouchPad>(Child<Widget>(screen, "Controls").Owner(), "Look");
  Next(), Next();
  // The reported position stays the same in this test. Only the movement of 25 turns the view.
  Move({100, 100}, 25);
  EXPECT_EQ(turned, 25);
  Image& menu = Pieces::Panel(screen, "Menu", Place());
  Next(), Next();
  Move({100, 100}, 25);
  EXPECT_EQ(turned, 25);
  EXPECT_FALSE(Input::PointerIsHeld());
  menu.Owner().SetActive(false);
  Next();
  EXPECT_TRUE(Input::PointerIsHeld());

  Window(SDL_WINDOWEVENT_FOCUS_LOST);
  Move({100, 100}, 25);
  EXPECT_EQ(turned, 25) << "the player is using the mouse in another window";
  Window(SDL_WINDOWEVENT_FOCUS_GAINED);
  Move({100, 100}, 25);
  // 25 from before the menu and 25 from now: the movements made meanwhile are lost, not saved up.
  EXPECT_EQ(turned, 50);
}

}

// The game's window: the program runs with a virtual display and saves its picture.
#include <SDL.h>
#include <dlfcn.h>

#include "content/content.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/picture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/look.h"
#include "engine/window/text/atlas.h"
#include "engine/window/window.h"
#include "tests/support/test_folder.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

// Tests the window in two ways. Some tests start the finished program through the shell and judge
// its exit code, its error output or the screenshot it saves. Others open a Window in this process
// on a virtual display and call TakeEvents, PlayFrame and Show themselves. For these, two SDL
// functions are replaced, which refuse a context or count the frames shown and otherwise forward
// to the real ones.
static bool cardIsOld = false;

// Replaces SDL's function to simulate an old graphics card, which can't create a context. Software rendering
// can.
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
  // The comma discards the result of SDL_SetError, so the caller gets a null context and
  // SDL_GetError has a message.
  if (cardIsOld && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) return SDL_SetError("OpenGL 3.1 only"), nullptr;
  static const auto create =
      reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
  return create(window);
}

static int shownFrames = 0;

// Replaces SDL's function to count the frames that reach the screen.
void SDL_GL_SwapWindow(SDL_Window* window) {
  ++shownFrames;
  static const auto show =
      reinterpret_cast<decltype(&SDL_GL_SwapWindow)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
  show(window);
}

namespace {

constexpr Vec2 kSize{1280, 720};

// Graphics drivers keep some memory until the process ends. These aren't leaks of the game.
const std::string kGame = "ASAN_OPTIONS=detect_leaks=0 \"" GAME_PROGRAM "\"";

class WindowTest : public WorldTest {
 protected:
  std::string File(const std::string& name) const { return (folder_ / name).string(); }
  // std::system returns a wait status, not the exit code. On Linux, for example, a program that
  // ends with 2 gives 512, from which the macro extracts the 2.
  static int ExitCode(const std::string& command) { return WEXITSTATUS(std::system(command.c_str())); }

  std::shared_ptr<Texture> PictureOf(const std::string& scene) const {
    const std::string options = " --size 1280x720 --after 0.2 --show " + scene;
    const std::string files = " --data " + File("player") + " --screenshot " + File("seen.png");
    const VirtualDisplay display;
    EXPECT_EQ(ExitCode(kGame + options + files), 0);
    return Texture::FromPng(Files::Read(File("seen.png")).value_or(""), "seen.png");
  }

 private:
  const TestFolder folder_;
};

// The origin is at the bottom left, as for rectangles.
Color ColorAt(const Texture& picture, int x, int y) {
  // The rows are stored from top to bottom, so y is turned round: in a picture 720 pixels high, y
  // = 0 is row 719. Each pixel has four bytes.
  const int place = ((picture.Height() - 1 - y) * picture.Width() + x) * 4;
  const auto part = [&](int offset) { return static_cast<float>(picture.Pixels()[place + offset]) / 255; };
  return {part(0), part(1), part(2), 1};
}

// True for the button's colour, even if slightly shaded.
bool IsAccent(const Color& color) {
  const Color& accent = Look::kAccent;
  // The channel that differs most decides. The limit of 0.05 allows a difference of 12 steps out
  // of 255.
  return std::max({std::abs(color.r - accent.r), std::abs(color.g - accent.g),
                   std::abs(color.b - accent.b)}) < 0.05f;
}

// Returns the first pixel in this direction that doesn't have the button's colour.
Vec2 EdgeFrom(const Texture& picture, Vec2 from, Vec2 step) {
  // Whole coordinates make each step land on exactly one pixel. If the first pixel already has
  // another colour, the result is the starting point itself.
  Vec2 at = glm::floor(from);
  while (IsAccent(ColorAt(picture, static_cast<int>(at.x), static_cast<int>(at.y)))) at += step;
  return at;
}

TEST_F(WindowTest, ButtonsAreDrawnExactlyWhereTheyCanBePressed) {
  const auto picture = PictureOf("Widgets");
  ASSERT_TRUE(picture);
  ASSERT_EQ(Vec2(picture->Width(), picture->Height()), kSize);

  // The picture came from another process. The same scene is now built here at the same size, to
  // learn where the button can be pressed.
  Screen::SetSize(kSize);
  RegisterContent();
  Scenes::Load("Widgets");
  PlayFrame();
  const Rect rect = ScreenRectOf(*FindByName("btnAccent"));
  const Vec2 corner = rect.Size() / 4.0f;  // away from the label
  const Vec2 low = rect.Min() + corner, high = rect.Max() - corner;
  // The search ends on the first pixel outside. To the left and below, the button therefore begins
  // one pixel further on, hence the + 1. To the right and above, that pixel is itself the
  // rectangle's upper limit.
  EXPECT_NEAR(EdgeFrom(*picture, low, {-1, 0}).x + 1, rect.x, 1);
  EXPECT_NEAR(EdgeFrom(*picture, high, {1, 0}).x, rect.Max().x, 1);
  EXPECT_NEAR(EdgeFrom(*picture, low, {0, -1}).y + 1, rect.y, 2);  // the button's rim is lighter
  EXPECT_NEAR(EdgeFrom(*picture, high, {0, 1}).y, rect.Max().y, 2);
}

TEST_F(WindowTest, AGamepadKeepsTheScreenAwake) {
  const VirtualDisplay display;
  const auto window = Window::Open(kSize);
  window->TakeEvents();
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  SDL_Event press{.type = SDL_CONTROLLERBUTTONDOWN};
  SDL_PushEvent(&press);
  // The second round has no new event, so the screen must stay awake for longer than the frame of
  // the press.
  for (int frame = 0; frame < 2; ++frame) {
    window->TakeEvents();
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
  }
}

TEST_F(WindowTest, AFullAtlasIsClearedInTheNextFrame) {
  // Two pictures of this size don't fit on one layer, so each reservation uses up a whole one.
  constexpr int kWhole = Atlas::kSide - 8;
  const VirtualDisplay display;
  const auto window = Window::Open(kSize);
  Atlas atlas;
  for (int layer = 0; layer < Atlas::kMostLayers; ++layer) EXPECT_TRUE(atlas.Reserve(kWhole, kWhole));
  EXPECT_FALSE(atlas.Reserve(kWhole, kWhole));
  const int version = atlas.Version();
  atlas.BeginFrame();
  EXPECT_NE(atlas.Version(), version);
  EXPECT_TRUE(atlas.Reserve(kWhole, kWhole));
}

TEST_F(WindowTest, TheProcessorDrawsIfTheGraphicsCardIsTooOld) {
  unsetenv("LIBGL_ALWAYS_SOFTWARE");  // some machines set it for all programs
  const VirtualDisplay display;
  cardIsOld = true;
  const auto window = Window::Open(kSize);
  window->TakeEvents();
  PlayFrame();
  // The replaced function only creates a context while the variable is set. A picture with the
  // ground's colour thus shows that a second attempt was made with it.
  EXPECT_NEAR(ColorAt(*window->Picture(), 9, 9).b, Look::kGround.b, 0.01);
  EXPECT_FALSE(std::getenv("LIBGL_ALWAYS_SOFTWARE"))
      << "the setting must not affect programs that the game starts";
}

TEST_F(WindowTest, EachFrameAppearsOnceAndBeforeTheGameIsBusy) {
  const VirtualDisplay display;
  const auto window = Window::Open(kSize);
  int whenBusy = 0;
  // The scene's builder notes how many frames had been shown at the moment it ran.
  Scenes::Register("Busy", [&] { whenBusy = shownFrames; });
  const auto play = [&] {
    window->TakeEvents();
    PlayFrame();
    window->Show();
  };
  play();
  Scenes::Load("Busy");
  play();
  // The counts in this test fit a window that swaps a finished frame at the start of the next
  // round, or in Rest. The first round then swaps nothing, and the second swaps frame one before
  // the scene is built. Rest swaps frame two, and two more rounds add just one swap.
  EXPECT_EQ(whenBusy, 1) << "a loading screen must be visible while the game loads";
  window->Rest(1);
  EXPECT_EQ(shownFrames, 2) << "a complete frame must not wait for the next one";
  play();
  play();
  EXPECT_EQ(shownFrames, 3);
  Scenes::Register("Page", KeepPicture);
  Scenes::Load("Page");
  for (int frame = 0; frame < 3; ++frame) play();
  EXPECT_EQ(shownFrames, 4) << "a page that has just opened must not appear before it is complete";
  play();
  KeepPicture();
  SDL_Event resized{.type = SDL_WINDOWEVENT};
  resized.window.event = SDL_WINDOWEVENT_SIZE_CHANGED;
  SDL_PushEvent(&resized);
  for (int frame = 0; frame < 2; ++frame) play();
  EXPECT_EQ(shownFrames, 7) << "the picture that is kept no longer fits the window";
}

TEST_F(WindowTest, FatalProblemsAreReportedAndSetTheExitCode) {
  struct Case {
    std::string options;
    int end;
    std::string told;
  };
  // The game waits for the longer of the two times. A busy machine needs longer to notice that the server
  // doesn't answer.
  const std::string played = " --headless --seconds 2 --data ", silent = " --server 127.0.0.1:9 --seconds 8";
  // An empty text is found in any output, so those cases only check the exit code. /dev/null isn't
  // a folder, so nothing can be created below it, whatever rights the user has.
  for (const auto& [options, end, told] :
       {Case{" --help", 0, ""},
        {" --nonsense", 2, "--nonsense"},
        {played + File("player"), 0, ""},
        {played + File("player") + silent, 1, "127.0.0.1:9 doesn't answer"},
        {played + File("player") + " --show Menu/Hom --seconds 20", 1, "Hom"},
        {played + "/dev/null/player", 1, "Nothing can be saved in /dev/null/player"},
        {played + "/dev/null/player" + silent, 1, "can't be written"}}) {
    EXPECT_EQ(ExitCode(kGame + options + " 2> " + File("told")), end) << options;
    EXPECT_THAT(Files::Read(File("told")).value_or(""), testing::HasSubstr(told));
  }
}

TEST_F(WindowTest, WithoutADisplayOneLineSaysWhatToDo) {
  const std::string options = " --seconds 0 --data " + File("player"), told = " 2> " + File("told");
  // env removes both variables for this command only. It also accepts the assignment with which
  // kGame begins.
  const std::string game = "env -u DISPLAY -u WAYLAND_DISPLAY " + kGame + options;
  EXPECT_EQ(ExitCode(game + told), 1);
  EXPECT_THAT(Files::Read(File("told")).value_or(""), testing::HasSubstr("--headless"));
  // The same command succeeds with --headless, so the missing display was the only obstacle
  // before.
  EXPECT_EQ(ExitCode(game + " --headless" + told), 0);
}

}

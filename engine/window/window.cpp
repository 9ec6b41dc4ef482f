#include "engine/window/window.h"

#include <SDL.h>

#include <thread>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/picture/quality.h"
#include "engine/picture/screen.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/look.h"
#include "engine/window/input/input_devices.h"
#include "engine/window/sound/sound_device.h"
#include "engine/window/widgets/canvas_painter.h"
#include "engine/window/world/world_painter.h"

namespace {

constexpr float kLongestLack = 0.25f;  // seconds until a page appears even if it lacks some pictures
constexpr double kReserve = 0.002;  // seconds by which calculating a frame may take longer than the last one

// F11, or Alt with Return.
bool SwitchesFullScreen(const SDL_Event& event) {
  if (event.type != SDL_KEYDOWN || event.key.repeat != 0) return false;
  const SDL_Keysym& key = event.key.keysym;
  return key.scancode == SDL_SCANCODE_F11 || (key.scancode == SDL_SCANCODE_RETURN && (key.mod & KMOD_ALT));
}

[[noreturn]] void Fail(const std::string& what) {
  throw std::runtime_error(what + " (" + SDL_GetError() +
                           "). Start with --headless to run without a window.");
}

class SdlWindow : public Window {
 public:
  explicit SdlWindow(Vec2 size);
  ~SdlWindow() override;

  void FillSmallScreen() override;
  void TakeEvents() override;
  void Show() override;
  void Rest(double seconds) override;
  bool HasTouchScreen() const override { return InputDevices::HasTouchScreen(); }
  GraphicsCard Card() const override;
  std::shared_ptr<Texture> Picture() const override;

 private:
  void OpenWindow(Vec2 size);
  void OpenContext(Vec2 size);
  void OpenWithoutCard(Vec2 size);
  void TakeWindowEvent(const SDL_WindowEvent& event);
  static void WaitForScreen(bool wait);
  void SwitchFullScreen();
  void TakeSize();
  void KeepAwake();
  void Draw();
  void WaitForPictures();
  bool WaitForDrawn(double seconds);
  void ShowDrawn();
  static void Read(const Rect& rectangle, Texture& into);

  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
  std::unique_ptr<CanvasPainter> canvases_;
  std::unique_ptr<InputDevices> devices_;
  Vec2 pixels_{0};
  bool minimised_ = false, keptAwake_ = true;  // initial state of SDL
  bool isKept_ = false;                        // this frame isn't shown: the last one stays on the screen
  bool isDamaged_ = false;                     // the picture on the screen: it must be drawn again
  bool wasMaximised_ = false;                  // before it switched to full screen
  GLsync drawn_ = nullptr;    // tells when the last frame is complete; null: it has been shown
  double waited_ = 0;         // seconds that the game has waited for it
  float lackedPictures_ = 0;  // seconds for which an opening page has lacked some pictures
};

SdlWindow* current = nullptr;

SdlWindow::SdlWindow(Vec2 size) {
  OpenWindow(size);
  OpenContext(size);
  canvases_ = std::make_unique<CanvasPainter>();
  devices_ = std::make_unique<InputDevices>();
  StartWorldPainter();
  StartSoundDevice();
  TakeSize();
  SetScreenReader(Read);
  Text::SetMeasure(MeasureText);
  current = this;
  static const bool joined = [] {
    Frame::At(Phase::Culling, [] {  // the last moment before the game may load a scene, which takes long
      if (current) current->ShowDrawn();
    });
    Frame::At(Phase::Drawing, [] {
      if (current) current->Draw();
    });
    return true;
  }();
  (void)joined;
}

void SdlWindow::OpenWindow(Vec2 size) {
  SDL_SetMainReady();
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // the program handles signals itself
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // touches aren't reported as a mouse
  // A click that brings the window to the front also counts.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Without this, SDL would open an invisible window if there is no display. The environment variable
  // SDL_VIDEODRIVER takes precedence.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, SDL_getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11");
  if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) Fail("There is no display");
  const std::pair<SDL_GLattr, int> wishes[] = {
      {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
      {SDL_GL_CONTEXT_MINOR_VERSION, 3},
      {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE},
      {SDL_GL_DOUBLEBUFFER, 1},
      {SDL_GL_DEPTH_SIZE, 24},
  };
  for (const auto& [name, value] : wishes) SDL_GL_SetAttribute(name, value);
  constexpr Uint32 kKind = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  window_ = SDL_CreateWindow(Application::Name().c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             static_cast<int>(size.x), static_cast<int>(size.y), kKind);
  if (!window_) Fail("The display can't open a window for OpenGL");
}

void SdlWindow::OpenContext(Vec2 size) {
  context_ = SDL_GL_CreateContext(window_);
  if (!context_) OpenWithoutCard(size);
  if (!context_) Fail("The graphics driver lacks OpenGL 3.3");
  WaitForScreen(false);  // until the window has the focus: it may open behind others
  if (Gpu::IsProcessor()) Quality::Shared().graphicsMemory = 0;
}

// Most single-board computers and old laptops have graphics cards that only support OpenGL 3.1 or older.
// Their drivers can draw with the processor instead if an environment variable says so. They only check it
// when they first connect to the display, so this opens the window again.
void SdlWindow::OpenWithoutCard(Vec2 size) {
  constexpr const char* kWish = "LIBGL_ALWAYS_SOFTWARE";
  if (std::getenv(kWish)) return;  // in that case, the card isn't the problem
  Log::Warning(std::string("The graphics card lacks OpenGL 3.3 (") + SDL_GetError() +
               "). The processor draws instead, which is slow.");
  SDL_DestroyWindow(window_);
  SDL_Quit();
  setenv(kWish, "1", true);
  OpenWindow(size);
  context_ = SDL_GL_CreateContext(window_);
  unsetenv(kWish);  // programs that the game starts later, such as a browser, can use the card
}

GraphicsCard SdlWindow::Card() const {
  const auto told = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
  return {told(GL_RENDERER), told(GL_VENDOR), told(GL_VERSION), Gpu::IsProcessor()};
}

SdlWindow::~SdlWindow() {
  current = nullptr;
  SetScreenReader({});
  Text::SetMeasure({});
  EndSoundDevice();
  EndWorldPainter();
  devices_.reset();
  canvases_.reset();
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_Quit();
}

// The window's title and the desktop's bars need space, too. Only the desktop knows how much they leave.
void SdlWindow::FillSmallScreen() {
  constexpr int kBars = 100;  // pixels that these need at most
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  SDL_Rect screen;
  if (SDL_GetDisplayBounds(0, &screen) != 0) return;
  if (width > screen.w || height + kBars > screen.h) SDL_MaximizeWindow(window_);
}

void SdlWindow::TakeEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_QUIT) {
      Application::Quit();
    } else if (event.type == SDL_WINDOWEVENT) {
      TakeWindowEvent(event.window);
    } else if (SwitchesFullScreen(event)) {
      SwitchFullScreen();
    } else {
      devices_->Take(event);
    }
  }
  devices_->EachFrame();
  KeepAwake();
}

// Desktops don't notice the use of gamepads. Without this, the screen would turn off in the middle of a
// match.
void SdlWindow::KeepAwake() {
  if (keptAwake_ == (Screen::KeptAwake() || devices_->IsGamepadInUse())) return;
  keptAwake_ = !keptAwake_;
  keptAwake_ ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void SdlWindow::TakeWindowEvent(const SDL_WindowEvent& event) {
  if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) TakeSize();
  if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED || event.event == SDL_WINDOWEVENT_EXPOSED)
    isDamaged_ = true;
  if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
    Input::Return();
    WaitForScreen(true);
  }
  if (event.event == SDL_WINDOWEVENT_FOCUS_LOST) {
    devices_->TakeAway();
    WaitForScreen(false);
  }
  const bool hidden = event.event == SDL_WINDOWEVENT_MINIMIZED || event.event == SDL_WINDOWEVENT_HIDDEN;
  const bool back = event.event == SDL_WINDOWEVENT_RESTORED || event.event == SDL_WINDOWEVENT_SHOWN;
  if (hidden || back) Application::SetPaused(minimised_ = hidden);
}

// Waiting prevents torn pictures. But some desktops take only one picture per second from a covered window.
// If the game waited for that, it would be just as slow, and so would the bots that it controls for others.
void SdlWindow::WaitForScreen(bool wait) {
  SDL_GL_SetSwapInterval(wait ? 1 : 0);
}

void SdlWindow::SwitchFullScreen() {
  const Uint32 state = SDL_GetWindowFlags(window_);
  const bool isFull = state & SDL_WINDOW_FULLSCREEN_DESKTOP;
  if (!isFull) wasMaximised_ = state & SDL_WINDOW_MAXIMIZED;
  if (SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) != 0)
    Log::Warning(std::string("Can't switch full screen on or off: ") + SDL_GetError());
  if (isFull && wasMaximised_) SDL_MaximizeWindow(window_);  // Openbox doesn't restore this itself
}

void SdlWindow::TakeSize() {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  const Vec2 window{width, height};
  SDL_GL_GetDrawableSize(window_, &width, &height);
  pixels_ = {width, height};
  Screen::SetSize(pixels_);
  devices_->SetScreen(window, pixels_);
}

// Draws the world, and the canvases on top of it. Also does so while the last frame stays on the screen: this
// prepares the pictures that the next one needs.
void SdlWindow::Draw() {
  PlaySounds();
  if (minimised_) return;
  Gpu::BeginCount();
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, static_cast<int>(pixels_.x), static_cast<int>(pixels_.y));
  glClearColor(Look::kGround.r, Look::kGround.g, Look::kGround.b, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  {
    const Physics::BetweenSteps falling;
    PaintWorld(pixels_);
  }
  canvases_->Paint(pixels_);
  WaitForPictures();
  const bool isDamaged = std::exchange(isDamaged_, false);
  isKept_ = IsPictureKept() && !isDamaged;
}

// A frame draws only some of the pictures that are needed for the first time. When a page opens, the last
// frame stays until all are ready, so that they don't appear one by one. Otherwise, the game mustn't stand
// still.
void SdlWindow::WaitForPictures() {
  const bool waits = IsPictureKept() && canvases_->LacksPictures();
  lackedPictures_ = waits ? lackedPictures_ + Time::SeenFrameTime() : 0;
  if (waits && lackedPictures_ < kLongestLack) KeepPicture();
}

// Without a graphics card, other threads still draw this frame. Meanwhile, the game rests. If it is late, it
// already calculates the next one.
void SdlWindow::Show() {
  if (minimised_ || isKept_) return;
  if (!Gpu::IsProcessor()) return SDL_GL_SwapWindow(window_);
  drawn_ = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  glFlush();
}

// If the frame isn't complete when the next one is due, the game would have to wait for it after calculating
// the next one. It waits here instead, because the next frame then follows the player's latest input.
void SdlWindow::Rest(double seconds) {
  const double end = Clock::Shared().RealSeconds() + seconds;
  const double spare = std::exchange(waited_, 0) - kReserve;
  if (drawn_ && WaitForDrawn(std::max(seconds, spare))) ShowDrawn();
  std::this_thread::sleep_for(std::chrono::duration<double>(end - Clock::Shared().RealSeconds()));
}

// Returns false if it takes longer.
bool SdlWindow::WaitForDrawn(double seconds) {
  const double start = Clock::Shared().RealSeconds();
  const GLenum result = glClientWaitSync(drawn_, 0, static_cast<GLuint64>(seconds * 1e9));
  waited_ += Clock::Shared().RealSeconds() - start;
  return result != GL_TIMEOUT_EXPIRED;
}

void SdlWindow::ShowDrawn() {
  if (!drawn_) return;
  WaitForDrawn(1);  // SDL would wait, too, but this measures it
  glDeleteSync(std::exchange(drawn_, nullptr));
  if (!minimised_) SDL_GL_SwapWindow(window_);
}

std::shared_ptr<Texture> SdlWindow::Picture() const {
  return ReadScreen({0, 0, pixels_.x, pixels_.y});
}

// OpenGL returns the lowest row first.
void SdlWindow::Read(const Rect& rectangle, Texture& into) {
  const int width = into.Width(), height = into.Height();
  std::vector<std::uint8_t> rows(into.Pixels().size());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(static_cast<int>(rectangle.x), static_cast<int>(rectangle.y), width, height, GL_RGBA,
               GL_UNSIGNED_BYTE, rows.data());
  const std::size_t row = static_cast<std::size_t>(width) * 4;
  for (int y = 0; y < height; ++y) {
    const auto from =
        rows.begin() + static_cast<std::ptrdiff_t>(row * static_cast<std::size_t>(height - 1 - y));
    std::copy_n(from, row,
                into.Pixels().begin() + static_cast<std::ptrdiff_t>(row * static_cast<std::size_t>(y)));
  }
  for (std::size_t i = 3; i < into.Pixels().size(); i += 4) into.Pixels()[i] = 255;
}

}

void Window::Copy(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0) Log::Warning(std::string("Can't copy: ") + SDL_GetError());
}

std::unique_ptr<Window> Window::Open(Vec2 size) {
  return std::make_unique<SdlWindow>(size);
}

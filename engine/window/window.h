// The window. It passes the player's input to the engine, and shows each frame.
//
//   const auto window = Window::Open({1280, 720});
//   while (!Application::HasQuit()) {
//     window->TakeEvents();
//     Frame::Run(seconds);                         // also draws
//     window->Show();
//     window->Rest(rest);                          // until the next frame is due
//   }
#pragma once

#include "engine/base/math.h"
#include "engine/storage/picture.h"

struct GraphicsCard {
  std::string name, vendor, version;  // as reported by its driver
  bool isProcessor = false;           // there is no card, so the processor draws
};

class Window {
 public:
  // Throws a std::runtime_error with a one-line explanation if there is no display or its driver is too old.
  static std::unique_ptr<Window> Open(Vec2 size);
  virtual ~Window() = default;

  // Maximises the window if it is too large for the screen and the desktop's bars.
  virtual void FillSmallScreen() = 0;
  virtual void TakeEvents() = 0;  // closing the window quits the game, minimising it pauses the game
  virtual void Show() = 0;        // without a graphics card, the frame may only appear during the next one
  // Sleeps, and shows the frame as soon as it is complete. Without a graphics card, this may take longer.
  virtual void Rest(double seconds) = 0;
  virtual bool HasTouchScreen() const = 0;
  virtual GraphicsCard Card() const = 0;
  virtual std::shared_ptr<Texture> Picture() const = 0;  // of the last drawn frame
  static void Copy(const std::string& text);             // to the clipboard
};

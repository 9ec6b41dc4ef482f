// The window: opens, feeds what the player's hands do to the input, and shows each frame.
//
//   const auto window = Window::Open({1280, 720});
//   while (!Application::HasQuit()) {
//     window->TakeEvents();
//     Frame::Run(seconds);                         // draws in its turn
//     window->Show();
//   }
#pragma once

#include "engine/base/math.h"
#include "engine/storage/picture.h"

struct GraphicsCard {
  std::string name, vendor, version;  // as its driver tells them
  bool isProcessor = false;           // there is none: the processor draws
};

class Window {
 public:
  // Throws a std::runtime_error with one clear line when there is no display or its driver is too old.
  static std::unique_ptr<Window> Open(Vec2 size);
  virtual ~Window() = default;

  virtual void FillSmallScreen() = 0;  // where the desktop's bars leave it no room
  virtual void TakeEvents() = 0;       // closing the window quits the game, minimising pauses it
  virtual void Show() = 0;
  virtual bool HasTouchScreen() const = 0;
  virtual GraphicsCard Card() const = 0;
  virtual std::shared_ptr<Texture> Picture() const = 0;  // of the last drawn frame
  static void Copy(const std::string& text);             // for other programs to paste
};

/*
 * Reads the screen through a function that is set from outside, and remembers until which frame
 * the last picture is kept.
 */
#include "engine/picture/screen.h"

#include "engine/time/time.h"

namespace {

ScreenReader readScreen;
int nextShown = 0;  // the first frame that replaces the kept picture

// Even an empty rectangle gives a side of one pixel.
int Side(float length) {
  return static_cast<int>(std::clamp(length, 1.0f, static_cast<float>(Texture::kLargestSide)));
}

}

std::shared_ptr<Texture> ReadScreen(const Rect& rectangle) {
  auto picture = std::make_shared<Texture>(Side(rectangle.width), Side(rectangle.height), Color::Black);
  // Without a reader, the picture stays black.
  if (readScreen) readScreen(rectangle, *picture);
  return picture;
}

bool HasScreen() {
  return readScreen != nullptr;
}

void SetScreenReader(ScreenReader reader) {
  readScreen = std::move(reader);
}

void KeepPicture() {
  // Called in frame 10, this keeps the picture during frames 10 and 11.
  nextShown = Time::FrameCount() + 2;
}
bool IsPictureKept() {
  return Time::FrameCount() < nextShown;
}

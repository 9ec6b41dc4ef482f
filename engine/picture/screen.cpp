#include "engine/picture/screen.h"

namespace {

ScreenReader readScreen;
int framesKept = 0;

int Side(float length) {
  return static_cast<int>(std::clamp(length, 1.0f, static_cast<float>(Texture::kLargestSide)));
}

}

std::shared_ptr<Texture> ReadScreen(const Rect& rectangle) {
  auto picture = std::make_shared<Texture>(Side(rectangle.width), Side(rectangle.height), Color::Black);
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
  framesKept = 2;
}
bool IsPictureKept() {
  return framesKept > 0 && framesKept-- > 0;
}

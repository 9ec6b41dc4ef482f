// Pictures: pixels in memory, and PNG files.
#pragma once

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "engine/storage/resources.h"

// Rows of pixels from the top. Each has four bytes: red, green, blue, opacity.
class Texture : public Resource {
 public:
  static constexpr int kLargestSide = 4096;
  using Painter = std::function<std::vector<std::uint8_t>()>;

  Texture() = default;
  Texture(int width, int height, Color fill = Color::Clear);
  // The painter is called when the pixels are first needed. Without a window, that never happens.
  Texture(int width, int height, Painter painter);

  int Width() const { return width_; }
  int Height() const { return height_; }
  std::vector<std::uint8_t>& Pixels() { return Paint(), pixels_; }
  const std::vector<std::uint8_t>& Pixels() const { return Paint(), pixels_; }

  // Null, with a warning, if it isn't a PNG or is larger than 4096 x 4096.
  static std::shared_ptr<Texture> FromPng(std::string_view bytes, std::string_view origin);
  // The same, but only reads the pixels when they are first needed.
  static std::shared_ptr<Texture> FromFile(const std::filesystem::path& file);
  std::string ToPng() const;

 private:
  void Paint() const;

  int width_ = 0, height_ = 0;
  mutable std::vector<std::uint8_t> pixels_;
  mutable Painter painter_;  // null after it has painted
};

// What an Image shows: a texture, or a picture that the window draws by its resource path.
class Sprite : public Resource {
 public:
  explicit Sprite(std::shared_ptr<Texture> texture, Vec2 pivot = {0.5f, 0.5f})
      : texture(std::move(texture)), pivot(pivot) {}
  std::shared_ptr<Texture> texture;  // null: drawn by path
  Vec2 pivot;
};

// Describes the pictures that the window draws by path. Read from "pictures.json" and all files in
// "pictures".
Json DrawnPictures();

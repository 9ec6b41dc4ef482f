// Pictures: pixels in memory, and PNG files.
#pragma once

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "engine/storage/resources.h"

// Rows from the top, four bytes a pixel: red, green, blue, opacity.
class Texture : public Resource {
 public:
  static constexpr int kLargestSide = 4096;
  using Painter = std::function<std::vector<std::uint8_t>()>;

  Texture() = default;
  Texture(int width, int height, Color fill = Color::Clear);
  // Painted when somebody first asks for its pixels: without a window nobody does.
  Texture(int width, int height, Painter painter);

  int Width() const { return width_; }
  int Height() const { return height_; }
  std::vector<std::uint8_t>& Pixels() { return Paint(), pixels_; }
  const std::vector<std::uint8_t>& Pixels() const { return Paint(), pixels_; }

  // None and a warning for what is no PNG or larger than 4096 x 4096.
  static std::shared_ptr<Texture> FromPng(std::string_view bytes, std::string_view origin);
  static std::shared_ptr<Texture> FromFile(
      const std::filesystem::path& file);  // likewise; read when first seen
  std::string ToPng() const;

 private:
  void Paint() const;

  int width_ = 0, height_ = 0;
  mutable std::vector<std::uint8_t> pixels_;
  mutable Painter painter_;  // until it has painted
};

// What an image shows: a texture, or a picture that the window draws by its path.
class Sprite : public Resource {
 public:
  explicit Sprite(std::shared_ptr<Texture> texture, Vec2 pivot = {0.5f, 0.5f})
      : texture(std::move(texture)), pivot(pivot) {}
  std::shared_ptr<Texture> texture;  // none: drawn by name
  Vec2 pivot;
};

// What shows on those that are drawn by name: "pictures.json", and a file for each subsystem in "pictures".
Json DrawnPictures();

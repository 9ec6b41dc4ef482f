/*
 * Converts between PNG data and RGBA pixels with four bytes each. FromFile() only reads the header
 * for the size, and leaves the decoding to a painter that Paint() runs later; FromPng() decodes at
 * once. Both refuse a picture that is too large before any pixels are allocated. DrawnPictures()
 * is separate and merges JSON files.
 */
#include "engine/storage/picture.h"

#include <png.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/storage/files.h"
#include "engine/storage/json_kind.h"

namespace {

// The library's data for one file. The library only frees it by itself after a success.
struct PngImage : png_image {
  // The library refuses an image without this version, and expects all else to be zero.
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
};

std::shared_ptr<Texture> Refuse(std::string_view origin, std::string_view why) {
  Log::Warning(Format("The picture {0} can't be used: {1}", origin, why));
  return nullptr;
}

bool IsTooLarge(const PngImage& image) {
  return std::max(image.width, image.height) > Texture::kLargestSide;
}

}

Texture::Texture(int width, int height, Color fill)
    : width_(std::clamp(width, 0, kLargestSide)), height_(std::clamp(height, 0, kLargestSide)) {
  // Rounds to the nearest step: 0.5 * 255 = 127.5 becomes 128.
  const auto part = [](float value) { return static_cast<std::uint8_t>(std::lround(Clamp01(value) * 255)); };
  const std::array pixel{part(fill.r), part(fill.g), part(fill.b), part(fill.a)};
  pixels_.resize(std::size_t{4} * static_cast<std::size_t>(width_) * static_cast<std::size_t>(height_));
  for (std::size_t i = 0; i < pixels_.size(); ++i) pixels_[i] = pixel[i % 4];
}

// The size isn't clamped here, so the caller checks it. The painter must return 4 * width * height
// bytes.
Texture::Texture(int width, int height, Painter painter)
    : width_(width), height_(height), painter_(std::move(painter)) {}

void Texture::Paint() const {
  // The painter is taken out before it runs, so it runs at most once.
  if (painter_) pixels_ = std::exchange(painter_, nullptr)();
}

std::shared_ptr<Texture> Texture::FromFile(const std::filesystem::path& file) {
  PngImage image;
  if (!png_image_begin_read_from_file(&image, file.c_str())) return Refuse(file.string(), image.message);
  if (IsTooLarge(image)) return Refuse(file.string(), "it is too large");
  const auto width = static_cast<int>(image.width), height = static_cast<int>(image.height);
  return std::make_shared<Texture>(width, height, [file, width, height] {
    const auto picture = FromPng(Files::Read(file).value_or(""), file.string());
    // The file may have changed or vanished since its header was read. A blank picture of the
    // promised size then takes its place, so that the pixels still match width_ and height_.
    return picture && picture->width_ == width && picture->height_ == height ? std::move(picture->pixels_)
                                                                             : Texture(width, height).pixels_;
  });
}

std::shared_ptr<Texture> Texture::FromPng(std::string_view bytes, std::string_view origin) {
  PngImage image;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
    return Refuse(origin, image.message);
  // Must come before the texture is made: its constructor would clamp the size, and the library
  // would then write past the end of the smaller buffer.
  if (IsTooLarge(image)) return Refuse(origin, "it is too large");
  image.format = PNG_FORMAT_RGBA;
  auto texture = std::make_shared<Texture>(static_cast<int>(image.width), static_cast<int>(image.height));
  if (!png_image_finish_read(&image, nullptr, texture->pixels_.data(), 0, nullptr))
    return Refuse(origin, image.message);
  return texture;
}

std::string Texture::ToPng() const {
  PngImage image;
  image.width = static_cast<png_uint_32>(width_);
  image.height = static_cast<png_uint_32>(height_);
  image.format = PNG_FORMAT_RGBA;
  // An upper limit for the allocation. Writing replaces it with the real size, to which the text
  // is cut below.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, Pixels().data(), 0, nullptr)) {
    Log::Warning(Format("A picture of {0} x {1} can't be written: {2}", width_, height_, image.message));
    return {};
  }
  bytes.resize(size);
  return bytes;
}

Json DrawnPictures() {
  const auto read = [](const std::string& path) {
    return Resources::ReadFile<Json>(path).value_or(Json::object());
  };
  Json pictures = read("pictures");
  // A member here replaces the whole member of the same name from before.
  for (const std::string& path : Resources::PathsIn("pictures")) pictures.update(read(path));
  return pictures;
}

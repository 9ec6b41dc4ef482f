// The look of a surface: the name of a shader and the values for it.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/storage/picture.h"

class Renderer;

// Colours, numbers and textures by property name, such as "_Color". A missing colour is white, a missing
// number is 0.
class MaterialValues {
 public:
  void SetColor(std::string_view name, Color color);
  void SetFloat(std::string_view name, float value);
  void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);

  Color GetColor(std::string_view name) const;
  float GetFloat(std::string_view name) const;
  std::shared_ptr<Texture> GetTexture(std::string_view name) const;

  const OrderedMap<std::string, Color>& Colors() const { return colors_; }
  const OrderedMap<std::string, float>& Floats() const { return floats_; }
  const OrderedMap<std::string, std::shared_ptr<Texture>>& Textures() const { return textures_; }

 private:
  OrderedMap<std::string, Color> colors_;
  OrderedMap<std::string, float> floats_;
  OrderedMap<std::string, std::shared_ptr<Texture>> textures_;
};

// Loaded as resources from content/materials.json.
class Material : public Resource, public MaterialValues {
 public:
  static constexpr std::string_view kCopyMark = " (Instance)";

  std::string shader = "Surface";

  // Returns a copy that belongs to one renderer. Its name is that of this material plus kCopyMark.
  std::shared_ptr<Material> CopyFor(const Renderer& renderer) const;
  bool BelongsTo(const Renderer& renderer) const;

 private:
  std::uint64_t owner_ = 0;  // the renderer's number
};

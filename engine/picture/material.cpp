/*
 * Stores the values of materials by name and makes copies for single renderers. A copy remembers
 * its renderer by number, so it holds no pointer that could outlive it.
 */
#include "engine/picture/material.h"

#include "engine/picture/renderers.h"

namespace {

template <class T>
void Write(OrderedMap<std::string, T>& values, std::string_view name, T value) {
  // Searches with the view first, so that a string is created only for a new name.
  if (T* known = values.Find(name)) {
    *known = std::move(value);
  } else {
    values.Set(std::string(name), std::move(value));
  }
}

}

void MaterialValues::SetColor(std::string_view name, Color color) {
  Write(colors_, name, color);
}
void MaterialValues::SetFloat(std::string_view name, float value) {
  Write(floats_, name, value);
}
void MaterialValues::SetTexture(std::string_view name, std::shared_ptr<Texture> texture) {
  Write(textures_, name, std::move(texture));
}

Color MaterialValues::GetColor(std::string_view name) const {
  return colors_.Get(name);
}
float MaterialValues::GetFloat(std::string_view name) const {
  return floats_.Get(name);
}
std::shared_ptr<Texture> MaterialValues::GetTexture(std::string_view name) const {
  return textures_.Get(name);
}

std::shared_ptr<Material> Material::CopyFor(const Renderer& renderer) const {
  // Textures are held by shared pointers, so the copy uses the same ones until it is given others.
  auto copy = std::make_shared<Material>(*this);
  copy->owner_ = renderer.number_;
  // A copy of a copy keeps its path, so the mark isn't added twice.
  if (!Name().ends_with(kCopyMark)) copy->SetPath(Path() + std::string(kCopyMark));
  return copy;
}

bool Material::BelongsTo(const Renderer& renderer) const {
  return owner_ == renderer.number_;
}

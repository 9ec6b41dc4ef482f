// The shapes of the game's models. README.md tells how they are put together.
#pragma once

#include "content/models/book_check.h"
#include "engine/picture/mesh.h"

// Colours by name. A model's own come first.
class Palette {
 public:
  explicit Palette(const Json& colors) : colors_(colors) {}
  Palette(const Json& colors, const Palette& otherwise) : colors_(colors), otherwise_(&otherwise) {}

  // "#rrggbb" or a name, else it throws. A star before it lets skins cover the part: see kPainted.
  Color32 Find(std::string_view name) const { return Follow(name, 0); }

  // The opacity of a mesh's colours tells what a part is made of.
  static constexpr std::uint8_t kPlain = 255, kPainted = 128, kStained = 0;

 private:
  Color32 Follow(std::string_view name, std::size_t renamed) const;  // so many times on the way there

  const Json& colors_;
  const Palette* otherwise_ = nullptr;
};

class ModelBook {
 public:
  static const ModelBook& Shared();  // the JSON files of this folder

  // None when there is no such entry. The first one wins when two files have it.
  const Json* Find(std::string_view list, const std::string& name) const;
  const Json& All(std::string_view list) const;
  // As Find, but throws what is missing.
  const Json& At(std::string_view list, const std::string& name) const;

  std::string PlaceOf(const std::string& list, const std::string& name) const;  // file and entry, for faults
  void CheckPaths() const;  // throws one that leads nowhere, once all else is registered

  // From a list of parts. Throws a Json::exception for what can't be read.
  std::shared_ptr<Mesh> Build(const Json& parts, const Json& colors) const;

 private:
  ModelBook();
  Json lists_ = Json::object();
  BookFiles files_;
};

Color ColorOf(const std::string& text);  // "#rrggbb"

// The meshes of clothes, and the materials of clothes and weapons with their skins.
void RegisterClothes();

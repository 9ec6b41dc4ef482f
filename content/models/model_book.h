// The shapes of the game's models. README.md explains how to describe them.
#pragma once

#include "content/models/book_check.h"
#include "engine/picture/mesh.h"

// Finds colours by name, first in the model's own list, then in the common one.
class Palette {
 public:
  explicit Palette(const Json& colors) : colors_(colors) {}
  Palette(const Json& colors, const Palette& otherwise) : colors_(colors), otherwise_(&otherwise) {}

  // Takes "#rrggbb" or a name, and throws if it is unknown. A star in front marks a part that skins may
  // cover: see kPainted.
  Color32 Find(std::string_view name) const { return Follow(name, 0); }

  // The alpha value of a mesh's vertex colours isn't opacity. It says what a part is made of: skins cover
  // only kPainted.
  static constexpr std::uint8_t kPlain = 255, kPainted = 128, kStained = 0;

 private:
  // renamed: how many names have been followed so far.
  Color32 Follow(std::string_view name, std::size_t renamed) const;

  const Json& colors_;
  const Palette* otherwise_ = nullptr;
};

class ModelBook {
 public:
  static const ModelBook& Shared();  // contains all JSON files of this folder

  // Returns null if there is no such entry. If several files have it, the first one counts.
  const Json* Find(std::string_view list, const std::string& name) const;
  const Json& All(std::string_view list) const;
  // Like Find, but throws if there is no such entry.
  const Json& At(std::string_view list, const std::string& name) const;

  // The entry's file and name, for error messages.
  std::string PlaceOf(const std::string& list, const std::string& name) const;
  // Throws if a path in the book leads nowhere; call it after everything is registered.
  void CheckPaths() const;

  enum class Only { Everything, Arms, Crown, BelowCrown };  // the crown is what hats hide
  // Builds a mesh from a list of parts. Throws a Json::exception if they are invalid.
  std::shared_ptr<Mesh> Build(const Json& parts, const Json& colors, Only only = Only::Everything) const;

 private:
  ModelBook();
  Json lists_ = Json::object();
  BookFiles files_;
};

Color ColorOf(const std::string& text);  // text: "#rrggbb"

// Registers the meshes of clothes, and the materials and skins of clothes and weapons.
void RegisterClothes();

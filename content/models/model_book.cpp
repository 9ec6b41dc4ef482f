/*
 * Merges the JSON files under "models" into one book of lists, and turns its entries into meshes,
 * colours and materials. ModelBook::Build gives a list of parts to MeshMaker, which walks through
 * it recursively: a Frame carries position, turn, scale, side and bone down to each solid, and a
 * chain of palettes supplies the colours. LoadCloth and LoadMaterial answer resource paths from
 * the same book, and return null for names that it doesn't have. The book is read at the first
 * call of Shared(), so its files must be available by then.
 */
#include "content/models/model_book.h"

#include "content/content_file.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/picture/material.h"
#include "engine/storage/json_kind.h"

namespace {

constexpr const char* kMeshFolder = "Models/Character/Customization/";
constexpr const char* kClothFolder = "Materials/Character/Customization/";
constexpr const char* kWeaponFolder = "Materials/Weapons/";
constexpr const char* kClothMaterial = "m_Customization_Set_";
constexpr const char* kSkinMark = "_skin_";

using Only = ModelBook::Only;

// Some clothes can be worn in part: "Kestrun/BodyArmor/Armor1Sleeves" is what players see on their own arms,
// and hats hide "Kestrun/Hair/Hair1Crown".
struct Piece {
  std::string slot, end;
  Only only;
};
// The order matters, because LoadCloth takes the first ending that fits. With "Crown" first,
// "Hair1BelowCrown" would be looked up as "Hair1Below".
const std::vector<Piece> kPieces{{"/BodyArmor/", "Sleeves", Only::Arms},
                                 {"/Hair/", "BelowCrown", Only::BelowCrown},
                                 {"/Hair/", "Crown", Only::Crown}};

// Position, rotation and scale of a list of parts within the mesh.
struct Frame {
  Vec3 at{0};
  Quat turn = kNoTurn;
  float scale = 1;
  bool mirrored = false;  // swaps left and right
  std::string bone;

  // Mirrors within the frame's own axes before turning and scaling. With `at` (1, 0, 0), no turn
  // and scale 2, the mirrored point (0.5, 0, 0) lands at 1 - 0.5 * 2 = 0.
  Vec3 PlaceOf(Vec3 point) const {
    if (mirrored) point.x = -point.x;
    return at + turn * point * scale;
  }
  // A reflection in x keeps turns about the x axis and reverses those about y and z, so 30 degrees
  // about y become -30.
  Quat TurnOf(Quat own) const { return turn * (mirrored ? Quat(own.w, own.x, -own.y, -own.z) : own); }
};

std::string OtherSide(const std::string& bone) {
  if (bone.starts_with("Left")) return "Right" + bone.substr(4);
  if (bone.starts_with("Right")) return "Left" + bone.substr(5);
  return bone;
}

// Collects the solids of one mesh. mesh_ and colors_ grow together, one colour for each vertex.
// Finish moves the colours out, so it comes last and only once.
class MeshMaker {
 public:
  MeshMaker(const Json& shapes, Only only) : shapes_(shapes), only_(only) {}
  void Add(const Json& parts, const Palette& palette, const Frame& frame) {
    for (const Json& part : parts) {
      AddPart(part, palette, frame);
      if (!part.value("mirror", false)) continue;
      Frame other = frame;
      // Flipped rather than set to true: a mirrored part inside a shape that is itself mirrored
      // must return to the first side, or both copies would end up on the same one.
      other.mirrored = !frame.mirrored;
      AddPart(part, palette, other);
    }
  }
  std::shared_ptr<Mesh> Finish() {
    mesh_->SetColors(std::move(colors_));
    return mesh_;
  }

 private:
  void AddPart(const Json& part, const Palette& palette, const Frame& frame) {
    Frame inner = frame;
    // Place and turn are calculated from the outer frame. The part's own scale therefore changes
    // its size and its contents, but not its distance from the frame's origin.
    inner.at = frame.PlaceOf(part.value("at", Vec3(0)));
    inner.turn = frame.TurnOf(Euler(part.value("turn", Vec3(0))));
    inner.scale = frame.scale * part.value("scale", 1.0f);
    if (part.contains("bone")) inner.bone = part["bone"].get<std::string>();
    if (part.contains("use")) return Use(part, palette, std::move(inner));
    if (!Includes(part, inner.bone)) return;

    // inner.bone stays as written until here. Swapping it earlier would swap it again at each
    // level of a mirrored shape.
    AddSolid(part, inner, frame.mirrored ? OtherSide(inner.bone) : inner.bone);
    const auto color = part.value("colour", std::string("main"));
    // resize fills only the new entries, so the solid must be added first. If the mesh grows from
    // 24 to 48 vertices, entries 24 to 47 get this colour and the earlier ones keep theirs.
    colors_.resize(static_cast<std::size_t>(mesh_->VertexCount()), palette.Find(color));
  }

  bool Includes(const Json& part, std::string_view bone) const {
    if (only_ == Only::Everything) return true;
    if (only_ == Only::Arms) return bone.ends_with("Arm") || bone.ends_with("Hand");
    // Crown and BelowCrown split the solids without overlap: those marked "crown" go to the first,
    // and the rest, including unmarked ones, to the second.
    return part.value("crown", false) == (only_ == Only::Crown);
  }

  // Adds a shape that is used as a part of another.
  void Use(const Json& part, const Palette& palette, Frame inner) {
    const Json& parts = shapes_.at(part["use"].get<std::string>());
    const auto own = part.find("colours");
    // The part's colours come before those of its surroundings, so one shape can be used in
    // different colours. The new palette only refers to the old one, which outlives this call.
    Add(parts, own == part.end() ? palette : Palette(*own, palette), inner);
  }

  void AddSolid(const Json& part, const Frame& frame, const std::string& bone) {
    const float scale = frame.scale;
    const auto top = part.find("top");
    // How far the upper end narrows: one number for both directions, two for each separately, or 1
    // for no narrowing.
    const Vec2 narrow = top == part.end() ? Vec2(1)
                        : top->is_array() ? Vec2(top->at(0).get<float>(), top->at(1).get<float>())
                                          : Vec2(top->get<float>());
    if (part.contains("box")) {
      const Vec3 size = part["box"].get<Vec3>() * scale;
      if (top == part.end()) return mesh_->AddBox(frame.at, size, frame.turn, bone);
      return mesh_->AddPrism(frame.at, size, 4, narrow, frame.turn, bone);
    }
    if (part.contains("rod")) {
      const Vec2 size = Vec2(part["rod"].at(0).get<float>(), part["rod"].at(1).get<float>()) * scale;
      const int sides = part.value("sides", 10);
      // A rod is given as radius and length, but AddPrism takes the full width: [0.02, 0.3] at
      // scale 2 becomes 0.08 by 0.6 by 0.08.
      return mesh_->AddPrism(frame.at, {size.x * 2, size.y, size.x * 2}, sides, narrow, frame.turn, bone);
    }
    if (part.contains("sphere")) return mesh_->AddSphere(frame.at, part["sphere"].get<float>() * scale, bone);
    // The last possible kind. `at` throws if the part has none of them, so a misspelt shape is
    // reported instead of left out.
    const Json& capsule = part.at("capsule");
    mesh_->AddCapsule(frame.at, capsule.at(0).get<float>() * scale, capsule.at(1).get<float>() * scale,
                      frame.turn, bone);
  }

  const Json& shapes_;
  const Only only_;
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
  std::vector<Color32> colors_;
};

// Loads the mesh of a piece of clothing, such as "Kestrun/Hair/Hair1".
std::shared_ptr<Mesh> LoadCloth(const std::string& path) {
  if (!path.starts_with(kMeshFolder)) return nullptr;
  const ModelBook& book = ModelBook::Shared();
  std::string name = path.substr(std::strlen(kMeshFolder));
  const auto piece = std::ranges::find_if(kPieces, [&](const Piece& one) { return name.ends_with(one.end); });
  // "Kestrun/Hair/Hair1Crown" becomes "Kestrun/Hair/Hair1", built with Only::Crown. The slot isn't
  // checked here, so no piece of clothing may have a name that itself ends with one of these
  // words.
  if (piece != kPieces.end()) name.resize(name.size() - piece->end.size());
  const Json* cloth = book.Find("clothes", name);
  if (!cloth) return nullptr;
  try {
    return book.Build(cloth->at("parts"), cloth->value("colours", Json::object()),
                      piece == kPieces.end() ? Only::Everything : piece->only);
  } catch (const Json::exception& fault) {
    Log::Error(path + ": " + fault.what());
    return nullptr;
  }
}

// True for the material of an existing piece of clothing: "Kestrun/m_Customization_Set_Hair_Hair1" belongs to
// "Kestrun/Hair/Hair1".
bool IsCloth(const std::string& base) {
  const auto mark = base.find(kClothMaterial);
  if (mark == base.npos) return false;
  std::string cloth = base.substr(0, mark) + base.substr(mark + std::strlen(kClothMaterial));
  // Searching from the mark leaves underscores in the folder alone. In the example the mark is at
  // 8, "Kestrun/Hair_Hair1" remains, and the underscore at 12 becomes the slash; later ones belong
  // to the name.
  const auto slot = cloth.find('_', mark);
  if (slot == cloth.npos) return false;
  cloth[slot] = '/';
  return ModelBook::Shared().Find("clothes", cloth) != nullptr;
}

// True for the material of an existing gun, such as "Machinegun/m_KS_Rifle_001". The folder doesn't matter.
bool IsWeapon(const std::string& base) {
  const auto name = base.find("/m_");
  return name != base.npos && ModelBook::Shared().Find("guns", base.substr(name + 3));
}

std::shared_ptr<Material> LoadMaterial(const std::string& path) {
  const bool cloth = path.starts_with(kClothFolder);
  if (!cloth && !path.starts_with(kWeaponFolder)) return nullptr;
  const std::string name = path.substr(std::strlen(cloth ? kClothFolder : kWeaponFolder));
  const auto mark = name.find(kSkinMark);
  // Without a skin, mark is npos and substr returns the whole name.
  const std::string base = name.substr(0, mark);
  if (!(cloth ? IsCloth(base) : IsWeapon(base))) return nullptr;

  auto material = std::make_shared<Material>();
  const bool hairy = base.find("_Hair_") != base.npos || base.find("_Beard_") != base.npos;
  if (hairy) material->shader = "SurfaceOverlayColor";  // this shader uses the colour chosen by the player
  material->SetFloat("_Smoothness", cloth ? 0.25f : 0.6f);
  material->SetFloat("_Metallic", cloth ? 0 : 0.5f);
  if (mark == name.npos) return material;
  const Json* skin = ModelBook::Shared().Find("skins", name.substr(mark + std::strlen(kSkinMark)));
  if (!skin) return nullptr;
  material->SetFloat("_Skin", skin->value("pattern", 0.0f));
  material->SetColor("_SkinColor", ColorOf(skin->value("first", std::string("#ffffff"))));
  material->SetColor("_SkinColor2", ColorOf(skin->value("second", std::string("#ffffff"))));
  // Skins that don't mention smoothness or metal keep the values set above for cloth or weapons.
  if (skin->contains("smoothness")) material->SetFloat("_Smoothness", skin->at("smoothness").get<float>());
  if (skin->contains("metal")) material->SetFloat("_Metallic", skin->at("metal").get<float>());
  return material;
}

}

Color32 Palette::Follow(std::string_view name, std::size_t renamed) const {
  Color32 color;
  if (name.starts_with('*')) {
    color = Follow(name.substr(1), renamed);
    // Set after the name is resolved, because the "#rrggbb" at the end of the chain gives kPlain.
    color.a = kPainted;
    return color;
  }
  if (name.starts_with('#') && name.size() == 7) {
    std::uint32_t value = 0;
    std::from_chars(name.data() + 1, name.data() + name.size(), value, 16);
    // The casts keep the lowest eight bits: "#336699" gives 0x33, 0x66 and 0x99.
    return {static_cast<std::uint8_t>(value >> 16), static_cast<std::uint8_t>(value >> 8),
            static_cast<std::uint8_t>(value), kPlain};
  }
  const auto found = colors_.find(name);
  const std::string_view meant = found == colors_.end() ? name : found->get_ref<const std::string&>();
  // Without a circle, a chain can't follow more names than the list has entries, so a higher count
  // proves that there is one. A name that stands for itself isn't followed, but goes on to the
  // next palette.
  if (renamed > colors_.size()) throw json_binding::WrongKind(std::string(name) + " refers to itself");
  if (meant != name) return Follow(meant, renamed + 1);
  // A model can give a colour of the common palette another name.
  if (otherwise_) return otherwise_->Find(name);
  throw json_binding::WrongKind("there is no colour " + std::string(name));
}

Color ColorOf(const std::string& text) {
  // Palette keeps a reference, so the empty list needs a name of its own to outlive it. Having no
  // names, it makes everything but a hex colour throw.
  const Json none = Json::object();
  const Color32 color = Palette(none).Find(text);
  return {static_cast<float>(color.r) / 255, static_cast<float>(color.g) / 255,
          static_cast<float>(color.b) / 255};
}

ModelBook::ModelBook() {
  for (const std::string& path : Resources::PathsIn("models")) {
    if (!Resources::Load<TextResource>(path)) continue;
    const Json file = ReadContentFile(path);
    for (const auto& [list, entries] : file.items()) {
      for (const auto& [entry, value] : entries.items()) {
        // try_emplace succeeds only for the first file with this entry, which keeps files_ and
        // lists_ in agreement about where a value came from.
        if (files_.try_emplace({list, entry}, path).second) lists_[list][entry] = value;
      }
    }
  }
  CheckBook(lists_, files_);
}

const ModelBook& ModelBook::Shared() {
  // Lives until the program ends and can't be changed, so the references and pointers that its
  // methods return may be kept.
  static const ModelBook book;
  return book;
}

const Json& ModelBook::All(std::string_view list) const {
  // An unknown list counts as empty, so callers can loop over it without a check.
  static const Json none = Json::object();
  const auto found = lists_.find(list);
  return found == lists_.end() ? none : *found;
}
const Json* ModelBook::Find(std::string_view list, const std::string& name) const {
  const Json& entries = All(list);
  const auto found = entries.find(name);
  return found == entries.end() ? nullptr : &*found;
}
const Json& ModelBook::At(std::string_view list, const std::string& name) const {
  if (const Json* entry = Find(list, name)) return *entry;
  throw std::runtime_error("content/models has no " + name + " among its " + std::string(list));
}

std::string ModelBook::PlaceOf(const std::string& list, const std::string& name) const {
  return PlaceInBook(files_, list, name);
}

void ModelBook::CheckPaths() const {
  for (const char* list : {"props", "debris"}) {
    // The leading :: in the call picks the free function; without it the name would mean this
    // method.
    for (const auto& [name, entry] : All(list).items())
      Within(PlaceOf(list, name), [&entry = entry] { ::CheckPaths(entry); });
  }
}

std::shared_ptr<Mesh> ModelBook::Build(const Json& parts, const Json& colors, Only only) const {
  // Needs a variable, because the model's palette points to it while the parts are added.
  const Palette common(All("colours"));
  MeshMaker maker(All("shapes"), only);
  maker.Add(parts, Palette(colors, common), {});
  return maker.Finish();
}

void RegisterClothes() {
  for (const auto& [name, cloth] : ModelBook::Shared().All("clothes").items()) {
    Resources::Announce(kMeshFolder + name);
    for (const Piece& piece : kPieces) {
      // The hair of the example is announced three times: whole, "BelowCrown" and "Crown".
      if (name.find(piece.slot) != name.npos) Resources::Announce(kMeshFolder + name + piece.end);
    }
  }
  Resources::AddKind<Mesh>(LoadCloth);
  Resources::AddKind<Material>(LoadMaterial);
}

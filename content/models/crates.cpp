/*
 * Registers a template for each drawn picture of a crate whose model is a prop in the book. When
 * used, a template builds a box, a glowing slab and a lid as separate children, in the colours of
 * that prop.
 */
#include "content/models/crates.h"

#include "content/models/model_book.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"

namespace {

const std::string kPictures = "Textures/GUI/Images_Items/", kCrates = "image_crate_", kProps = "Props/";
constexpr Vec3 kHinge{0, 0.44f, -0.31f};  // behind the lid, in metres

void AddPiece(SceneObject& crate, const std::string& name, const Json& part, const Json& colors, Vec3 at,
              float glow = 0) {
  SceneObject& piece = crate.AddChild(name);
  piece.SetLocalPosition(at);
  auto& renderer = piece.Add<MeshRenderer>();
  renderer.mesh = ModelBook::Shared().Build(Json::array({part}), colors);
  auto material = std::make_shared<Material>();
  material->SetFloat("_Glow", glow);
  renderer.SetMaterial(std::move(material));
}

void BuildCrate(SceneObject& root, const Json& colors) {
  AddPiece(root, "Box", {{"use", "chestBox"}}, colors, Vec3(0));
  AddPiece(root, "Light", {{"box", {0.86, 0.03, 0.5}}, {"colour", "#fff3d0"}}, colors, {0, 0.435f, 0}, 1);
  // The two offsets cancel out while the lid is closed: the piece sits at the hinge, 0.44 up, and
  // its mesh is shifted 0.44 down again. So turning the piece swings the lid around the hinge.
  AddPiece(root, "Lid", {{"use", "chestLid"}, {"at", -kHinge}}, colors, kHinge);
}

}

void RegisterCrates() {
  const Json pictures = DrawnPictures();
  for (const auto& [path, look] : pictures.items()) {
    if (!path.starts_with(kPictures + kCrates)) continue;
    // Cuts off "Props/", because the book lists props by their bare names.
    const std::string model = look.at("model").get<std::string>().substr(kProps.size());
    const Json* prop = ModelBook::Shared().Find("props", model);
    if (!prop) continue;
    Template::Register(
        "Crates/" + path.substr(kPictures.size()),
        [colors = prop->value("colours", Json::object())](SceneObject& root) { BuildCrate(root, colors); });
  }
}

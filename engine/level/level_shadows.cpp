/*
 * Merges the boxes of a level's shadow-casting blocks into one mesh for each 20 m square of
 * ground, then gives each prop with normal shadows a child that reuses its mesh. These shapes
 * appear only in shadows. A second call for the same level would add a second set.
 */
#include "engine/level/level_shadows.h"

#include "engine/physics/rigid_body.h"
#include "engine/picture/renderers.h"

namespace {

constexpr float kRegion = 20;  // metres along each side

// Transparent blocks cast no shadows. Neither do details, which some quality settings hide.
bool Casts(const LevelBlock& block) {
  if (!block.visible || block.castsOnly || block.detail != LevelDetail::Always) return false;
  const auto material = Resources::Load<Material>(block.material);
  return material && material->shader == "Surface";
}

MeshRenderer& AddCaster(SceneObject& parent, std::shared_ptr<Mesh> mesh) {
  auto& caster = parent.AddChild("Shadow").Add<MeshRenderer>();
  caster.mesh = std::move(mesh);
  caster.castsShadows = Renderer::Shadows::Only;
  return caster;
}

}

void AddShadowCasters(SceneObject& scene, const PlacedLevel& placed) {
  std::map<std::pair<int, int>, std::shared_ptr<Mesh>> regions;
  for (const LevelBlock& block : placed.plan.blocks) {
    if (!Casts(block)) continue;
    // Rounds down, not towards zero: x = -5 gives -1, while a plain cast would give 0 and make
    // that region twice as wide. A block belongs wholly to its centre's region.
    const auto place = [](float at) { return static_cast<int>(std::floor(at / kRegion)); };
    auto& mesh = regions[{place(block.at.x), place(block.at.z)}];
    if (!mesh) mesh = std::make_shared<Mesh>();
    mesh->AddBox(block.at, block.size, Euler(block.turn));
  }
  SceneObject& parent = scene.AddChild("Shadows");
  for (auto& [place, mesh] : regions) AddCaster(parent, std::move(mesh)).still = true;

  for (MeshRenderer* const prop : placed.props) {
    if (prop->castsShadows != Renderer::Shadows::On) continue;
    MeshRenderer& caster = AddCaster(prop->Owner(), prop->mesh);
    caster.SetMaterials(prop->SharedMaterials());
    // A rigid body may move the prop, and its shadow with it.
    caster.still = !prop->Owner().GetAbove<RigidBody>();
  }
}

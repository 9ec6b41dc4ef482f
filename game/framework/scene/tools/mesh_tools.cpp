/*
 * Paints meshes by changing vertex colours, and swaps or attaches meshes when a test scene starts.
 * Both painters keep their own list with one colour per vertex, change the entries near the point
 * under the pointer and hand the whole list to the mesh, so earlier strokes remain. RayCast works
 * on a rigid mesh, while RayCastSkin first bakes the current pose to measure distances on it.
 */
#include "game/framework/scene/tools/mesh_tools.h"

#include "engine/input/input.h"
#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "engine/scene/template.h"
#include "game/framework/core/app_controller.h"

namespace {

constexpr float kReach = 500;  // metres
constexpr Color32 kWhite{255, 255, 255, 255}, kUnpainted{0, 0, 0, 0}, kPaint{0, 0, 0, 0};

// Empty if there is no main camera or nothing lies within reach.
std::optional<CastHit> UnderPointer() {
  const Camera* camera = Camera::Main();
  if (!camera) return {};
  const ViewRay ray = camera->RayAt(Input::PointerPosition());
  return Physics::Ray(ray.from, ray.direction, kReach);
}

void PaintAround(Vec3 point, float radius, Color32 paint, const Mesh& mesh, std::vector<Color32>& colors) {
  for (std::size_t i = 0; i < colors.size(); ++i) {
    // The point must be in the mesh's own space, and the list no longer than the mesh's vertices.
    // A vertex exactly at the radius stays as it is.
    if (Distance(mesh.Vertices()[i], point) < radius) colors[i] = paint;
  }
}

std::vector<Color32> ColorsFor(const Mesh& mesh, Color32 color) {
  return std::vector(static_cast<std::size_t>(mesh.VertexCount()), color);
}

}

void RayCast::WhenStarted() {
  auto* renderer = Get<MeshRenderer>();
  if (!renderer || !renderer->mesh) return;
  // The copy keeps the paint off other objects that use the same mesh.
  mesh = renderer->mesh = renderer->mesh->Copy();
  color = ColorsFor(*mesh, kUnpainted);
  mesh->SetColors(color);
}

void RayCast::EachFrame() {
  if (!mesh || !Input::Pressed(Key::MouseLeft)) return;
  if (const auto hit = UnderPointer())
    PaintAround(hit->object->ToLocal(hit->point), dist, kWhite, *mesh, color);
  mesh->SetColors(color);
}

void RayCastSkin::WhenCreated() {
  if (!Skin || !Skin->SharedMesh()) return;
  Skin->SetMesh(Skin->SharedMesh()->Copy());
  // A second copy, because Bake overwrites it with the posed vertices while the skin's own mesh
  // must keep its unposed ones.
  mesh = Skin->SharedMesh()->Copy();
  Skin->Bake(*mesh);
  color = ColorsFor(*mesh, kWhite);
  plain_ = batch || MyBone.size() == 1;
  // The skin goes on being drawn here, so the colours belong on its own mesh instead of the baked
  // one.
  if (!plain_) return Skin->SharedMesh()->SetColors(color);
  // The skin is no longer drawn, but Paint still bakes from it.
  Skin->SetEnabled(false);
  auto& picture = Skin->Owner().Add<MeshRenderer>();
  picture.mesh = mesh;
  picture.SetMaterials(Skin->SharedMaterials());
}

void RayCastSkin::EachFrame() {
  if (!mesh || !Skin || !AppController::Instance()->PlayerCamera() || !Input::Held(Key::MouseLeft)) return;
  const auto hit = UnderPointer();
  if (hit && std::find(MyBone.begin(), MyBone.end(), &hit->collider->Owner()) != MyBone.end())
    Paint(hit->point);
}

void RayCastSkin::Paint(Vec3 hitPoint) {
  // Baked anew for each stroke, since the pose may have changed; in the plain view this also
  // updates the pose that is shown. Colours go by index, so the baked mesh and the skin's mesh
  // need the same vertex order.
  Skin->Bake(*mesh);
  PaintAround(Skin->Owner().ToLocal(hitPoint), dist, kPaint, *mesh, color);
  (plain_ ? mesh : Skin->SharedMesh())->SetColors(color);
}

void meshtest::WhenStarted() {
  if (body && newBody) body->SetMesh(newBody->Copy());
}

void TestCustomization::WhenStarted() {
  if (!item || !Armature) return;
  SceneObject& piece = Instantiate(*item, Armature->Parent());
  piece.SetLocalPose(Vec3(0), kNoTurn);
  const auto allBelow = [](SceneObject& root) {
    std::vector<SceneObject*> all{&root};
    // Goes by index because the list grows during the loop. A root with children A and B, and C
    // below A, gives root, A, B, C.
    for (std::size_t i = 0; i < all.size(); ++i)
      all.insert(all.end(), all[i]->Children().begin(), all[i]->Children().end());
    return all;
  };
  const std::vector<SceneObject*> pieces = allBelow(piece);
  // Both lists are complete before anything is moved, so attached pieces aren't visited as bones.
  // A piece without a bone of its name stays under its old parent.
  for (SceneObject* bone : allBelow(*Armature)) {
    const auto same = std::find_if(pieces.begin(), pieces.end(),
                                   [bone](const SceneObject* one) { return one->name == bone->name; });
    if (same == pieces.end()) continue;
    (*same)->SetParent(bone);
    (*same)->SetLocalPose(Vec3(0), kNoTurn);
  }
}

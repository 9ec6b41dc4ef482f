/*
 * Turns the picture of each match map into a fine and a coarse coloured mesh, and builds paintings
 * from them. RegisterPaintings only hands over the builder; the first painting built paints the
 * meshes, and later ones share them. Each painting gets a child per map, and the frame's setup
 * receives these children as its list of pictures.
 */
#include "content/models/paintings.h"

#include "content/match/maps.h"
#include "engine/picture/culling.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "engine/storage/picture.h"
#include "game/match/arena/scene_props.h"

namespace {

constexpr Vec3 kCanvas{1.28f, 0.72f, 0.03f};     // metres
constexpr float kFine = 0.025f, kCoarse = 0.1f;  // distance between brush strokes, in metres
constexpr float kNear = 0.07f;  // share of the screen's height; below it, the coarse version is shown

// `share` runs from 0 to 1, starting at the bottom left, while rows of pixels are counted from the
// top, hence 1 - share.y. The clamp keeps the far edge inside: at a width of 100, a share of 1
// gives 100, which becomes 99.
Color32 ColorAt(const Texture& picture, Vec2 share) {
  const auto along = [](float part, int size) {
    return std::clamp(static_cast<int>(part * size), 0, size - 1);
  };
  const int x = along(share.x, picture.Width()), y = along(1 - share.y, picture.Height());
  const std::uint8_t* pixel = &picture.Pixels()[4 * static_cast<std::size_t>(y * picture.Width() + x)];
  return {pixel[0], pixel[1], pixel[2]};
}

// Paints a picture on a mesh: materials don't support pictures, so the mesh is divided finely, and each
// vertex gets a colour.
std::shared_ptr<Mesh> Paint(const Texture& picture, float stroke) {
  auto canvas = std::make_shared<Mesh>();
  canvas->AddBox(Vec3(0), kCanvas);
  std::vector<Vec3> places = canvas->Vertices();
  canvas->RefineAround(Vec3(0), kCanvas.x, stroke, places);
  std::vector<Color32> colors;
  // Runs after the refinement, because each vertex needs its own colour, in the same order. x =
  // 0.32 gives 0.32 / 1.28 + 0.5 = 0.75 of the picture's width.
  for (const Vec3& place : canvas->Vertices())
    colors.push_back(ColorAt(picture, Vec2(place) / Vec2(kCanvas) + 0.5f));
  canvas->SetColors(std::move(colors));
  return canvas;
}

struct Canvas {
  std::shared_ptr<Mesh> fine, coarse;
};

Canvas PaintBoth(const std::string& path) {
  const auto found = Resources::Load<Texture>(path);
  // A copy, so that its pixels are freed afterwards.
  const Texture picture = found ? *found : Texture(1, 1, Color::White);
  return {Paint(picture, kFine), Paint(picture, kCoarse)};
}

const std::vector<Canvas>& Canvases() {
  static const auto canvases = [] {
    std::vector<Canvas> painted;
    for (const MatchMap& map : MatchMaps()) painted.push_back(PaintBoth(map.picture));
    return painted;
  }();
  return canvases;
}

void ShowFromAfar(const std::shared_ptr<Mesh>& coarse, MeshRenderer& fine) {
  auto& far = fine.Owner().Add<MeshRenderer>();
  far.mesh = coarse;
  auto& detail = fine.Owner().Add<DetailGroup>();
  // Ordered from near to far; the 0 keeps the coarse mesh at any greater distance.
  detail.levels = {{kNear, {&fine}}, {0, {&far}}};
  detail.size = kCanvas.y;
}

void BuildPainting(SceneObject& root) {
  Instantiate(TemplateAt("Props/PictureFrame"), &root);
  auto& frame = root.Add<PictureFrameSetup>();
  frame.Horizontal = frame.Vertical = std::make_shared<Material>();
  for (const Canvas& canvas : Canvases()) {
    auto& picture = root.AddChild("Picture").Add<MeshRenderer>();
    picture.mesh = canvas.fine;
    // Otherwise the fine mesh is shown at any distance.
    if (Quality::Shared().textureLimit > 0) ShowFromAfar(canvas.coarse, picture);
    frame.Pictures.emplace_back(&picture.Owner());
  }
}

}

void RegisterPaintings() {
  Template::Register("Props/Painting", BuildPainting);
}

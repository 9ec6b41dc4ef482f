/*
 * Draws each text mesh as one flat rectangle whose texture holds the opacity of its letters.
 * Draw() gets that texture from PictureOf(), which paints it anew only if text, font or alignment
 * differ from the cached entry, and places it with the owner's transform. BeginFrame() belongs
 * once before the draws of a frame, so that usedIn tells which entries are still needed.
 */
#include "engine/window/world/world_texts.h"

#include "engine/window/text/text_layout.h"

namespace {

constexpr float kPixelsOfLine = 64;
constexpr int kBorder = 2;  // transparent pixels around the letters

// Vertex numbers 0 to 3 give the corners (0,0), (1,0), (0,1) and (1,1), the order of a triangle
// strip, so no vertex data is needed.
constexpr const char* kWorldTextVertex = R"(
uniform mat4 toScreen;
uniform vec3 corner, across, along;
out vec2 at;
void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = toScreen * vec4(corner + across * at.x + along * at.y, 1);
}
)";
constexpr const char* kWorldTextFragment = R"(
uniform sampler2D letters;
uniform vec4 color;
in vec2 at;
out vec4 seen;
void main() { seen = color * texture(letters, vec2(at.x, 1 - at.y)).a; }
)";

struct Sheet {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // only the opacity is used

  void Add(const FontFace::Picture& glyph, int left, int top) {
    for (int y = 0; y < glyph.height; ++y) {
      for (int x = 0; x < glyph.width; ++x) {
        const int column = left + x, row = top + y;
        if (column < 0 || row < 0 || column >= width || row >= height) continue;
        auto& pixel = pixels[(row * width + column) * 4 + 3];
        // Where glyphs overlap, the stronger cover wins, so a later glyph's empty pixels can't
        // erase an earlier one.
        pixel = std::max(pixel, glyph.cover[y * glyph.width + x]);
      }
    }
  }
};

}

WorldTexts::WorldTexts() : program_(kWorldTextVertex, kWorldTextFragment) {}

void WorldTexts::BeginFrame() {
  // Comes before the counter moves on, while frame_ is still the number that the last frame's
  // draws stored.
  std::erase_if(known_, [this](const auto& one) { return one.second.usedIn != frame_; });
  ++frame_;
}

const WorldTexts::Known& WorldTexts::PictureOf(const TextMesh& mesh) {
  Known& known = known_[&mesh];
  known.usedIn = frame_;
  // Size and colour aren't compared, because Draw() applies them without touching the picture.
  if (known.picture && known.text == mesh.text && known.font == mesh.font &&
      known.alignment == mesh.alignment)
    return known;
  known.text = mesh.text, known.font = mesh.font, known.alignment = mesh.alignment;

  // In an area of size 0, the letters are placed around the origin.
  constexpr Anchor kAnchors[] = {Anchor::Left, Anchor::Center, Anchor::Right};
  const Anchor anchor = kAnchors[static_cast<int>(mesh.alignment)];
  TextLook look;
  look.text = mesh.text, look.font = mesh.font.get();
  look.size = kPixelsOfLine, look.alignment = anchor;
  const LaidText laid = LayOut(look);
  // Here y points down. A text of 100 by 40 with a share of 0.5 starts at (-52, -22). Its sheet is
  // 105 by 45, where the extra pixel makes up for a fraction that the cast cuts off.
  const Vec2 upperLeft = -laid.size * Vec2(ShareOf(anchor).x, 0.5f) - Vec2(kBorder);
  Sheet sheet{
      static_cast<int>(laid.size.x) + 2 * kBorder + 1, static_cast<int>(laid.size.y) + 2 * kBorder + 1, {}};
  sheet.pixels.resize(static_cast<std::size_t>(sheet.width * sheet.height) * 4);
  for (const LaidGlyph& glyph : laid.glyphs) {
    const auto picture = glyph.glyph.face->Draw(glyph.glyph.glyph, glyph.size, glyph.slanted, 0);
    const Vec2 pen = glyph.pen - upperLeft;
    sheet.Add(picture, RoundToInt(pen.x) + picture.left, RoundToInt(pen.y) - picture.top);
  }
  known.picture = GpuTexture(sheet.width, sheet.height, GL_RGBA8, sheet.pixels.data());
  // In the object's space y points up, so the same example has its lower edge at 22 - 45 = -23.
  known.corner = {upperLeft.x, -upperLeft.y - static_cast<float>(sheet.height)};
  return known;
}

void WorldTexts::Draw(const Camera& camera, const Eye& eye) {
  for (const TextMesh* mesh : TextMesh::All()) {
    const SceneObject& owner = mesh->Owner();
    if (mesh->text.empty() || !(camera.layers & LayerBit(owner.layer))) continue;
    const Known& known = PictureOf(*mesh);
    const float metres = mesh->size / kPixelsOfLine;
    const Vec3 origin = owner.Position();
    const auto inWorld = [&](Vec2 pixels) { return owner.ToWorld(Vec3(pixels * metres, 0)); };
    program_.Use();
    program_.Set("toScreen", eye.toScreen);
    program_.Set("corner", inWorld(known.corner));
    // ToWorld() converts points, so the origin is subtracted to leave only the edge's direction
    // and length.
    program_.Set("across", inWorld({known.picture.Width(), 0}) - origin);
    program_.Set("along", inWorld({0, known.picture.Height()}) - origin);
    program_.Set("color",
                 Vec4(Vec3(mesh->color.r, mesh->color.g, mesh->color.b) * mesh->color.a, mesh->color.a));
    known.picture.Use(0);
    program_.Set("letters", 0);
    shape_.Draw(GL_TRIANGLE_STRIP, 4);
  }
}

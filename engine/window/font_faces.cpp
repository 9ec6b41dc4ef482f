/*
 * Finds the face that has a character, measures its glyphs and renders them with FreeType.
 * FindGlyph tries a text's own font, then the standard files, and opens faces on demand through
 * the two FaceOf caches. These caches and the library live until the process ends, so pointers to
 * faces stay valid. Draw changes the size and the glyph slot of the shared face, so two threads
 * can't draw from one face at once.
 */
#include "engine/window/font_faces.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace {

// The second one of each brings Arabic and whatever else the first one lacks.
constexpr const char* kPlainFiles[] = {"/usr/share/fonts/truetype/play/Play-Regular.ttf",
                                       "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"};
constexpr const char* kBoldFiles[] = {"/usr/share/fonts/truetype/play/Play-Bold.ttf",
                                      "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"};
constexpr FT_Fixed kSlant = 0x3800;  // of 0x10000: some 12 degrees

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

int facesMade = 0;

// Opens a file at its first use. A file that can't be read is kept too, so its warning is logged
// once.
const FontFace& FaceOf(const std::string& file) {
  static auto& faces = *new std::unordered_map<std::string, FontFace>;
  return faces.try_emplace(file, file).first->second;
}

// Remembers the face by the font's path, which saves looking on the disk for the right ending at
// each character.
const FontFace& FaceOf(const Font& font) {
  static auto& faces = *new std::unordered_map<std::string, const FontFace*>;
  const FontFace*& face = faces[font.Path()];
  if (!face) {
    const auto path = Files::ContentFolder() / font.Path();
    face = &FaceOf(path.string() + (Files::Exists(path.string() + ".ttf") ? ".ttf" : ".otf"));
  }
  return *face;
}

}

FontFace::FontFace(const std::string& file) : number_(facesMade++) {
  if (FT_New_Face(Library(), file.c_str(), 0, &face_) == 0) return;
  face_ = nullptr;
  Log::Warning("The font " + file + " can't be read");
}
FontFace::~FontFace() {
  if (face_) FT_Done_Face(face_);
}

std::uint32_t FontFace::GlyphOf(char32_t character) const {
  return face_ ? FT_Get_Char_Index(face_, character) : 0;
}

float FontFace::Advance(std::uint32_t glyph) const {
  FT_Fixed units = 0;
  if (!face_ || FT_Get_Advance(face_, glyph, FT_LOAD_NO_SCALE, &units) != 0) return 0;
  // With 2048 units per EM, an advance of 1024 gives 0.5: half the text's size.
  return static_cast<float>(units) / static_cast<float>(face_->units_per_EM);
}

float FontFace::Kerning(std::uint32_t left, std::uint32_t right) const {
  FT_Vector units{0, 0};
  if (!face_ || !FT_HAS_KERNING(face_)) return 0;
  FT_Get_Kerning(face_, left, right, FT_KERNING_UNSCALED, &units);
  return static_cast<float>(units.x) / static_cast<float>(face_->units_per_EM);
}

FontFace::Picture FontFace::Draw(std::uint32_t glyph, float pixels, bool slanted, float shift) const {
  Picture picture;
  // FreeType counts in 64ths of a point, and at 72 dots per inch a point is a pixel: 12.5 pixels
  // become 800.
  if (!face_ || FT_Set_Char_Size(face_, 0, std::lround(pixels * 64), 72, 72) != 0) return picture;
  // Light hinting sets the letters on whole rows and leaves their widths alone.
  if (FT_Load_Glyph(face_, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return picture;
  const FT_GlyphSlot slot = face_->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return picture;
  if (slanted) {
    // Moves each point right by 0x3800 / 0x10000 = 0.21875 of its height: 16 pixels above the
    // baseline, that is 3.5 pixels.
    const FT_Matrix slant{0x10000, kSlant, 0, 0x10000};
    FT_Outline_Transform(&slot->outline, &slant);
  }
  FT_Outline_Translate(&slot->outline, std::lround(shift * 64), 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return picture;
  const FT_Bitmap& bitmap = slot->bitmap;
  picture.width = static_cast<int>(bitmap.width), picture.height = static_cast<int>(bitmap.rows);
  picture.left = slot->bitmap_left, picture.top = slot->bitmap_top;
  for (int row = 0; row < picture.height; ++row) {
    // FreeType may pad its rows, so step by the pitch but copy just the width.
    const std::uint8_t* from = bitmap.buffer + row * bitmap.pitch;
    picture.cover.insert(picture.cover.end(), from, from + picture.width);
  }
  return picture;
}

FontGlyph FindGlyph(const Font* font, bool bold, char32_t character) {
  if (font) {
    const FontFace& own = FaceOf(*font);
    if (const std::uint32_t glyph = own.GlyphOf(character)) return {&own, glyph};
  }
  FontGlyph missing;
  for (const std::string file : bold ? kBoldFiles : kPlainFiles) {
    const FontFace& face = FaceOf(file);
    if (const std::uint32_t glyph = face.GlyphOf(character)) return {&face, glyph};
    // If no file has the character, the first standard face is returned with glyph 0, the font's
    // sign for a missing character.
    if (!missing.face) missing.face = &face;
  }
  return missing;
}

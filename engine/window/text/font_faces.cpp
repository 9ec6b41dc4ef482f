#include "engine/window/text/font_faces.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace {

// The standard fonts, in the syntax of fontconfig. If one is missing, the system chooses the most similar
// font. The first has all languages except Arabic. Debian contains it twice; this selects the version with
// hinting. Arial and its substitutes are as wide. The second font has the joined forms of Arabic letters, and
// signs that the first one lacks.
constexpr const char* kWishes[] = {"Play,Arial:lang=ru:fonthashint=true", "DejaVu Sans:charset=fe80-fefc"};
constexpr FT_Fixed kSlant = 0x3800;  // of 0x10000: about 12 degrees

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

int facesMade = 0;

const FontFace& FaceOf(const std::string& file, int index = 0) {
  static auto& faces = *new std::map<std::pair<std::string, int>, FontFace>;
  return faces.try_emplace({file, index}, file, index).first->second;
}

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

const FontFace& Nearest(FcConfig* fonts, const std::string& wish) {
  const Owned<FcPattern> wanted(FcNameParse(reinterpret_cast<const FcChar8*>(wish.c_str())),
                                FcPatternDestroy);
  FcConfigSubstitute(fonts, wanted.get(), FcMatchPattern);
#if FC_VERSION < 21700
  FcDefaultSubstitute(wanted.get());
#else  // the older function would load the shared list
  FcConfigSetDefaultSubstitute(fonts, wanted.get());
#endif
  FcResult result = FcResultNoMatch;
  const Owned<FcPattern> found(FcFontMatch(fonts, wanted.get(), &result), FcPatternDestroy);
  FcChar8* file = nullptr;
  int index = 0;
  if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch) return FaceOf("");
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
  return FaceOf(reinterpret_cast<const char*>(file), index);
}

using StandardFaces = std::array<const FontFace*, std::size(kWishes)>;

// In the order in which they are searched for a character.
const StandardFaces& FacesOf(bool bold) {
  static const auto faces = [] {
    std::array<StandardFaces, 2> found{};
    // A separate list, because the shared one is never freed.
    const Owned<FcConfig> fonts(FcInitLoadConfigAndFonts(), FcConfigDestroy);
    for (std::size_t i = 0; i < std::size(kWishes); ++i) {
      found[false][i] = &Nearest(fonts.get(), kWishes[i]);
      found[true][i] = &Nearest(fonts.get(), kWishes[i] + std::string(":bold"));
    }
    return found;
  }();
  return faces[bold];
}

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

FontFace::FontFace(const std::string& file, int index) : number_(facesMade++) {
  if (FT_New_Face(Library(), file.c_str(), index, &face_) == 0) return;
  face_ = nullptr;
  Log::Warning(file.empty() ? "This system has no fonts, so texts are invisible"
                            : "The font " + file + " can't be read");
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
  if (!face_ || FT_Set_Char_Size(face_, 0, std::lround(pixels * 64), 72, 72) != 0) return picture;
  // Light hinting aligns letters with whole rows of pixels, and doesn't change their widths.
  if (FT_Load_Glyph(face_, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return picture;
  const FT_GlyphSlot slot = face_->glyph;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return picture;
  if (slanted) {
    const FT_Matrix slant{0x10000, kSlant, 0, 0x10000};
    FT_Outline_Transform(&slot->outline, &slant);
  }
  FT_Outline_Translate(&slot->outline, std::lround(shift * 64), 0);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return picture;
  const FT_Bitmap& bitmap = slot->bitmap;
  picture.width = static_cast<int>(bitmap.width), picture.height = static_cast<int>(bitmap.rows);
  picture.left = slot->bitmap_left, picture.top = slot->bitmap_top;
  for (int row = 0; row < picture.height; ++row) {
    const std::uint8_t* from = bitmap.buffer + row * bitmap.pitch;
    picture.cover.insert(picture.cover.end(), from, from + picture.width);
  }
  return picture;
}

FontGlyph FindGlyph(const Font* font, bool bold, char32_t character) {
  if (character == U'\u3000') character = U' ';  // the space of East Asian keyboards, which no font here has
  if (font) {
    const FontFace& own = FaceOf(*font);
    if (const std::uint32_t glyph = own.GlyphOf(character)) return {&own, glyph};
  }
  // The font "Play" has the last letter of Greek names, but without shape or width: use the next font for it.
  // For characters that no font has, use the last font, which shows a box. In "Play", they would be
  // invisible, so that some names would look empty.
  FontGlyph nearest;
  for (const FontFace* face : FacesOf(bold)) {
    const std::uint32_t glyph = face->GlyphOf(character);
    if (glyph && face->Advance(glyph) > 0) return {face, glyph};
    if (glyph || !nearest.glyph) nearest = {face, glyph};
  }
  return nearest;
}

/*
 * Paints one frame by walking through the shown objects and gathering their shapes, pictures and
 * letters as quads, which reach the screen when `quads_` is drawn. Whatever bypasses or reads the
 * screen directly, such as models or the copy for fading colours, must first draw the quads
 * gathered so far, or the order from back to front would break. Each object passes through its own
 * look, its image, its text and its models, in this order. Labels with a box lie below all
 * objects, the others above everything, even the pointer.
 */
#include "engine/window/widgets/canvas_painter.h"

#include "engine/input/input.h"
#include "engine/picture/material.h"
#include "engine/time/time.h"
#include "engine/ui/frame_label.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"
#include "engine/ui/placement.h"
#include "engine/ui/pointer.h"
#include "engine/ui/visual_order.h"
#include "engine/window/world/world_painter.h"

namespace {

constexpr float kSmallestRounded = 24;  // units; thinner shapes have no rounded corners
constexpr float kMissing = 0.12f;       // opacity of the area that replaces a missing picture
// Materials with this value remove colour from everything behind them.
constexpr std::string_view kSaturation = "_Saturate";
constexpr double kBlink = 0.53;       // seconds for which the caret is visible, and then invisible
constexpr float kCaretWidth = 2.5f;   // units
constexpr float kSelected = 0.4f;     // opacity of the colour over a selected text
constexpr float kLabelShare = 0.75f;  // size of a label's text, as a share of the label's height
constexpr float kLargestLabel = 26, kLabelInset = 8;  // pixels
constexpr float kPointerSize = 0.025f;                // share of the screen's height

// The result only views the string of `text`, which must outlive it. `shrinks` keeps its default,
// true, so PaintTyped has to turn it off.
TextLook LookOf(const Text& text, Vec2 area) {
  return {.text = text.text,
          .font = text.font.get(),
          .size = text.size,
          .color = text.color,
          .alignment = text.alignment,
          .rich = text.rich,
          .wraps = text.wraps,
          .area = area};
}

// Rounded corners on an area that fills the screen would let the background show through.
float CornerOf(const Spot& spot) {
  const bool small = std::min(spot.rect.width, spot.rect.height) < kSmallestRounded;
  return small || spot.CoversScreen() ? 0 : Look::kCorner;
}

}

void CanvasPainter::Paint(Vec2 screen) {
  atlas_.BeginFrame();
  sprites_.BeginFrame();
  texts_.BeginFrame();
  quads_.Begin(screen);
  PaintLabels(screen, true);
  EachShown([this](const ShownObject& shown) {
    PaintObject(shown);
    return shown.clip.width > 0 && shown.clip.height > 0;
  });
  if (Input::PointerIsSteered()) PaintPointer(screen);
  PaintLabels(screen, false);
  // Draws what was gathered since the last Draw; without this, the end of the frame would be
  // missing.
  quads_.Draw(atlas_);
}

void CanvasPainter::PaintObject(const ShownObject& shown) {
  if (shown.opacity <= 0 || shown.clip.width <= 0 || shown.clip.height <= 0) return;
  // Compares the bounding rectangle in pixels, so a rotated object may pass although none of it is
  // visible.
  if (!shown.space.Around(shown.rect).Overlaps(shown.clip)) return;
  const Spot spot{shown.space, shown.rect, shown.clip, shown.opacity};
  const DrawnWidgets widgets(shown.object);
  const bool done = PaintOwnLook(brush_, shown.object, widgets, spot);
  if (widgets.image && !done) PaintImage(*widgets.image, spot);
  if (widgets.text) PaintText(*widgets.text, spot);
  PaintModelsBelow(shown, spot);
}

void CanvasPainter::PaintImage(const Image& image, Spot spot) {
  // Such a material replaces the picture entirely: sprite, tint and fill are ignored. A value of
  // 0.3 takes away 0.7 of the colour.
  if (image.material && image.material->Floats().Contains(std::string(kSaturation))) {
    return FadeColors(spot, 1 - Clamp01(image.material->GetFloat(kSaturation)));
  }
  const float fill = Clamp01(image.fill);
  if (fill == 0) return;
  const bool around = image.fillFrom == Image::Fill::Around;
  if (!around && fill < 1) {
    Rect part = spot.rect;
    (image.fillFrom == Image::Fill::FromLeft ? part.width : part.height) *= fill;
    // Cuts the clip instead of the rectangle, so that the picture is not squeezed: at a fill of
    // 0.25, a picture 200 wide keeps its size, but only its first 50 units are visible.
    spot.clip = spot.clip.Intersection(spot.space.Around(part));
  }
  const float turn = around ? fill : 1;
  if (image.sprite) return PaintPicture(image, spot, turn);
  // With neither a picture nor a colour, it is only a faint area.
  const Color color = image.tint == Color::White ? Color::White.WithAlpha(kMissing) : image.tint;
  brush_.Fill(spot, spot.rect, color, {.radius = CornerOf(spot), .turn = turn});
}

void CanvasPainter::FadeColors(const Spot& spot, float grey) {
  if (grey <= 0) return;
  // Without this, the copy would lack everything gathered since the last Draw. It also draws the
  // quad of an earlier call, which still refers to `behind_`, before that is overwritten.
  quads_.Draw(atlas_);
  const auto width = static_cast<int>(Screen::Size().x), height = static_cast<int>(Screen::Size().y);
  // The texture is kept between frames and only replaced when the screen's size changes.
  if (behind_.Width() != width || behind_.Height() != height) behind_ = GpuTexture(width, height, GL_RGBA8);
  behind_.CopyScreen();
  Quad quad;
  quad.right = {width, 0}, quad.up = {0, height};
  quad.layer = Quad::kOwnInGrey;
  quad.top = quad.bottom = Color::White.WithAlpha(grey * spot.opacity);
  // The quad spans the whole screen, so that each pixel of the copy stays in its place; only the
  // clip limits it to the image.
  const Rect area = spot.clip.Intersection(spot.space.Around(spot.rect));
  quad.clip = {area.Min(), area.Max()};
  quad.softness = 0;
  quads_.Add(quad, &behind_);
}

void CanvasPainter::PaintPicture(const Image& image, const Spot& spot, float turn) {
  const Sprites::Picture picture = sprites_.Find(*image.sprite);
  if (picture.place) {
    brush_.Stretch(spot, spot.rect, *picture.place, image.tint, turn);
  } else if (picture.own) {
    // If the picture is still to come, neither this nor the faint area is drawn, and the place
    // stays empty for now.
    brush_.Stretch(spot, spot.rect, *picture.own, picture.isOpaque, image.tint, turn);
  } else if (!picture.comes) {
    const Color faint = image.tint.WithAlpha(image.tint.a * kMissing);
    brush_.Fill(spot, spot.rect, faint, {.radius = CornerOf(spot), .turn = turn});
  }
}

void CanvasPainter::PaintText(const Text& text, Spot spot) {
  spot.opacity *= OpacityByControl(text.Owner());
  const SceneObject* parent = text.Owner().Parent();
  const InputField* field = parent ? DrawnWidgets(*parent).field : nullptr;
  // Only the text that the field itself names is treated as typed; other texts below the field are
  // painted as usual.
  if (field && field->shownText.Get() == &text) return PaintTyped(text, *field, spot);
  texts_.Paint(&text, LookOf(text, spot.rect.Size()), spot, text.shadow);
}

// A typed text starts at the side from which it is read. If it doesn't fit into the field, its start moves
// out of view there, so that its end is visible.
void CanvasPainter::PaintTyped(const Text& text, const InputField& field, Spot spot) {
  TextLook look = LookOf(text, spot.rect.Size());
  look.shrinks = false;
  // Must happen before the rectangle moves below, or the clip would move along and letters would
  // stick out of the field.
  spot.clip = spot.clip.Intersection(spot.space.Around(spot.rect));
  const bool fromRight = BeginsAtRight(text.text);
  const float beyond = text.PreferredSize().x - spot.rect.width;
  const bool isTooLong = beyond > 0 && !text.wraps;
  if (isTooLong || look.alignment == Anchor::Left) look.alignment = fromRight ? Anchor::Right : Anchor::Left;
  // A text of 260 in a field of 200 moves by 62.5, so that it ends 2.5 before the edge and leaves
  // room for the caret. Without focus, its start stays visible.
  if (isTooLong && field.Focused()) spot.rect.x += (beyond + kCaretWidth) * (fromRight ? 1.0f : -1.0f);
  const LaidText& laid = texts_.Paint(&text, look, spot, text.shadow);
  // A selection replaces the caret.
  if (field.AllSelected()) return PaintSelection(laid, spot, fromRight);
  const bool seen = std::fmod(Time::RealNow(), 2 * kBlink) < kBlink;
  if (field.Focused() && seen) PaintCaret(laid, spot, fromRight);
}

void CanvasPainter::PaintCaret(const LaidText& text, const Spot& spot, bool fromRight) {
  // `end.y` counts downwards from the top of the area, but the space's y points upwards. The caret
  // reaches from a fifth of the text's size below the baseline to four fifths above it.
  const float height = text.endSize, baseline = spot.rect.Max().y - text.end.y;
  const float left = spot.rect.x + text.end.x - (fromRight ? kCaretWidth : 0);
  brush_.Fill(spot, {left, baseline - height * 0.2f, kCaretWidth, height}, Look::kAccent, {});
}

void CanvasPainter::PaintSelection(const LaidText& text, const Spot& spot, bool fromRight) {
  const float height = text.endSize, baseline = spot.rect.Max().y - text.end.y;
  // `end` is the left end of a right-to-left text, but the right end of any other: with a width of
  // 120 and an end at 150, the latter is marked from 30 to 150.
  const float left = spot.rect.x + text.end.x - (fromRight ? 0 : text.size.x);
  brush_.Fill(spot, {left, baseline - height * 0.2f, text.size.x, height}, Look::kAccent.WithAlpha(kSelected),
              {});
}

void CanvasPainter::PaintModelsBelow(const ShownObject& shown, const Spot& spot) {
  // Returning early also spares objects without models the extra Draw, which is only needed to
  // keep earlier quads behind the models.
  if (!HasModels(shown.object)) return;
  quads_.Draw(atlas_);
  PaintModels(shown.object, spot.space.Around(spot.rect), spot.clip, spot.opacity);
}

// The pointer of a gamepad, for which the system shows no cursor. Draws a frame around the control that a
// press would reach, or a ring if there is none.
void CanvasPainter::PaintPointer(Vec2 screen) {
  const float size = screen.y * kPointerSize, width = size / 6;
  const Vec2 at = Input::PointerPosition();
  const SceneObject* control = Pointer::ControlAt(at);
  Spot spot;
  spot.rect = control ? ScreenRectOf(*control) : Rect{at.x - size / 2, at.y - size / 2, size, size};
  spot.clip = {0, 0, screen.x, screen.y};
  // The black outline is twice as wide as the white one painted over it, so a dark edge remains
  // that stands out on bright backgrounds.
  brush_.Fill(spot, spot.rect, Color::Black.WithAlpha(0.5f), {.radius = size / 2, .border = 2 * width});
  brush_.Fill(spot, spot.rect, Color::White, {.radius = size / 2, .border = width});
}

// The y coordinates of labels count from the upper edge of the screen.
void CanvasPainter::PaintLabels(Vec2 screen, bool boxed) {
  for (const ShownLabel& label : FrameLabels()) {
    if (label.boxed != boxed) continue;
    Spot spot;
    // On a screen 1080 high, a label at y 10 with height 30 gets its lower edge at 1040.
    spot.rect = {label.rect.x, screen.y - label.rect.y - label.rect.height, label.rect.width,
                 label.rect.height};
    spot.clip = {0, 0, screen.x, screen.y};
    if (label.boxed)
      brush_.Fill(spot, spot.rect, Look::kInset.WithAlpha(0.8f), {.radius = Look::kCorner / 2});
    // Only after the box is filled, so that the text is inset but the box is not.
    if (label.boxed) spot.rect.x += kLabelInset, spot.rect.width -= 2 * kLabelInset;
    // A label 20 high gets text of size 15, one 40 high is held at 26. Since it has no markup, a
    // long label can shrink far below half its size to fit.
    const TextLook look{.text = label.text,
                        .size = std::min(label.rect.height * kLabelShare, kLargestLabel),
                        .color = label.color,
                        .alignment = Anchor::Left,
                        .rich = false,
                        .area = spot.rect.Size()};
    // A label without a box has a shadow instead, to stay legible on whatever lies behind it.
    texts_.Paint(&label, look, spot, Color::Black.WithAlpha(label.boxed ? 0 : 0.6f));
  }
}

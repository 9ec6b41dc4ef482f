/*
 * Builds a text on its own canvas below the console and rewrites it whenever the frame rate has a
 * new average. The memory and ping counters are polled only at those moments, and only in the
 * modes that show them.
 */
#include "game/framework/console/figures_overlay.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/ui/canvas.h"

namespace {

constexpr int kOrder = 10'000;

}

void FiguresOverlay::Show(SceneObject& console) {
  // Makes repeated calls harmless: a second one would otherwise add another canvas.
  if (ui_fps_root) return;
  ui_fps_root = &console.AddChild("fps");
  ui_fps_root->Add<Canvas>().order = kOrder;
  text_fps = &ui_fps_root->AddChild("text").Add<Text>();
  text_fps->place = Place::Fill();
  text_fps->alignment = Anchor::Top;
  text_fps->size = 14;
  text_fps->text = "fps";
}

void FiguresOverlay::Hide() {
  Destroy(ui_fps_root.Get());
}

void FiguresOverlay::Refresh(int mode) {
  if (ui_fps_root && fps.Update()) text_fps->text = Figures(mode);
}

std::string FiguresOverlay::Figures(int mode) {
  std::string text = Format("{0:F0}", fps.current);
  if (mode == 2 || mode == 3) {
    // The result isn't needed, because ToString repeats the previous sample if no new one is due.
    memoryCounter.Update(1);
    text += ";  " + memoryCounter.ToString();
  }
  if (mode == 3) {
    pingCounter.Update(1);
    text += ";  " + pingCounter.ToString();
  }
  return text;
}

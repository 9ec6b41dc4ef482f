// The backgrounds of the pages: the yard behind the first page, and a quiet evening sky behind all others.
#include "content/menu/menu.h"
#include "content/scenes/dusk.h"
#include "engine/picture/camera.h"
#include "game/menu/shell/background.h"

using namespace MenuLook;

namespace {

// Opacity of the veil over the sky: only 18 percent of the picture's contrast comes through.
constexpr float kQuiet = 0.82f;
constexpr Color kViolet{0.11f, 0.05f, 0.19f, 1};  // colour during tournaments

// Hides the yard while a background picture covers it, so that it isn't rendered.
class Indoors : public Component {
 public:
  Ref<SceneObject> pictures;
  Ref<Camera> yard;

 private:
  void WhenEnabled() override { Stay(true); }
  void WhenDisabled() override { Stay(false); }
  // Nothing is counted here, so the last call wins. When one canvas replaces another, the old one
  // must go off before the new one comes on, or the yard would return behind the new page. The
  // checks allow for calls before the references are set.
  void Stay(bool inside) {
    if (pictures) pictures->SetActive(inside);
    if (yard) yard->SetEnabled(!inside);
  }
};

SceneObject& AddPicture(SceneObject& pictures, const std::string& name, Color veil) {
  SceneObject& picture = pictures.AddChild(name);
  PlaceOf(picture) = Place();
  AddDusk(picture);
  Plate(picture, "Calm", Place(), veil.WithAlpha(kQuiet));
  return picture;
}

}

// The pictures are created before the canvases and so lie behind them. At the start CanvasHome is
// on and the pictures are off, which leaves the yard in view.
BackgroundView& AddBackgrounds(SceneObject& screen, Camera& yard) {
  SceneObject& object = screen.AddChild("Backgrounds");
  PlaceOf(object) = Place();
  auto& view = object.Add<BackgroundView>();
  object.Add<BackgroundController>().SetView(view);

  SceneObject& pictures = object.AddChild("Pictures");
  PlaceOf(pictures) = Place();
  pictures.SetActive(false);
  view.bgCareer = &AddPicture(pictures, "bgCareer", Look::kGround);
  view.bgTournament = &AddPicture(pictures, "bgTournament", kViolet);
  // Both pictures fill the same area, and this one would cover the other.
  view.bgTournament->SetActive(false);

  const auto addCanvas = [&](const char* name) -> SceneObject& {
    SceneObject& canvas = object.AddChild(name);
    PlaceOf(canvas) = Place();
    return canvas;
  };
  // This canvas gets no Indoors, so the yard stays visible behind it.
  view._canvasHome = &addCanvas("CanvasHome");
  // The pairs hold pointers to the view's fields, so that the loop can fill them in.
  for (const auto& [canvas, name] : {std::pair{&view._canvasEquipment, "CanvasEquipment"},
                                     {&view._canvasCommon, "CanvasCommon"},
                                     {&view._canvasMainPage, "CanvasMainPage"}}) {
    *canvas = &addCanvas(name);
    (*canvas)->SetActive(false);
    // The canvas is already off here, so both references are set before it is first turned on.
    auto& indoors = (*canvas)->Add<Indoors>();
    indoors.pictures = &pictures;
    indoors.yard = &yard;
  }
  return view;
}

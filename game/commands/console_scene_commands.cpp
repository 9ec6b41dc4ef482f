// Commands for the scene and its graphics, for trying settings on a device. Changes last until the game ends.
#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/scenes.h"
#include "game/commands/console_commands.h"
#include "game/framework/scene/helpers/marks.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "game/match/hud/mini_map.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/rules/weather_controller.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kSwitch = " : Use argument (0 - off, 1 - on)";

// Kept here, because inactive objects can't be found by name.
Ref<SceneObject> miniMap, cameraGui, _findMe;

// --- baking ---

struct Baked {
  // The moving original. It tests as false once the scene has destroyed it, which BakeAll and
  // WakeAll rely on.
  Ref<SkinnedRenderer> figure;
  // The motionless copy on the same object, empty until the first Bake.
  Ref<MeshRenderer> still;
};
// The figures that are baked now; empty means that everything moves. It outlives a single command,
// so that WakeAll knows exactly which figures to turn on again.
std::vector<Baked> baked;

// Adds the copy to the figure's own object, with the same materials, so that it takes the figure's
// place without a visible change.
MeshRenderer& AddStill(const SkinnedRenderer& figure) {
  auto& still = figure.Owner().Add<MeshRenderer>();
  still.SetMaterials(figure.SharedMaterials());
  still.castsShadows = figure.castsShadows;  // the player's own head is only visible as a shadow
  return still;
}

void Bake(Baked& one) {
  // Baking again reuses the renderer. Without this check, each call would add another one to the
  // object.
  if (!one.still) one.still = &AddStill(*one.figure);
  // Each bake fills a new mesh with the current pose and drops this renderer's hold on the
  // previous one.
  one.still->mesh = std::make_shared<Mesh>();
  one.figure->Bake(*one.still->mesh);
  // Turned off last, after its pose has been read. If it stayed on, the moving figure and its copy
  // would be drawn on top of each other.
  one.figure->SetEnabled(false);
}

void BakeAll() {
  std::erase_if(baked, [](const Baked& one) { return !one.figure; });  // destroyed since the last call
  // Figures are only collected when none are left in the list. With three baked, one destroyed and
  // a new one spawned, the next call renews the remaining two and ignores the new one until
  // WakeAll has emptied the list.
  if (baked.empty()) {
    for (SkinnedRenderer* figure : FindAll<SkinnedRenderer>()) {
      // Skips figures that are already off; WakeAll would otherwise show something that the game
      // had hidden.
      if (figure->Enabled()) baked.push_back({figure, {}});
    }
  }
  std::ranges::for_each(baked, Bake);
}

void WakeAll() {
  // Empties the list before the loop, so the next BakeAll collects the figures afresh and a second
  // WakeAll has nothing to do.
  for (const Baked& one : std::exchange(baked, {})) {
    if (one.figure) one.figure->SetEnabled(true);
    Destroy(one.still.Get());
  }
}

// --- resolutions ---

struct Resolution {
  // `number` is what the developer types. It is usually the width, but two entries are 1280 wide,
  // so 1280960 selects 1280 x 960. The numbers must differ, as the search stops at the first
  // match.
  int number, width, height;
  const char* name;
};
constexpr Resolution kResolutions[] = {
    {640, 640, 360, " : (640x360)"},
    {1024, 1024, 768, " : (1024x768)"},
    {1280, 1280, 720, " : HD (1280x720)"},
    {1280960, 1280, 960, " : HD (1280x960)"},
    {1440, 1440, 1080, " : HD (1440x1080)"},
    {1600, 1600, 1200, " : HD (1600x1200)"},
    {1920, 1920, 1080, " : FullHD (1920x1080)"},
};
// The resolution before the first change by CMDScreenResolution. Zero means that it hasn't been
// remembered yet.
Vec2 oldScreenResolution{0};

// Goes back to the remembered resolution. If there is none, nothing has been changed yet, so the
// current one is remembered and left alone. Starting at 1920 x 1080, "1280" and then "0" lead back
// to 1920 x 1080.
std::string UseOldResolution() {
  Quality& quality = Quality::Shared();
  if (oldScreenResolution == Vec2(0)) {
    oldScreenResolution = quality.Resolution();
  } else {
    quality.SetResolution(static_cast<int>(oldScreenResolution.x), static_cast<int>(oldScreenResolution.y));
  }
  return " : Default" + ToText(oldScreenResolution.x) + "x" + ToText(oldScreenResolution.y);
}

}

// --- graphics quality ---

std::string CMDPostFx(const CommandWords& words) {
  const Ref<SceneController> scene = Wanted<SceneController>();
  // Checked here, so that a scene without the controller gives a readable reply instead of
  // aborting the command.
  if (!scene) return "SceneController is null";
  return WithNumber(words, "PostFx", " : Use argument (0 - disable, 1 - enable)", [&](int set) {
    // A negative number leaves the effects alone, but is still repeated in the reply.
    if (set >= 0) scene->ForcedPostFxEnable(set);
    return " : " + ToText(set);
  });
}

std::string CMDShadow(const CommandWords& words) {
  return WithNumber(words, "Shadow Distance", " : Use argument (distance 0 - 300)", [](int metres) {
    // Only the lower end is enforced. The 300 in the usage text is a suggestion: 500 is taken as
    // it is.
    metres = std::max(metres, 0);
    Quality::Shared().shadowDistance = static_cast<float>(metres);
    return " : " + ToText(metres);
  });
}

std::string CMDNearShadow(const CommandWords& words) {
  return WithNumber(words, "Shadow Near", " : Use argument (distance 0 - 300)", [](int tenths) {
    tenths = std::max(tenths, 0);
    // The argument is in tenths, because only whole numbers can be typed: 25 gives an offset of
    // 2.5. The reply repeats the 25.
    Quality::Shared().shadowNearOffset = static_cast<float>(tenths) * 0.1f;
    return " : " + ToText(tenths);
  });
}

std::string CMDMipMaps(const CommandWords& words) {
  return WithNumber(words, "MipMaps Levels",
                    " : Use argument (1 - Full Res, 2 - Half Res, 3 - Quarte Res, 4 - Eighthll Res)",
                    [](int level) {
                      constexpr std::array names{"Full", "Half", "Quarte", "Eighthll"};
                      // Turns the level into the number of times the texture size is halved: 1
                      // gives 0 and 3 gives 2, a quarter. The clamp also keeps the index inside
                      // the four names, so 9 acts like 4.
                      const int halvings = std::clamp(level, 1, 4) - 1;
                      Quality::Shared().textureLimit = halvings;
                      return Format(" : {0} Res", names.at(static_cast<std::size_t>(halvings)));
                    });
}

std::string CMDPixelCount(const CommandWords& words) {
  return WithNumber(words, "PixelCount ", " : Use argument (count of lights)", [](int count) {
    count = std::max(count, 0);
    Quality::Shared().pixelLights = count;
    return " : " + ToText(count);
  });
}

std::string CMDLod(const CommandWords& words) {
  return WithNumber(words, "ShaderLod", " : Use argument (100 - 1000)", [](int level) {
    // Lower levels are raised to 100, so 50 gives 100. There is no upper limit here.
    level = std::max(level, 100);
    Quality::Shared().shaderLevel = level;
    return " : " + ToText(level);
  });
}

std::string CMDSetQuality(const CommandWords& words) {
  return WithNumber(words, "Set Quality", " : Use argument (0 - by the device, 1 - 6)", [](int level) {
    QualityController::Instance()->SetDeviceQualitySettings(
        static_cast<std::uint8_t>(std::clamp(level, 0, 6)));
    return std::string();
  });
}

std::string CMDScreenResolution(const CommandWords& words) {
  return WithNumber(words, "SetResolution ",
                    " : Use argument (1 - SetResolution HD, 0 - SetResolution Defaul)",
                    [](int number) -> std::string {
                      if (number <= 0) return UseOldResolution();
                      Quality& quality = Quality::Shared();
                      // Remembered only once, before the first change. Otherwise, a second switch
                      // would store a resolution that this command had set itself.
                      if (oldScreenResolution == Vec2(0)) oldScreenResolution = quality.Resolution();
                      const auto* chosen = std::ranges::find(kResolutions, number, &Resolution::number);
                      // A number that isn't in the table, such as 800, leaves the resolution as it
                      // is.
                      if (chosen == std::end(kResolutions)) return "";
                      quality.SetResolution(chosen->width, chosen->height);
                      return chosen->name;
                    });
}

std::string CMDOc(const CommandWords& words) {
  return WithNumber(words, "Oc", " : Use argument (1 - Oc On, 0 - Oc Off)", [](int on) {
    if (Camera* camera = Camera::Main()) camera->occlusionCulling = on > 0;
    return on > 0 ? " : On" : " : Off";
  });
}

// Does nothing: no scene has groups of details yet.
std::string CMDLODG(const CommandWords& words) {
  return WithNumber(words, "LodGroup", kSwitch, [](int) { return std::string(); });
}

// Does nothing: nobody has decided yet what it should disable.
std::string CMDParticleOff(const CommandWords& words) {
  if (!Find<SceneController>()) return "SceneController is null";
  return WithNumber(words, "Particle", " : Use argument (a number; it changes nothing)",
                    [](int) { return " : nothing was changed"; });
}

// --- weather and light ---

std::string CMDRain(const CommandWords& words) {
  return WithNumber(words, "Rain Start", " : Use argument (1 - On Long, 2 - StartNow)", [](int how) {
    if (how <= 0) return " : Off";
    // Looked up only when rain is wanted, so 0 gets its reply even in a scene without weather.
    const Ref<WeatherController> weather = Wanted<WeatherController>();
    // Only 1 starts the controller's own event; 2 and every larger number use SetData.
    how == 1 ? weather->StartNowEvent() : weather->SetData(0, 1, 1, 1);
    return " : On";
  });
}

std::string CMDSun(const CommandWords& words) {
  return WithNumber(words, "SUN is", kSwitch, [](int on) {
    // Changes how the sun is calculated, not whether it shines: the light itself isn't turned off.
    Air::Current().sun->perPixel = on > 0;
    return std::string();
  });
}

std::string CMDFog(const CommandWords& words) {
  return WithNumber(words, "FOG is", kSwitch, [](int on) {
    Air::Current().fog = on > 0;
    return std::string();
  });
}

// --- what the scene shows ---

std::string CMDGrass(const CommandWords& words) {
  const auto limit = NumberIn(words);
  if (!limit) return "Disable Plant : Use argument (0 - off, 3 - Limit)";
  if (*limit > 0) return "Disable Plant";
  // Only 0 and negative numbers get this far. Without a SceneController, the command aborts here
  // and the reply below isn't given.
  Wanted<SceneController>()->SceneGameObjects(0);
  return "Set Limit : 0";
}

std::string CMDMiniMap(const CommandWords& words) {
  return WithNumber(words, "MiniMap", kSwitch, [](int on) {
    // The map has to be found before it is first hidden. The Ref around the panel makes a missing
    // panel abort the command, where a plain pointer would be null.
    if (!miniMap) miniMap = Ref<SceneObject>(FindByName("PanelBottom"))->FindChild("MiniMap");
    if (miniMap) miniMap->SetActive(on > 0);
    return on > 0 ? " : On" : " : Off";
  });
}

std::string CMDSetSimpleMinimapItem(const CommandWords& words) {
  return WithNumber(words, "SimpleMinimapItem ", " : Use argument (1 - use, 0 - not use)", [](int use) {
    // One flag shared by the whole class, so no item has to be searched for.
    kv_MiniMapItem::SimpleMiniMapItem = use >= 1;
    return " : " + ToText(std::max(use, 0));
  });
}

std::string CMDGui(const CommandWords& words) {
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  // Only matters when there is a number: the usage text can then still be shown in the menu. The
  // function below uses `manager` unchecked, and WithNumber runs it only if there is a number.
  if (NumberIn(words) && !manager) return "Game Manager is null";
  return WithNumber(words, "Gui", " : Use argument (0 - GUIOFF , 1 - GUI OFF & WEAPONS OFF; On, 2 - ALL ON)",
                    [&](int what) {
                      // 2 shows everything. 0 and 1 both hide the interface and the names, and 1
                      // also turns off the weapon camera.
                      const bool isOn = what >= 2;
                      if (!cameraGui) cameraGui = FindByName("UI");
                      if (cameraGui) cameraGui->SetActive(isOn);
                      manager->CanDrawNames = isOn;
                      const SceneObject* hands = FindByName("WeaponCamera");  // null while the player is dead
                      // 0 doesn't touch this camera, so after 1 the weapons stay hidden until 2 is
                      // entered.
                      if (hands && what >= 1) hands->Get<Camera>()->SetEnabled(isOn);
                      return isOn ? " : On" : " : Off";
                    });
}

std::string CMDRoot(const CommandWords& words) {
  return WithNumber(words, "RootMotion", kSwitch, [](int on) {
    // Covers the animators found now. Objects that appear later keep their own setting.
    for (Animator* animator : FindAll<Animator>()) animator->rootMotion = on != 0;
    return std::string();
  });
}

std::string CMDFindMe(const CommandWords& words) {
  return WithNumber(words, "FindMe", " : Use argument (0 - show, 1 - hide)", [](int hide) {
    // Found once while it is still active, then kept. If the scene has no FindMe, the command
    // aborts here.
    if (!_findMe) _findMe = &Wanted<FindMe>()->Owner();
    // The reverse of the other switches: 0 shows the object, and any other number hides it.
    _findMe->SetActive(hide == 0);
    return hide == 0 ? " : shown" : " : hidden";
  });
}

std::string CMDBakeSkinnedMesh(const CommandWords& words) {
  return WithNumber(words, "BakeSkinnedMesh", " : Use argument (0 - moving, 1 - baked)", [](int bake) {
    // Entering 1 again renews the poses of the figures that are already baked.
    bake != 0 ? BakeAll() : WakeAll();
    return std::string();
  });
}

// Leaves the room first. Otherwise, the player would still be visible to others, and the menu couldn't open.
std::string CMDLoadScene(const CommandWords& words) {
  return WithNumber(words, "LoadScene", " : Use argument (index scene in build list)", [](int index) {
    index = std::max(index, 0);
    // The player only leaves the room for a scene that exists. With 5 scenes, index 5 is one too
    // many, so a typing mistake doesn't cost the player the match.
    if (Rooms::InRoom() && index < Scenes::Count()) Rooms::Leave();
    Scenes::Load(index);
    return std::string();
  });
}

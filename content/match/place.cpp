/*
 * Turns the level's plan into weather, ambient sounds, music, birds and the variants of the
 * picture's effects. AddPlace is the entry point and needs a level that is already built, because
 * it hands the level's blocks, props and details to the SceneController. Weather, ambience and
 * music are optional. The storm itself is only prepared here: AddWeather gives the
 * WeatherController a template, and once that is instantiated, StormSound keeps the sound in step
 * with the visible rain.
 */
#include "content/match/place.h"

#include "content/match/avatars.h"
#include "content/scenes/parts.h"
#include "engine/picture/air.h"
#include "engine/picture/effects.h"
#include "engine/picture/post_effects.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/framework/scene/helpers/flock_roaming_area.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "game/match/arena/ambience_controller.h"
#include "game/match/arena/music_controller.h"
#include "game/match/rules/weather_controller.h"
#include "services/rooms/network_view.h"

namespace {

constexpr std::uint8_t kMostBirds = 16;
constexpr float kOutburst = 2;  // volume relative to the storm itself

SceneObject* AddEffects(SceneObject& parent, const char* name, float bloom, float strength) {
  SceneObject& object = parent.AddChild(name);
  object.SetActive(false);
  auto& effects = object.Add<PostEffects>();
  effects.bloom = bloom;
  // Strength scales the distance from the neutral value, which is 1 for contrast and saturation
  // and 0 for the rest. A strength of 0.7 gives a contrast of 1.14 and a vignette of 0.14.
  effects.contrast = 1 + 0.2f * strength;
  effects.saturation = 1 + 0.05f * strength;
  effects.vignette = 0.2f * strength;
  effects.split = 0.6f * strength;
  return &object;
}

void LinkShadows(SceneController::ShadowController& shadows, const PlacedLevel& level) {
  shadows.MeshSupportShadow = {{true, {level.blocks.begin(), level.blocks.end()}},
                               {false, {level.props.begin(), level.props.end()}}};
}

void LinkDetails(SceneController::SceneGameObjectController& objects, const PlacedLevel& level) {
  // The order matters: entry i receives level.details[i], so index 0 is low, 1 normal and 2
  // medium. The level must have at least these three lists.
  const std::array lists{&objects.DetailLevelLow, &objects.DetailLevelNormal, &objects.DetailLevelMedium};
  for (std::size_t i = 0; i < lists.size(); ++i)
    lists[i]->assign(level.details[i].begin(), level.details[i].end());
}

// Sets the sky's look. The sky isn't an object in the scene: the window draws it with the values of this
// material.
Renderer& AddSky(SceneObject& parent) {
  auto material = std::make_shared<Material>();
  material->SetPath("Sky");
  material->SetFloat("_Lerp_Layer_4", 1);
  material->SetColor("_ColorTint", Color::White);
  auto& sky = parent.AddChild("Sky").Add<MeshRenderer>();
  sky.SetMaterial(std::move(material));
  return sky;
}

// Adjusts a storm's volume to its density, and plays outbursts such as thunder from time to time.
class StormSound : public Component {
 public:
  int most = 0;  // number of drops in the densest storm
  Ref<SceneObject> outbursts;

 private:
  // Compares the current limit on drops with the highest one that the quality setting allows. With
  // most = 1000 and a quality limit of 0.5, shown is 500, so a maximum of 250 drops gives a volume
  // of 0.5. If shown is 0, the check avoids a division by zero and the storm is silent. Outbursts
  // are switched only when the renderer's state has changed.
  void EachFrame() override {
    const auto& rain = *Owner().GetBelow<ParticleRenderer>(true);
    const float shown = static_cast<float>(most) * QualityController::Instance()->ParticleVFXLimit();
    const auto drops = static_cast<float>(rain.Get<Particles>()->maximum);
    Get<AudioSource>()->volume = rain.Enabled() && shown > 0 ? Clamp01(drops / shown) : 0;
    if (rain.Enabled() != outbursts->ActiveSelf()) outbursts->SetActive(rain.Enabled());
  }
};

AudioSource& AddStormSource(SceneObject& object) {
  auto& source = AddSource(object, "Storms");
  source.spatial = false;
  return source;
}

std::shared_ptr<Template> RainOf(const LevelWeather& storm) {
  // Captures the storm by copy, because the template can be instantiated after the caller's level
  // data has been moved or destroyed.
  return std::make_shared<Template>([storm](SceneObject& root) {
    const auto drops = Resources::Load<Template>(storm.falls);
    // Without the effect, the root stays empty. StormSound must not be added then, because it
    // dereferences the particle renderer in each frame.
    if (!drops) return Log::Error("There is no effect " + storm.falls);
    Instantiate(*drops, &root);
    auto& steady = AddStormSource(root);
    steady.clip = Resources::Load<AudioClip>(storm.sound);
    // The clip plays from the start, so it begins silent and StormSound raises the volume.
    steady.volume = 0;
    steady.loop = steady.playsAtStart = true;
    SceneObject& sky = root.AddChild("Outbursts");
    sky.SetActive(false);
    auto& outbursts = sky.Add<RandomSoundFxController>();
    outbursts.pace.weitTime = 12;
    outbursts.audioSource = &AddStormSource(sky);
    outbursts.audioSource->volume = kOutburst;
    for (const std::string& clip : storm.outbursts)
      outbursts.ambienceClip.push_back({Resources::Load<AudioClip>(clip), 60});
    auto& sound = root.Add<StormSound>();
    // The same number as maxCountParticle in AddWeather. If the two differed, the volume would no
    // longer match the storm's density.
    sound.most = storm.drops;
    sound.outbursts = &sky;
  });
}

void AddWeather(const LevelWeather& storm) {
  SceneObject& object = Create("Weather");
  object.Add<NetworkView>();
  auto& weather = object.Add<WeatherController>();
  weather.rainTemplate = RainOf(storm);
  weather.maxCountParticle = storm.drops;
  weather.splashes = storm.splashes;
  weather.CountParticleControlLine = Curve::Line(0, 1, 1, 1);
  weather.targetColorFog = storm.fog.colour;
  weather.targetDensityFog = storm.fog.density;
  weather.targetColorSky = storm.sky;
  weather.targetColorSun = storm.sun;
  weather.targetIntensitySun = storm.sunIntensity;
  weather.targetAmbientSkyColor = storm.ambient;
  weather.targetFixShadowColor = storm.ground;
  weather.DirectionLight = Air::Current().sun;
  // The window and the weather share one sky, so what the weather changes on it is also what is
  // drawn. Levels without weather get no sky here.
  weather.Sky = Air::Current().sky = &AddSky(object);
}

void AddAmbience(const LevelAmbience& entry) {
  SceneObject& object = Create("Ambience");
  object.SetPosition(entry.at);
  auto& ambience = object.Add<AmbienceController>();
  ambience.AreaLevel = entry.size;
  auto& distance = ambience._ambienceDistance;
  distance.pace.weitTime = entry.wait;
  distance.ambienceDistanceRoot = &object.AddChild("Sound");
  distance.audioSource = &AddSource(*distance.ambienceDistanceRoot);
  // A quarter of the shorter horizontal side: an area of 40 by 24 m gives 6 m. The height doesn't
  // count.
  distance.audioSource->fullUpTo = std::min(entry.size.x, entry.size.z) / 4;
  for (const LevelClip& one : entry.clips) {
    const auto clip = Resources::Load<AudioClip>(one.clip);
    if (!clip) Log::Error("There is no sound " + one.clip);
    // Clamped before the cast, because a byte would wrap: 300 would become 44 instead of 255. A
    // missing clip is logged and left out, and the others still play.
    if (clip)
      distance.ambienceClip.push_back({clip, static_cast<std::uint8_t>(std::clamp(one.roll, 0, 255))});
  }
}

// Adds birds high above the roofs.
FlockRoamingArea& AddBirds(SceneObject& parent) {
  auto& area = parent.AddChild("Birds").Add<FlockRoamingArea>();
  area.Owner().SetPosition({0, 19, 0});
  area.AreaSize = {56, 9, 56};
  area.FlockBehaviour = {std::make_shared<Template>([](SceneObject& root) { root.Add<BirdFlock>(); })};
  return area;
}

void AddLevelMusic(const LevelMusic& entry) {
  AudioSource& source = AddMusic(entry.clip, entry.volume);
  // The controller sits on the source's own object and holds the second clip, for the mode GV.
  source.Owner().Add<MusicController>().GameMode_GV = Resources::Load<AudioClip>(entry.monsters);
}

}

void AddPlace(const PlacedLevel& level) {
  if (level.plan.weather) AddWeather(*level.plan.weather);
  for (const LevelAmbience& ambience : level.plan.ambience) AddAmbience(ambience);
  if (level.plan.music) AddLevelMusic(*level.plan.music);
  SceneObject& object = Create("SceneController");
  auto& scene = object.Add<SceneController>();
  LinkShadows(scene.ToolsShadowController, level);
  LinkDetails(scene.ToolsSceneGameObjectsController, level);
  // Birds appear only in levels that have ambience. Otherwise this controller keeps its defaults.
  if (!level.plan.ambience.empty()) scene.ToolsBirdFlocksController = {&AddBirds(object), kMostBirds};
  // From low to high, bloom and strength increase. All three start inactive, so none takes effect
  // until something activates it.
  scene.ToolsPostFxController = {AddEffects(object, "CameraLow", 0, 0.7f),
                                 AddEffects(object, "CameraMedium", 0.35f, 0.85f),
                                 AddEffects(object, "CameraHi", 0.55f, 1)};
}

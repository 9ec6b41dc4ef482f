// Measures frames with a window: draw calls, allocations, and the share of a frame at 60 Hz that our own code
// takes. Leaves out the graphics driver's time, because it depends on the machine.
#include <epoxy/gl.h>
#include <malloc.h>

#include <cstdio>
#include <ctime>

#include "app/services.h"
#include "bench/allocations.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "content/content.h"
#include "content/match/place.h"
#include "content/match/screen/hud.h"
#include "content/match/screen/results.h"
#include "content/match/screen/screen.h"
#include "content/menu/menu.h"
#include "content/pieces.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/level/level.h"
#include "engine/level/map_picture.h"
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/stores.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/window.h"
#include "engine/world.h"
#include "game/account/own.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "game/match/event_handler.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/mini_map.h"
#include "game/match/rules/kill_feed.h"
#include "game/match/rules/weather_controller.h"

namespace {

// Block 0 serves as the ground, so 399 others stand on it.
constexpr int kBlocks = 400, kFigures = 8, kEffects = 20;
constexpr int kButtons = 100;     // each with a picture and a text
const int kOpened = Times(1000);  // pages
const int kWarmUp = Times(60), kFrames = Times(200);
constexpr float kHalfSide = 30, kFrameAt60 = 1.0f / 60;

Vec3 Anywhere(Random& random, float height) {
  return {random.Between(-kHalfSide, kHalfSide), height, random.Between(-kHalfSide, kHalfSide)};
}

// Air keeps a pointer to the light, which belongs to the scene that is passed in.
void AddSun(SceneObject& scene) {
  SceneObject& object = scene.AddChild("Sun");
  object.SetLocalEulerAngles({50, -30, 0});
  Light& sun = object.Add<Light>();
  sun.kind = Light::Kind::Sun;
  Air::Current().sun = &sun;
}

void AddBlocks(SceneObject& scene, Random& random) {
  for (int i = 0; i < kBlocks; ++i) {
    SceneObject& block = scene.AddChild("Block");
    // The ground is 1 high and centred at -0.5, so its top is at 0. The others are 2 high and
    // centred at 1, so they stand exactly on it.
    const bool ground = i == 0;
    block.SetPosition(ground ? Vec3(0, -0.5f, 0) : Anywhere(random, 1));
    block.SetLocalScale(ground ? Vec3(2 * kHalfSide, 1, 2 * kHalfSide) : Vec3(1.5f, 2, 1));
    auto& renderer = block.Add<MeshRenderer>();
    renderer.mesh = Mesh::UnitBox();
    constexpr const char* kMaterials[] = {"Level/Concrete", "Level/Planks", "Level/Steel", "Level/Sand"};
    // The materials take turns, so each of the four covers 100 blocks.
    renderer.SetMaterial(Resources::Load<Material>(kMaterials[i % 4]));
  }
}

std::vector<SceneObject*> AddFigures(SceneObject& scene, Random& random) {
  // Needs at least kFigures entries, because the loop indexes it without a check.
  constexpr const char* kWho[] = {"01", "02", "03", "13", "14", "15", "17", "20"};
  std::vector<SceneObject*> figures;
  for (int i = 0; i < kFigures; ++i) {
    const std::string name = std::string("Character_") + kWho[i];
    // For "01" this loads "Prefabs/Character/Character_01/p_Character_01_Network".
    const auto found = Resources::Load<Template>("Prefabs/Character/" + name + "/p_" + name + "_Network");
    // The factor gathers the figures within 9 of the centre instead of 30. It also shrinks the
    // height to 0.285, and the added 0.67 brings it to 0.955.
    figures.push_back(&Instantiate(*found, Anywhere(random, 0.95f) * 0.3f + kUp * 0.67f, kNoTurn, &scene));
  }
  return figures;
}

void AddEffects(SceneObject& scene, Random& random) {
  for (int i = 0; i < kEffects; ++i) {
    SceneObject& effect = scene.AddChild("Smoke");
    effect.SetPose(Anywhere(random, 0.5f), Euler(-90, 0, 0));
    effect.Add<Particles>().look.perSecond = 30;
    effect.Add<ParticleRenderer>();
  }
}

// Opens a complete arena in its worst weather. Returns the figures that fight there.
std::vector<SceneObject*> OpenStorm(const std::string& arena) {
  // The lambda holds its own copy of the name, so it doesn't depend on the caller's string when
  // the scene is built.
  Scenes::Register(arena, [arena] {
    const PlacedLevel level = BuildLevel(Create("Level"), arena);
    AddPlace(level);
    SceneObject& eye = Create("Eye");
    eye.SetPosition(level.plan.views[0].from);
    eye.LookAt(level.plan.views[0].to);
    eye.Add<RegistrationPlayerCamera>().MeinCamera = &eye.Add<Camera>();
  });
  Scenes::Load(arena);
  // The weather controller is used without a check right after this, so it has to exist once these
  // two frames have run.
  for (int frame = 0; frame < 2; ++frame) Frame::Run(kFrameAt60);
  Find<WeatherController>()->SetData(0, 1, 1, 1);
  // The same seed for each arena puts the figures at the same positions, so the arenas differ only
  // in themselves.
  Random random(1);
  return AddFigures(Create("Figures"), random);
}

// Blocks, effects and figures draw from one random sequence in this order. The fixed seed repeats
// the scene in each run, but another number of blocks would also move all effects and figures.
std::vector<SceneObject*> BuildMatch(SceneObject& scene) {
  Random random(1);
  AddSun(scene);
  AddBlocks(scene, random);
  AddEffects(scene, random);
  SceneObject& eye = scene.AddChild("Eye");
  eye.tag = "MainCamera";
  eye.SetPosition({-kHalfSide, 12, -kHalfSide});
  eye.LookAt(Vec3(0));
  eye.Add<Camera>();
  return AddFigures(scene, random);
}

SceneObject& BuildMenuPage() {
  SceneObject& page = Pieces::NewScreen("Menu");
  for (int i = 0; i < kButtons; ++i) {
    // Five columns, filled row by row: button 7 is in column 2 of row 1, at 780 and -72. The last
    // of the 20 rows is at -1008.
    const Place place{Anchor::TopLeft, {20 + 380 * (i % 5), -20 - 52 * (i / 5)}, {360, 48}};
    Button& button = Pieces::TextButton(page, "Button" + ToText(i), place, "Battle");
    Pieces::Panel(button.Owner(), "Icon", {Anchor::Left, {8, 0}, {32, 32}}, Look::kGold);
  }
  return page;
}

// Shows all gauges, the on-screen controls, the map, the live score, and five messages about other players.
void ShowHud() {
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Touch);
  SceneObject& screen = Pieces::NewScreen("UI");
  // Stays inactive while its parts are added, so that they all become active together, complete.
  screen.SetActive(false);
  AddTouchControls(screen);
  const auto& hud = BuildHud(screen);
  AddResults(screen);
  screen.SetActive(true);
  // The map shows this level whichever scene is open, so the map picture is the same in all
  // measurements.
  const auto yard = Resources::Load<TextResource>("levels/yard");
  screen.GetBelow<kv_MiniMap>(true)->ShowLevel(PaintMap(ReadLevel(yard->text, "yard")));
  kv_EventHandler::PlayerLocalSpawnEvent("Delta");
  for (const char* slot : {"MedKit", "Grenade"}) kv_EventHandler::UpdateSlotEvent(slot, 3);
  const KillFeedDesc kill("Redkestrel", "Bramble", "image_grenade", 3, Color::White, Color::White, -1, false);
  hud.View().KillFeedController->UpdateKillFeed(std::vector(5, kill));
}

// Each page gets one frame while it exists and one after it is destroyed, before the next is
// built.
void OpenPages(int count) {
  for (int i = 0; i < count; ++i) {
    SceneObject& page = BuildMenuPage();
    Frame::Run(kFrameAt60);
    Destroy(&page);
    Frame::Run(kFrameAt60);
  }
}

// The layouts of texts are cached for a few hundred frames, so open many pages before the first measurement.
void ReportMemory() {
  OpenPages(kOpened / 2);
  // The bytes that the allocator has handed out and not got back. Comparing two readings shows
  // what the pages in between have left behind.
  const std::size_t before = mallinfo2().uordblks;
  OpenPages(kOpened);
  // Converted before subtracting, because the unsigned counts would wrap around if less memory
  // were in use than before: 1024 bytes less has to print as -1.0 kB.
  const auto more = static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before);
  std::printf("%d pages opened and closed leave %.1f kB\n", kOpened, more / 1024);
}

// Seconds and allocations are averages over kFrames. The draw calls are read once, after the last
// frame, and aren't divided.
struct Cost {  // per frame
  double seconds = 0, allocations = 0;
  int drawCalls = 0;
};

// Takes the difference of two running counters around kFrames frames. Turning the figures is
// inside the measured span, and keeps them from standing still.
Cost Measure(const std::vector<SceneObject*>& moving) {
  const std::int64_t before = allocations;
  const std::clock_t start = std::clock();  // processor time, because the machine may be busy
  for (int frame = 0; frame < kFrames; ++frame) {
    for (SceneObject* each : moving) each->Turn({0, 1, 0});
    Frame::Run(kFrameAt60);
  }
  const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  return {seconds / kFrames, static_cast<double>(allocations - before) / kFrames, Gpu::DrawCalls()};
}

// Removes the drawing itself, so that only our own code is measured.
void LeaveOutDrawing() {
  // Epoxy calls OpenGL through these pointers, so replacing them affects all later frames of the
  // process. Nothing puts the old ones back; calls other than these four still reach the driver.
  epoxy_glDrawArraysInstanced = [](GLenum, GLint, GLsizei, GLsizei) {};
  epoxy_glDrawElementsInstanced = [](GLenum, GLsizei, GLenum, const void*, GLsizei) {};
  epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
  epoxy_glClear = [](GLbitfield) {};
}

// Lets kWarmUp frames pass first, so that work done once for a new scene isn't averaged in. The
// window isn't used, but asking for it reminds callers that one has to be open. At 60 Hz a frame
// has 16.7 ms, so 0.5 ms prints as 3.0 %.
Cost Report(const std::string& scene, const Window&, const std::vector<SceneObject*>& moving) {
  for (int frame = 0; frame < kWarmUp; ++frame) Frame::Run(kFrameAt60);
  const Cost cost = Measure(moving);
  std::printf("%-28s %3d draw calls, %5.2f allocations, %5.1f %% of a frame\n", scene.c_str(), cost.drawCalls,
              cost.allocations, cost.seconds / kFrameAt60 * 100);
  return cost;
}

// Fills the longest list of the menu.
void ShowFriends(int count) {
  PlayFabLogin::FriendList friends;
  // The new entry is returned by emplace_back, so its name can be set in the same statement.
  for (int i = 0; i < count; ++i) friends.emplace_back(ToText(i)).Name = "Friend " + ToText(i);
  // Raises the event directly, so the list on the page can be of any length without an account
  // that has so many friends.
  Own::Login().OnFriendsListLoaded.Raise(friends);
}

// Measures the friends page with a short and a long list and compares only the difference, so that
// the cost of the page itself cancels out.
void ReportFriends(const Window& window) {
  const std::string page = "Menu/Friends";
  StartServices({{}, std::filesystem::temp_directory_path() / "rookfall-bench", false});
  RegisterMenuVisit(page);
  Scenes::Load(page);
  for (int frame = 0; frame < 5 * kFrames; ++frame) Frame::Run(kFrameAt60);  // until it has signed in
  // Returns percent of a frame: if 10 friends take 3 % and 500 take 5 %, the 490 more cost 2.
  const auto report = [&](int count) {
    ShowFriends(count);
    return Report(Format("{0} friends", count), window, {}).seconds / kFrameAt60 * 100;
  };
  const double few = report(10), many = report(500);
  // Fluctuations can make the long list come out faster, so a negative difference counts as 0.
  Compare("% of a frame for 490 more friends", std::max(many - few, 0.0), 0, 6);
}

}

int main() {
  Stores::Open(std::filesystem::temp_directory_path() / "rookfall-bench");
  Resources::AddFileKinds();
  StartWorld();
  RegisterContent();
  try {
    const auto window = Window::Open({1280, 720});
    // This frame is still drawn for real, before the drawing calls are replaced.
    Frame::Run(kFrameAt60);
    LeaveOutDrawing();
    Report("an empty frame", *window, {});
    SceneObject& menu = BuildMenuPage();
    Report("a menu page of 300 widgets", *window, {});
    // Destroyed before the memory is measured, so that this page isn't part of the difference.
    Destroy(&menu);
    ReportMemory();
    SceneObject& match = Create("Match");
    const std::vector<SceneObject*> figures = BuildMatch(match);
    // Measured with the same scene and figures as the next report, so subtracting the draw calls
    // leaves those of the HUD.
    const Cost without = Report("8 figures, 400 blocks", *window, figures);
    ShowHud();
    const Cost with = Report("the same below the HUD", *window, figures);
    // A processor draws faster if pictures and plain areas are apart.
    Compare("draw calls of the HUD", with.drawCalls - without.drawCalls, 0, Gpu::IsProcessor() ? 20 : 3);
    Compare("allocations in a frame with the HUD", with.allocations, 0, 0);
    // The figures are children of the match, so their pointers mustn't be used after this.
    Destroy(&match);
    for (const char* arena : {"castle", "foundry", "abbey"}) {
      const std::vector<SceneObject*> fighters = OpenStorm(arena);
      ShowHud();
      const Cost cost = Report(Format("8 in the {0} in a storm", arena), *window, fighters);
      Compare(Format("{0}: draw calls", arena), cost.drawCalls, 0, 60);
      Compare(Format("{0}: allocations in a frame", arena), cost.allocations, 0, 0.1);
      // These reports are only printed; the comparisons above use the cost from before any effects
      // were forced.
      for (int effects = 1; effects <= 3; ++effects) {
        Find<SceneController>()->ForcedPostFxEnable(effects);
        Report(Format("the same with effects {0}", effects), *window, fighters);
      }
    }
    ReportFriends(*window);
  } catch (const std::runtime_error& failure) {
    // Any runtime_error from the block ends up here, and the exit status tells the caller that the
    // measurements are incomplete.
    std::printf("no window: %s\n", failure.what());
    return 1;
  }
}

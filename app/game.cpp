// The game's main program: opens the stores, loads the first scene and runs frames until the game quits.
#include <filesystem>
#include <thread>

#include "app/autopilot.h"
#include "app/game_services.h"
#include "app/pace.h"
#include "app/program.h"
#include "app/rooms.h"
#include "app/services.h"
#include "app/show.h"
#include "app/troubles.h"
#include "content/content.h"
#include "content/levels/check.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/picture/quality.h"
#include "engine/picture/screen.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/window/window.h"
#include "engine/world.h"
#include "game/commands/console_commands.h"
#include "game/commands/game_on_console.h"
#include "game/framework/console/console.h"
#include "game/framework/core/input_settings.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/rules/match_components.h"
#include "services/device/device.h"
#include "services/device/dialogs.h"

namespace {

// The defaults named in this text are those of Options, 1280x720 and 1 second; change both
// together.
constexpr const char* kUsage =
    "usage: rookfall [options]\n"
    "  --data DIR         stores the player's data in this folder; each running game needs its own\n"
    "  --seconds N        ends the game after N seconds\n"
    "  --server ADDRESS   plays with others on the server at host:port\n"
    "  --size WxH         sets the window's size, 1280x720 by default\n"
    "  --touch            shows the on-screen controls on any screen\n"
    "  --keys             hides these controls on a touch screen, to play with keys, mouse or gamepad\n"
    "  --headless         runs without window and sound\n"
    "  --developer        enables the console (back-quote key), which can hand out currency\n"
    "  --battle SECONDS   plays a match of this length by itself\n"
    "  --monsters         plays against monsters by itself\n"
    "  --cup N            starts a tournament every N minutes, at least 20, instead of once a week\n"
    "  --show NAME        opens this scene, menu page or level instead of the first scene\n"
    "  --check-maps       checks the maps of matches for mistakes, then ends the game\n"
    "  --screenshot FILE  saves the picture as a PNG file, then ends the game\n"
    "  --after SECONDS    waits this long before the screenshot once everything has appeared, 1 by default\n";

constexpr double kLongestLook = 0.1;  // seconds that a slow frame counts towards --after, at most
// Frames that miss something are capped by kLongestLook as well, so giving up takes about 300
// frames or more. A few very slow frames while loading can't use up this time.
constexpr double kLongestWait = 30;   // seconds until the picture is taken even if something is missing

struct Options {
  std::filesystem::path playerFolder;
  // Infinity makes the comparison in RunUntilQuit() false in every frame, so without --seconds
  // there is no time limit.
  double seconds = std::numeric_limits<double>::infinity();
  // Empty without --server; the code below takes that as playing without a server.
  std::string server;
  Vec2 size{1280, 720};
  bool headless = false, developer = false;
  std::optional<bool> touch;  // empty: depends on the screen
  int battle = 0;             // seconds
  bool monsters = false;
  int cup = 0;  // minutes
  std::string show;
  bool checkMaps = false;
  std::filesystem::path screenshot;
  double after = 1;
};

// Reads "1280x720" as 1280 and 720. A missing "x", an unreadable number or a side of zero or less
// makes it return false; unreadable numbers become 0 for this purpose.
bool ReadSize(const std::string& value, Vec2& size) {
  const std::size_t cross = value.find('x');
  if (cross == value.npos) return false;
  size = {ToInt(value.substr(0, cross)).value_or(0), ToInt(value.substr(cross + 1)).value_or(0)};
  return size.x > 0 && size.y > 0;
}

// Empty, with a message, if the arguments are invalid.
std::optional<Options> ReadOptions(std::span<char*> arguments) {
  Options options;
  // Set before the switches are read, so that --data can replace it.
  options.playerFolder = DefaultFolder("rookfall");
  // Makes a reader that accepts any value. It serves strings and paths alike, since both can be
  // assigned from a string.
  const auto text = [](auto& into) {
    return [&into](const std::string& value) { return into = value, true; };
  };
  const auto seconds = [](double& into) {
    // Unreadable text becomes -1 and is refused together with negative numbers; 0 is accepted.
    return [&into](const std::string& value) { return (into = ToDouble(value).value_or(-1)) >= 0; };
  };
  // Each function stores its value and returns whether it was acceptable. A final true marks a
  // switch that takes no value. The functions refer to the local options, so this list must not
  // outlive the call.
  const std::vector<Switch> switches{
      {"--data", text(options.playerFolder)},
      {"--seconds", seconds(options.seconds)},
      {"--server", text(options.server)},
      {"--size", [&](const std::string& value) { return ReadSize(value, options.size); }},
      {"--touch", [&](const std::string&) { return options.touch = true, true; }, true},
      {"--keys", [&](const std::string&) { return options.touch = false, true; }, true},
      {"--headless", [&](const std::string&) { return options.headless = true; }, true},
      {"--developer", [&](const std::string&) { return options.developer = true; }, true},
      {"--battle", [&](const std::string& value) { return (options.battle = ToInt(value).value_or(0)) > 0; }},
      CupSwitch(options.cup),
      {"--monsters", [&](const std::string&) { return options.monsters = true; }, true},
      {"--show", text(options.show)},
      {"--check-maps", [&](const std::string&) { return options.checkMaps = true; }, true},
      {"--screenshot", text(options.screenshot)},
      {"--after", seconds(options.after)},
  };
  if (!ReadSwitches(arguments, switches, kUsage)) return {};
  // The picture is read from the window, and a headless run has none: Photographer would follow a
  // null pointer.
  if (options.headless && !options.screenshot.empty()) {
    std::fputs("--screenshot needs a window\n", stderr);
    return {};
  }
  return options;
}

void HelpDevelopers(const Options& options) {
  // Set before the early return, so that it is also switched off for everybody else.
  kv_FrameRate::isShown = options.developer;
  if (!options.developer) return;
  Console::isConsoleAllowed = options.server.empty();
  if (!Console::isConsoleAllowed)
    return Log::Warning(
        "The console is disabled on servers, because it would change the matches of all players");
  Application::OnLoaded.Add([] {
    RegisterOwnCommands();
    // Static, because its commands go on using it after this function has returned; it is created
    // when the application has loaded.
    static GameOnConsole tournaments;  // registers its commands, which change it
  });
}

void TellGraphics(const GraphicsCard& card) {
  if (card.isProcessor) Device::LackGraphicsCard();
  Device::SetSystemInformation("graphicsDeviceName", card.name);
  Device::SetSystemInformation("graphicsDeviceVendor", card.vendor);
  Device::SetSystemInformation("graphicsDeviceVersion", card.version);
  // Joined with the prefix, the names become keys such as "supportsShadows".
  for (const char* feature : {"3DTextures", "ImageEffects", "Instancing", "RenderTextures", "Shadows"})
    // Without these features, no window would have opened.
    Device::SetSystemInformation(std::string("supports") + feature, ToText(true));
}

// Null in a headless run.
std::unique_ptr<Window> OpenWindow(const Options& options) {
  // A headless run also skips what follows: no graphics information is passed on, and the source
  // of the controls stays as it was.
  if (options.headless) return nullptr;
  auto window = Window::Open(options.size);
  if (options.screenshot.empty()) window->FillSmallScreen();  // pictures keep the requested size
  TellGraphics(window->Card());
  Device::whenCopied = Window::Copy;
  using Controls = CrossPlatformInputManager;
  // --touch and --keys win over the hardware; only without either is the window asked.
  const bool onScreen = options.touch.value_or(window->HasTouchScreen());
  Controls::SwitchTo(onScreen ? Controls::Source::Touch : Controls::Source::Hardware);
  InputSettings::ProposeAssists(onScreen);
  return window;
}

// Takes the picture that --screenshot asks for.
class Photographer {
 public:
  // Keeps a reference, so the options must outlive this object.
  explicit Photographer(const Options& options) : options_(options) {}

  // Returns true once it is done.
  bool Watch(const Window* window, double seconds) {
    if (options_.screenshot.empty()) return false;
    // A kept picture still belongs to the previous scene, so it doesn't count as complete. The
    // frame's time goes to one of two sums, and neither is reset: with --after 1, 0.6 seconds
    // complete, a gap and another 0.4 are enough.
    const bool isComplete = IsAllShown() && !IsPictureKept();
    (isComplete ? seen_ : missed_) += std::min(seconds, kLongestLook);
    const bool isLate = missed_ >= kLongestWait;
    if ((!isComplete || seen_ < options_.after) && !isLate) return false;
    if (isLate) Log::Error(options_.show + " hasn't appeared completely: the screenshot shows what is there");
    // Save() comes first in the condition, so a late picture is written too, although the run then
    // counts as failed.
    hasSucceeded_ = Save(*window) && !isLate;
    return true;
  }
  // Also true if the game quits before the picture was due, because hasSucceeded_ is set only in
  // Watch().
  bool HasFailed() const { return !options_.screenshot.empty() && !hasSucceeded_; }

 private:
  bool Save(const Window& window) const {
    const auto& file = options_.screenshot;
    // A relative name is resolved against the current folder before it is passed on.
    const bool isSaved = Files::Write(std::filesystem::absolute(file), window.Picture()->ToPng());
    if (isSaved) Log::Write("Picture saved as " + file.string());
    return isSaved;
  }

  const Options& options_;
  double seen_ = 0, missed_ = 0;  // seconds with everything shown, and with something missing
  bool hasSucceeded_ = false;
};

void RunFrame(Window* window, double seconds) {
  // Events come first, so that the frame already works with the latest input.
  if (window) window->TakeEvents();
  Frame::Run(static_cast<float>(seconds));
}

// Returns false if a picture was requested, but is missing or incomplete.
bool RunUntilQuit(Window* window, const Options& options) {
  const Clock& clock = Clock::Shared();
  const double start = clock.RealSeconds();
  // Starting here gives the first frame a length of almost zero instead of the time spent loading.
  double lastFrame = start;
  Pace pace(start);
  Photographer photographer(options);
  while (!Application::HasQuit()) {
    const double now = clock.RealSeconds();
    // Measured from the start of one frame to the start of the next, so drawing and resting are
    // included.
    RunFrame(window, now - lastFrame);
    const bool hasPicture = photographer.Watch(window, now - lastFrame);
    lastFrame = now;
    if (window) window->Show();
    if (!options.show.empty()) CheckShown();
    // Quitting only ends the loop at its next test; the current round is still finished.
    if (hasPicture || AskedToEnd() || now - start >= options.seconds) Application::Quit();
    // Reads the clock again, because "now" dates from before the frame's work and the rest depends
    // on how long that took.
    const double rest = pace.Rest(clock.RealSeconds(), Quality::Shared().frameRate);
    window ? window->Rest(rest) : std::this_thread::sleep_for(std::chrono::duration<double>(rest));
  }
  return !photographer.HasFailed();
}

// Returns the program's exit code.
int Play(const Options& options) {
  // A failure doesn't stop the game; it is reported below, once the application has loaded.
  const bool isKept = Stores::Open(options.playerFolder);
  Resources::AddFileKinds();
  StartWorld();
  const TicketCheck check =
      StartServices({options.server, options.playerFolder / "services", options.developer, options.cup});
  if (!StartRooms(options.server, check)) {
    Log::Error("The server's address must have the form host:port, not " + options.server);
    // 2 stands for a request that can't be carried out, as with invalid arguments; 1 stands for
    // trouble during the run or failed map checks.
    return 2;
  }
  RegisterContent();
  HelpDevelopers(options);
  Application::OnLoaded.Add(StartGameServices);
  // Captures by reference are fine here because the options belong to main() and outlive the
  // frames in which these callbacks run.
  if (!options.server.empty()) Application::OnLoaded.Add([&] { Troubles::WatchServer(options.server); });
  if (!isKept) Application::OnLoaded.Add([&] { Troubles::TellUnwritable(options.playerFolder); });
  if (options.battle > 0) Application::OnLoaded.Add([&] { StartAutopilot(options.battle); });
  if (options.monsters) Application::OnLoaded.Add(StartAutopilotAgainstMonsters);
  Scenes::OnChanged.Add([](const SceneInfo&, const SceneInfo& next) {
    Log::Write("Scene " + next.name + " loaded");
    KeepPicture();  // the new scene's components only start in its second frame
    Stores::KeepCopy();
  });
  // Returns before a window is opened or a scene is loaded, so the check also works without a
  // screen.
  if (options.checkMaps) return CheckMaps() ? 0 : 1;
  CheckPlans();
  const std::unique_ptr<Window> window = OpenWindow(options);
  if (options.show.empty()) {
    Scenes::Load(0);
  } else if (!ShowAlone(options.show)) {
    Log::Error("There is no scene, page or level named " + options.show);
    return 2;
  }
  const bool isDone = RunUntilQuit(window.get(), options);
  // A run that ended normally still gives 1 if the requested picture failed or any trouble was
  // noted. The window is destroyed on return, before main() ends the services and closes the
  // stores.
  return isDone && !Troubles::Any() ? 0 : 1;
}

}

int main(int count, char** arguments) {
  // Skips the first argument, the program's name.
  const auto options = ReadOptions({arguments + 1, arguments + count});
  if (!options) return 2;
  EndOnSignals();
  // Stays 1 if Play() throws.
  int result = 1;
  try {
    result = Play(*options);
  } catch (const std::exception& failure) {
    Log::Error(failure.what());
  }
  // Both calls follow every return of Play() and every standard exception, even one thrown before
  // the services were started or the stores opened, so they have to cope with that.
  EndServices();
  Stores::Close();
  return result;
}

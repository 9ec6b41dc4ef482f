// The options pages, and the side panel that opens them.
#include "game/menu/options/options.h"
#include "content/controls_panel.h"
#include "content/menu/menu.h"
#include "content/option_rows.h"
#include "engine/scene/application.h"
#include "game/framework/platform/service_keys.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/options/options_language.h"
#include "game/menu/options/options_sound.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/sidebar.h"
#include "game/widgets/options_controls.h"
#include "game/widgets/replay_kit.h"

using namespace MenuLook;

namespace {

constexpr float kBetween = 24;

// The panel is centred and has a fixed width, so that names and values stay close together on wide screens.
Place PanelPlace() {
  // With a width of 1400, 260 stay free on both sides of a screen of 1920. The height follows the
  // screen, less kTop above and kEdge below.
  return {{0.5f, 0}, {0.5f, 1}, {0.5f, 1}, {0, -kTop}, {1400, -kTop - kEdge}};
}

template <class Controller>
Controller& AddPage(OptionsView& options, const std::string& name) {
  using View = std::remove_cvref_t<decltype(std::declval<const Controller&>().View())>;
  SceneObject& page = options.Owner().AddChild(name);
  PlaceOf(page) = PanelPlace();
  page.SetActive(false);
  auto& view = page.Add<View>();
  auto& controller = page.Add<Controller>();
  controller.SetView(view);
  view.optionsMainController = options.optionsMainController;
  options.pages.emplace_back(&view);
  return controller;
}

// --- controls, sound and display ---

SceneObject& AddControls(OptionsView& options) {
  // AddControlsPanel brings its own view and controller, so just the last steps of AddPage are
  // repeated here.
  auto& view = AddControlsPanel(options.Owner(), PanelPlace()).View();
  view.optionsMainController = options.optionsMainController;
  options.pages.emplace_back(&view);
  return view.Owner();
}

// Laid out from the right edge: the arrow for more, the level's label, the arrow for less, and the
// hint 20 further left. The offsets are sums of kRow and kLevel, so a wider kLevel pushes the left
// arrow and the hint along.
void AddQuality(OptionRows& rows, OptionsSoundAndDisplayView& view) {
  constexpr float kLevel = 260;
  SceneObject& row = rows.Next("options_quality");
  StatesQuality& states = view.statesQuality;
  states.Next =
      OptionRows::AddArrow(row, "Next", 0, "arrow_right", [&view] { view.OnIncreaseQualityClick(); });
  states.Previous = OptionRows::AddArrow(row, "Previous", OptionRows::kRow + kLevel, "arrow_left",
                                         [&view] { view.OnDecreaseQualityClick(); });
  states.Label =
      &Localized(row, "Label", {Anchor::Right, {-OptionRows::kRow, 0}, {kLevel, OptionRows::kRow}}, "", 34)
           .With<LocalizationTextUI>();
  Text& hint =
      Localized(row, "iconHint", {Anchor::Right, {-2 * OptionRows::kRow - kLevel - 20, 0}, {300, 88}},
                "options_quality_hint", kSmallest, Anchor::Right);
  hint.wraps = true;
  hint.color = Look::kGold;
  states.iconHint = &hint.Owner();
}

SceneObject& AddSound(OptionsView& options) {
  auto& view = AddPage<OptionsSoundAndDisplayController>(options, "Sound").View();
  using View = OptionsSoundAndDisplayView;
  // Each row is placed below the one before, so the order of the calls is the order on the page.
  // `rows` ends with this function, which is why the listeners refer to the view alone.
  OptionRows rows(view.Owner());
  view.musicVolumeSlider = &rows.AddSlider("options_music", 0, 100, view.volumeMusicText);
  view.musicVolumeSlider->OnChanged.Add(&view, &View::OnChangeMusicVolume);
  view.volumeSoundSlider = &rows.AddSlider("options_sounds", 0, 100, view.volumeSoundsText);
  view.volumeSoundSlider->OnChanged.Add(&view, &View::OnChangeSoundVolume);
  AddQuality(rows, view);
  view.bloodFX = rows.AddSwitch("options_blood", [&view](bool on) { view.OnSwitchBloodFx(on); });
  view.postFX = rows.AddSwitch("options_post_effects", [&view](bool on) { view.OnSwitchPostFx(on); });
  PlainButton(view.Owner(), "btnDefault", {Anchor::BottomRight, {0, 0}, {520, kFinger}}, "options_default")
      .OnClick.Add(&view, &View::OnBtnDefaultClick);
  return view.Owner();
}

// --- language and information ---

// Adds the languages. Each is written in its own script, regardless of the current language.
SceneObject& AddLanguages(OptionsView& options) {
  // The first text identifies the language for OnBtnLanguageClick and languageButtons; the second
  // is what the player reads.
  constexpr std::array<std::array<const char*, 2>, 4> kLanguages{
      {{"English", "English"}, {"German", "Deutsch"}, {"Russian", "Русский"}, {"Arabic", "العربية"}}};
  auto& view = AddPage<OptionsLanguageController>(options, "Language").View();
  float top = 0;
  for (const auto& [language, ownName] : kLanguages) {
    const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {0, kFinger}};
    Button& button = TextButton(view.Owner(), language, place, ownName, kPlate);
    button.Child<Text>("Label").size = Look::kHeading;
    // Copies the name into the listener, because the loop's variables are gone by the time the
    // button is pressed.
    button.OnClick.Add([&view, language = std::string(language)] { view.OnBtnLanguageClick(language); });
    // Has the same place and text as the button and is added after it, so it covers the button
    // while it is shown.
    SceneObject& chosen = Plate(view.Owner(), std::string(language) + "Chosen", place, Look::kAccent).Owner();
    Label(chosen, "Label", Place(), ownName, Look::kHeading, Anchor::Center);
    view.languageButtons.push_back({language, {&chosen, &button.Owner()}});
    top += kFinger + kBetween;
  }
  return view.Owner();
}

// Decides in one place whether the info page mentions writing and whether the first page has the
// support button, so that the two agree.
bool CanWriteToUs() {
  return !Service::FeedbackMailAddress().empty();
}

SceneObject& AddInfo(OptionsView& options) {
  auto& view = AddPage<OptionsInfoController>(options, "Info").View();
  // The first text ends at 260 + 130 = 390 and the second at 410 + 130 = 540, which leaves 50 or
  // 60 below the last one.
  const float height = CanWriteToUs() ? 600 : 440;
  SceneObject& panel = Plate(view.Owner(), "Panel", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, height}}).Owner();
  Label(panel, "Name", {Anchor::Top, {0, -60}, {1200, 90}}, Application::Name(), 76, Anchor::Center);
  Caption(panel, "Version", {Anchor::Top, {0, -160}, {1200, 50}}, Application::VersionText(), 36).color =
      Look::kFaintText;
  const auto addWords = [&panel](const char* key, float top) {
    const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {-160, 130}};
    Localized(panel, key, place, key, 34, Anchor::Top).wraps = true;
  };
  addWords("options_info_text", 260);
  if (CanWriteToUs()) addWords("options_info_write", 410);
  return view.Owner();
}

// --- the screen recorder ---

SceneObject& AddRecorder(OptionsView& options) {
  auto& view = AddPage<ReplayKitController>(options, "Recorder").View();
  float top = 0;
  // `chosen` is an output: it receives the check mark's object, through which the view can show
  // the state of this row.
  const auto add = [&](const char* name, const char* key, Ref<SceneObject>& chosen,
                       void (ReplayKitView::*press)()) -> SceneObject& {
    Button& row =
        PlainButton(view.Owner(), name, {{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {0, kFinger}}, key, kPlate);
    chosen =
        &Picture(row.Owner(), "Chosen", {Anchor::Right, {-28, 0}, {60, 60}}, "Sprites/check", Look::kGood)
             .Owner();
    row.OnClick.Add(&view, press);
    top += kFinger + kBetween;
    return row.Owner();
  };
  add("btnManual", "recorder_manual", view.manualRecordActiveFX, &ReplayKitView::OnToggleManualRecordClick);
  add("btnAuto", "recorder_auto", view.autoRecordActiveFX, &ReplayKitView::OnToggleAutoRecordClick);
  add("btnTurnOff", "recorder_off", view.recordActiveFX, &ReplayKitView::OnToggleTurnOffRecordClick);
  add("btnMicrophone", "recorder_microphone", view.recordMicrophoneActiveFX,
      &ReplayKitView::OnToggleRecordMicrophoneClick);
  view.btnBroadcast = &add("btnBroadcast", "recorder_broadcast", view.broadcastActiveFX,
                           &ReplayKitView::OnToggleBroadcastClick);
  return view.Owner();
}

// --- the first page: eight rows in two columns ---

class Entries {
 public:
  explicit Entries(SceneObject& page) : page_(page) {}

  // Fills the left column from top to bottom, then the right one: with number_ at 5, the result is
  // the second row on the right. On a screen 1920 wide, a row is 960 - 60 = 900 wide, and the
  // shift of 18 towards the middle puts the columns at 48 to 948 and 972 to 1872. That leaves
  // kEdge outside and kBetween in the middle. There is room for eight: a ninth would get column 2,
  // beyond the right edge.
  Place Next() {
    const int column = number_ / 4, line = number_ % 4;
    ++number_;
    const float share = 0.5f * static_cast<float>(column);
    return {{share, 1},
            {share + 0.5f, 1},
            {0.5f, 1},
            {column == 0 ? (kEdge - kBetween / 2) / 2 : -(kEdge - kBetween / 2) / 2,
             -kTop - static_cast<float>(line) * (kFinger + kBetween)},
            {-kEdge - kBetween / 2, kFinger}};
  }
  Button& Add(const char* name, const char* icon, const char* key) {
    return RowButton(page_, name, Next(), icon, key);
  }

 private:
  SceneObject& page_;
  int number_ = 0;
};

// Adds a switch that looks like the buttons next to it.
void AddNotification(OptionsMainView& view, const Place& place) {
  // OptionRows arranges its rows inside an object, so `entry` serves as a frame that brings the
  // switch to `place`. The row is found again by its key, and its name starts at 112 as in
  // RowButton: 28 + 60 + 24.
  SceneObject& entry = view.Owner().AddChild("Notification");
  PlaceOf(entry) = place;
  view.notification = OptionRows(entry).AddSwitch("options_notification",
                                                  [&view](bool on) { view.OnSwitchNotification(on); });
  SceneObject& row = *entry.FindChild("options_notification");
  row.Get<Image>()->tint = kPlate;
  Picture(row, "Icon", {Anchor::Left, {28, 0}, {60, 60}}, "Sprites/news", Look::kText);
  PlaceOf(*row.FindChild("Name")).position.x = 112;
}

// Each page is built on the way to its button, and its view takes over
// options.optionsMainController, so FillOptions sets that first. The first four entries fill the
// left column, the others the right one.
void AddMain(OptionsController& controller) {
  OptionsView& options = controller.View();
  auto& view = options.optionsMainController->Add<OptionsMainView>();
  options.optionsMainController->Add<OptionsMainController>().SetView(view);
  view.optionsController = &controller;
  Entries entries(view.Owner());
  const auto addPage = [&](const char* name, const char* icon, const char* key, SceneObject& page) {
    // The page is bound to the listener, so one method serves all the buttons that open pages.
    entries.Add(name, icon, key)
        .OnClick.Add(&view, &OptionsMainView::OnBtnPageClick, Ref<SceneObject>(&page));
  };
  addPage("btnControls", "gamepad", "options_controls", AddControls(options));
  addPage("btnSound", "sound", "options_sound", AddSound(options));
  addPage("btnLanguage", "globe", "options_language", AddLanguages(options));
  addPage("btnInfo", "info", "options_info", AddInfo(options));
  entries.Add("btnProfile", "friends", "options_profile")
      .OnClick.Add(&view, &OptionsMainView::OnBtnPlayerProfileClick);
  entries.Add("btnTutor", "flag", "options_tutor").OnClick.Add(&view, &OptionsMainView::OnBtnTutorClick);
  if (CanWriteToUs()) {
    entries.Add("btnCustomer", "letter", "options_support")
        .OnClick.Add(&view, &OptionsMainView::OnBtnCustomerClick);
  }
  // Comes last, so that no gap is left without the support button: the switch is then in the third
  // row on the right instead of the fourth.
  AddNotification(view, entries.Next());
}

// --- the side panel ---

void AddSidebar(const Menu& menu) {
  // Adds just the hidden object with its view and controller and registers it at the HUD, so that
  // the side panel can be referred to before FillSidebar adds its contents.
  SceneObject& sidebar = menu.hud.Owner().FindChild("Sidebar")->AddChild("SidebarMenu");
  PlaceOf(sidebar) = Place();
  sidebar.SetActive(false);
  auto& view = sidebar.Add<SidebarMenuView>();
  auto& controller = sidebar.Add<SidebarMenuController>();
  controller.SetView(view);
  menu.hud._sidebarMenuController = &controller;
}

void FillSidebar(SidebarMenuController& controller) {
  constexpr float kWidth = Columns(2) + kEdge;
  SidebarMenuView& view = controller.View();
  // Covers the whole screen, so that a press beside the panel closes it. It has to be added before
  // the panel, or it would lie in front and take the presses meant for the rows.
  Button& outside = BareButton(view.Owner(), "Outside", Place());
  Ground(outside.Owner(), "Veil", Place(), Look::kVeil);
  outside.OnClick.Add(&controller, &SidebarMenuController::Close);
  SceneObject& panel = Panel(view.Owner(), "Panel", {{1, 0}, {1, 1}, {1, 0.5f}, {0, 0}, {kWidth, 0}}).Owner();
  Localized(panel, "Title", {Anchor::TopLeft, {32, -28}, {380, 64}}, "sidebar_title", Look::kTitle,
            Anchor::Left);
  IconButton(panel, "btnClose", {Anchor::TopRight, {-kEdge, -5}, {kFinger, kFinger}}, "close")
      .OnClick.Add(&controller, &SidebarMenuController::Close);
  float top = kTop;
  const auto add = [&](const char* name, const char* icon, const char* key,
                       void (SidebarMenuView::*press)()) -> Button& {
    Button& row =
        RowButton(panel, name, {Anchor::TopLeft, {24, -top}, {kWidth - 24 - kEdge, kFinger}}, icon, key);
    row.With<Image>().tint = Look::kButton;
    row.OnClick.Add(&view, press);
    top += kFinger + 16;
    return row;
  };
  add("btnDailyBonus", "gift", "daily_title", &SidebarMenuView::OnBtnDailyBonusClick);
  add("btnSettings", "gear", "options_title", &SidebarMenuView::OnBtnSettingsClick);
  add("btnTutor", "flag", "options_tutor", &SidebarMenuView::OnBtnTutorClick);
  add("btnQuit", "exit", "quit_game", &SidebarMenuView::OnBtnQuitClick);
  // Last, because it is hidden on devices that can't record: it would leave a gap.
  view.btnReplayKit =
      &add("btnReplayKit", "circle", "recorder_title", &SidebarMenuView::OnBtnReplayKitClick).Owner();
}

}

// The first of two steps. FillOptions looks up the page's controller and the side panel that are
// made here, so it has to run later.
void MakeOptions(const Menu& menu) {
  NewPage<OptionsController>(menu, "Options");
  AddSidebar(menu);
}

void FillOptions(const Menu& menu) {
  OptionsController& controller = *menu.pages.Find<OptionsController>();
  OptionsView& view = controller.View();
  AddHeader(view, "options_title", {}, &OptionsView::OnBtnBackClick);
  SceneObject& main = view.Owner().AddChild("Main");
  PlaceOf(main) = Place();
  // Must be set before AddMain and AddRecorder, because the views of the pages that they build
  // take it over.
  view.optionsMainController = &main;
  AddMain(controller);
  // The recorder's page lies inside the options page, but has no button on its first page: the
  // side panel's view gets it instead.
  menu.hud._sidebarMenuController->View().replayKitController = &AddRecorder(view);
  FillSidebar(*menu.hud._sidebarMenuController);
}

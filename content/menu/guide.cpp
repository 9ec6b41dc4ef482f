// An arrow that shows new players the button for their first match.
#include "content/menu/menu.h"
#include "content/pieces.h"
#include "engine/scene/template.h"
#include "engine/storage/picture.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget_animator.h"
#include "game/account/playfab_manager.h"
#include "game/match/tutorial/tutorial_pointers.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/shell_popups.h"

namespace {

constexpr float kSize = 96, kSway = 22;  // units
constexpr const char* kPointer = "LookAtMe";

// Builds an arrow that moves back and forth, towards the button to its right.
void BuildPointer(SceneObject& root) {
  root.name = kPointer;
  auto& arrow = root.Add<Image>();
  arrow.sprite = Resources::Load<Sprite>("Textures/GUI/Sprites/arrow_right");
  arrow.tint = Look::kGold;
  arrow.catchesPointer = false;
  // Hangs to the left of its parent: the arrow's right edge starts 22 units before the parent's
  // left edge.
  arrow.place = {{0, 0.5f}, {0, 0.5f}, {1, 0.5f}, {-kSway, 0}, {kSize, kSize}};
  auto& moves = root.Add<WidgetAnimator>();
  // One cosine wave per cycle: x is -22 at progress 0, 0 at 0.5 and -22 again at 1, so repeats
  // join without a jump.
  moves.Add("Nod", {.seconds = 0.9f, .show = [&arrow](float progress) {
                      arrow.place.position.x = -kSway * (0.5f + 0.5f * std::cos(2 * kPi * progress));
                    }});
  moves.SetBool("Nod", true);
}

// Waits until the account has loaded, then starts the guide if the player hasn't played a match yet.
class Newcomer : public Component {
 public:
  Ref<CutScene_TutorUI> guide;
  Ref<MenuHUDController> menu;

 protected:
  // Decides just once. Until the menu is active and the account's settings are there, each frame
  // returns early. After that, the component switches itself off, whether or not it started the
  // guide.
  void EachFrame() override {
    const PlayFabManager& account = *PlayFabManager::Instance();
    if (!menu->Owner().Active() || !account.PlayerSettings()) return;
    if (account.GetStatistics("NumOfBattles") == 0)
      guide->_cutScenePart = CutScene_TutorUI::CutScenePart::Part_WeitCloseNamePopup;
    SetEnabled(false);
  }
};

}

// Has to run after FillHome, which creates the button searched for here, and after AddLoaders,
// because hub.LoadingPrefab is read at this moment. If the button is missing, the menu goes on
// without a guide.
void AddGuide(MainSceneConnection& hub) {
  SceneObject* battle = hub._menuHUDController->Owner().FindChild("Pages/Home/Fight/btnBattle");
  if (!battle) return Log::Warning("The menu has no button that leads into a battle.");
  // Registered first, since Resources::Load finds the template by the same name further down.
  Template::Register(kPointer, BuildPointer);
  SceneObject& object = hub.Owner().AddChild("Guide");
  auto& guide = object.Add<CutScene_TutorUI>();
  guide.GoInBattleGroundButton = {battle};
  guide.BlockPopup = {&hub._namePopupController->Owner(), &hub._protectionRegulationPopupController->Owner(),
                      hub.LoadingPrefab, hub.Owner().FindChild("Popups/PopupWhatIsNew")};
  guide.LookAtMeButton = guide.LookAtMeButtonSpecial = Resources::Load<Template>(kPointer);
  guide.AfterStart();
  auto& newcomer = object.Add<Newcomer>();
  newcomer.guide = &guide;
  newcomer.menu = hub._menuHUDController;
}

#include "content/scenes/scenes.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "game/framework/screens/splash.h"

namespace {

// Until there is a course to play, everybody has completed it.
class CompletedTutorial : public Component {
  void WhenStarted() override {
    Settings::SetInt("TutorialComplete", 1);
    Scenes::Load(SplashController::MainSceneName);
  }
};

}

void BuildTutorial() {
  Create("Tutorial").Add<CompletedTutorial>();
}

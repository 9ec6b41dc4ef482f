#include "content/scenes/instructor.h"

#include "engine/level/build_level.h"
#include "engine/level/path_follower.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "game/match/ai/ai_tutor.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/tutorial/cut_scene_tutor.h"

namespace {

using Step = CutScene_Tutor::CutScenePart;

// Moves the instructor along a path at each step of the tutorial. When he stands still, he faces the player.
class Instructor : public Component {
 public:
  Ref<CutScene_Tutor> director;
  Ref<kv_AISync> body;
  Ref<SceneObject> toRing, toTargets;

 private:
  static constexpr float kPace = 0.3f;  // share of a path per second, which is at least 3 m
  static constexpr float kTurning = 6;  // share of the remaining angle per second

  void EachFrame() override {
    if (!isDressed_) Dress();
    if (director->Step() == Step::Part_1) Begin(toRing);
    if (director->Step() == Step::Part_2 && Get<PathFollower>()->progress == 1) Begin(toTargets);
    const Vec3 step = Owner().Position() - std::exchange(last_, Owner().Position());
    Face(step == Vec3(0) ? ToNewcomer() : step);
  }

  // Called until the profile has loaded. The instructor's look doesn't need the catalogue.
  void Dress() {
    body->SetCustomizationSet("custom0");
    isDressed_ = body->Gun();
  }

  void Begin(Ref<SceneObject>& way) {
    if (!way) return;
    auto& walk = *Get<PathFollower>();
    walk.path = std::exchange(way, nullptr);
    walk.speed = kPace;
    walk.progress = 0;
  }

  Vec3 ToNewcomer() const {
    const auto& avatar = director->gameManager->OurPlayer;
    return avatar ? avatar->Position() - Owner().Position() : Vec3(0);
  }

  void Face(Vec3 way) {
    way.y = 0;
    if (way == Vec3(0)) return;
    const float share = std::min(kTurning * Time::FrameTime(), 1.0f);
    Owner().SetRotation(Slerp(Owner().Rotation(), LookRotation(way), share));
  }

  bool isDressed_ = false;
  Vec3 last_{0};
};

}

void AddInstructor(const PlacedLevel& level, CutScene_Tutor& director) {
  SceneObject& place = *level.Path("InstructorToRing")->Children().front();
  SceneObject& bot = Instantiate(TemplateAt("Prefabs/AI/Bot_Tutor"), place.Position(), kNoTurn);
  SceneObject& leader = Create("Instructor");
  leader.SetPosition(place.Position());
  auto& instructor = leader.Add<Instructor>();
  instructor.director = &director;
  instructor.body = bot.Get<kv_AISync>();
  instructor.toRing = level.Path("InstructorToRing");
  instructor.toTargets = level.Path("InstructorToTargets");
  leader.Add<PathFollower>();
  leader.Add<MoveTransform>();
}

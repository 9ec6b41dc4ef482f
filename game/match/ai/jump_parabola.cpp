// A unit's jump across a link of the navigation mesh.
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/player/player_animator.h"

namespace BehaviorData {

namespace {

constexpr float kSecondsPerMetre = 0.14f;
constexpr float kShortestFlight = 0.01f;  // seconds, for a link without length
constexpr float kLongFrom = 3;            // metres
constexpr float kLanded = 0.99f;          // fraction of the way
constexpr float kAcceleration = 40;       // the agent's acceleration from its first jump on

struct Leap {
  float lowest, highest;  // metres at the highest point
  float rest;             // seconds after landing
  float clipLength;       // seconds of a monster's animation
  int jumpType;           // number of that animation
};
constexpr Leap kShortLeap{1.5f, 2, 0.3f, 0.133f, 0}, kLongLeap{2, 3, 0.4f, 0.767f, 3};

void PlayMonsterLeap(kv_PlayerAnimator& driver, const Leap& leap, float seconds) {
  driver.JumpType = leap.jumpType;
  if (driver.Anim()) driver.Anim()->SetFloat("SpeedJump", leap.clipLength / seconds);
}

}

// While this object exists, the jump controls how the agent crosses its link. It belongs to the routine, so
// it is also destroyed if the tree is stopped in mid-air.
class Unit::JumpUnderWay {
 public:
  explicit JumpUnderWay(Unit& unit) : unit_(unit) {
    unit_.isJumping = true;
    unit_.Agent->crossesLinks = false;
    unit_.Agent->acceleration = kAcceleration;
    unit_.Agent->stopped = true;
  }
  ~JumpUnderWay() {
    unit_.isJumping = false;
    if (!unit_.Agent) return;
    unit_.Agent->stopped = false;
    unit_.Agent->crossesLinks = true;
  }
  JumpUnderWay(const JumpUnderWay&) = delete;
  JumpUnderWay& operator=(const JumpUnderWay&) = delete;

 private:
  Unit& unit_;
};

Routine Unit::JumpParabola(std::shared_ptr<BehaviorDataHolder> holder) {
  Unit& me = holder->Me;
  if (me.isJumping || !me.Animator || !me.Agent || !me.Agent->OnMesh()) co_return;
  const std::optional<NavLink> link = me.Agent->Link();
  if (!link) co_return;
  const JumpUnderWay underWay(me);

  const float distance = Distance(link->start, link->end);
  const Leap& leap = distance >= kLongFrom ? kLongLeap : kShortLeap;
  const float seconds = std::max(distance * kSecondsPerMetre, kShortestFlight);
  if (me.AISync->IsMorkin()) PlayMonsterLeap(*me.Animator, leap, seconds);
  me.AISync->velocity = me.Animator->velocity = Vec3(0);

  const float height = Random::Shared().Between(leap.lowest, leap.highest);
  const Vec3 from = me.Agent->Owner().Position(), to = link->end + kUp * me.Agent->baseOffset;
  for (float share = 0; share < kLanded && me.Agent && me.Agent->OnMesh();) {
    const float lift = height * 4 * (share - share * share);
    me.Agent->Owner().SetPosition(Lerp(from, to, share) + kUp * lift);
    share += Time::FrameTime() / seconds;
    co_await NextFrame();
  }

  if (me.Agent && me.Agent->OnMesh()) me.Agent->FinishLink();
  if (me.AISync && me.AISync->m_PlayerAnimation) me.AISync->m_PlayerAnimation->SetGrounded(true);
  co_await Seconds(leap.rest);
}

}

/*
 * Turns the player's buttons and axes into one velocity, moveDirection, and moves the avatar's
 * capsule by it once per frame. On the ground this velocity is built anew in each frame from
 * posture, speed, slope and jump. In the air it carries over, so gravity adds up and the course of
 * the take-off is kept. The result of each move, grounded, decides which of the two branches the
 * next frame takes. Ladders and platforms act by changing the same state, and falls are passed to
 * kv_PlayerDamageManager as damage.
 */
#include "game/match/player/player_movement.h"

#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/gameplay_timer.h"

using Controls = CrossPlatformInputManager;

namespace {

constexpr float kStandingHeight = 1.8f, kCrouchedHeight = 1.4f;  // heights of the capsule
constexpr Vec3 kCrouchedCentre{0, -0.3f, 0};
constexpr float kHeadRoom = 1.6f;               // metres above the feet that must be free for standing up
constexpr float kSprint = 1.4f, kTired = 0.7f;  // factors of the running speed
constexpr float kTimerHideDelay = 0.5f;         // seconds
constexpr float kLeastEnergyUse = 1;            // seconds; after a shorter sprint, no rest is needed
constexpr float kDiagonal = 0.7071f;
constexpr float kSoftLanding = 0.0065f;  // metres; shorter falls don't count as a landing
constexpr float kFatalFall = 10;         // a fall is fatal beyond this multiple of fallingDamageThreshold
constexpr float kOffLadderSpeed = 5;
constexpr float kStill = 0.01f;  // metres per second; lower speeds come from rounding on a moving platform

bool AnyPressed(const std::vector<std::string>& buttons) {
  return std::any_of(buttons.begin(), buttons.end(), Controls::GetButtonDown);
}

}

void kv_PlayerMovement::WhenStarted() {
  controller = Get<CharacterMover>();
  damageManager = Get<kv_PlayerDamageManager>();
  speed = walkSpeed;
  // Lets the first jump happen at once, as if the player had already rested long enough on the
  // ground.
  jumpTimer = antiBunnyHopFactor;
  if (BobObject) m_HeadBob.Setup(*BobObject, m_IntervalStep);
  if (!isMine()) SetEnabled(false);
}

void kv_PlayerMovement::Step() {
  // The last move's velocity may include a platform's, so that part is subtracted once. The
  // exchange clears it, because frames in the air or on a ladder set no new value.
  vel = controller->Velocity() - std::exchange(carried, Vec3{0});
  if (Length(vel) < kStill) vel = Vec3{0};
  velMagnitude = Length(vel);
  if (m_OnLadder) {
    // Restarts the fall at the current height, so a player who catches a ladder in mid-fall and
    // lets go later is only hurt for the distance below that point.
    m_HPoint = Owner().Position().y;
    grounded = run = sprint = false;
  } else {
    ReadInput();
    SprintWhileHeld();
    grounded ? MoveOnGround() : MoveInAir();
    CrouchOrStand();
    // MoveOnGround has just rebuilt moveDirection. Added to a velocity that is kept, as in the
    // air, the platform's speed would grow with every frame.
    if (isPlatformMove && grounded) {
      moveDirection += platformVelocity;
      carried = {platformVelocity.x, 0, platformVelocity.z};  // on the ground, velocities are horizontal
    }
    moveDirection.y -= gravity * Time::FrameTime();
    // Without this correction, players would jump less high at lower frame rates. The height is the same as
    // at 60 frames per second.
    constexpr float kFrameTime = 1.0f / 60;
    // With gravity 20, a frame of 1/30 s gets 20 * (1/30 - 1/60) * 0.5, about 0.17 m/s upwards.
    // This applies to the current move only; stored in moveDirection, it would add up.
    const Vec3 tooMuch = kUp * gravity * (Time::FrameTime() - kFrameTime) * 0.5f;
    grounded = controller->Move((moveDirection + tooMuch) * Time::FrameTime());
  }
  SteerInAir();
}

void kv_PlayerMovement::AfterFrame() {
  lastPosition = Owner().Position();
}

void kv_PlayerMovement::ReadInput() {
  inputX = Controls::GetAxisRaw("Horizontal");
  inputY = Controls::GetAxisRaw("Vertical");
}

// Sprinting uses up energy, and resting restores it. Each timer starts with what the other one has used.
void kv_PlayerMovement::SprintWhileHeld() {
  superRunCoef = 1;
  const auto hud = GameplayHUD();
  GameplayTimer* energy = hud ? hud->EnergyTimer.Get() : nullptr;
  GameplayTimer* rest = hud ? hud->EnergyCooldownTimer.Get() : nullptr;
  if (energy && rest) {
    if (Controls::GetButtonDown("SuperRun")) {
      rest->Stop(false);
      energy->Init(rest->InverseTime(), nullptr, kTimerHideDelay);
    } else if (Controls::GetButtonUp("SuperRun")) {
      energy->Stop(false);
      if (energy->InverseTime() >= kLeastEnergyUse)
        rest->Init(energy->InverseTime(), nullptr, kTimerHideDelay);
    } else if (energy->Activated() && !Controls::GetButton("SuperRun")) {
      energy->Stop(false);  // the button was released while something covered the match
    }
  }
  if (!Controls::GetButton("SuperRun")) return;
  // With a runSpeed of 10, this gives 14 m/s while energy is left and 7 when it has run out.
  // Without the HUD's timers, sprinting never tires.
  superRunCoef = energy && energy->CurrentTime() == 0 ? kTired : kSprint;
  // A sprint goes straight ahead, whatever the axes say.
  inputX = 0;
  inputY = 1;
}

void kv_PlayerMovement::MoveOnGround() {
  canSecond = isSuperJump = false;
  if (m_PlayerState == PlayerState::Jump || m_PlayerState == PlayerState::SuperJump) {
    // A jump from a crouch keeps the low capsule. Under a low roof the player must stay crouched
    // on landing, or the capsule would grow into the roof.
    const bool staysDown = controller->height < kStandingHeight && !HasHeadRoom();
    m_PlayerState = staysDown ? PlayerState::Crouch : PlayerState::Stand;
  }
  Land();
  // Until the eyes are back near standing height, run keeps the false that crouching gave it, so a
  // player who is getting up walks first.
  if (canRun && cameraHolder->LocalPosition().y > normalHeight - 0.1f) {
    run = !Controls::GetButton("Fire2");  // players walk slowly while aiming
    sprint = run && velMagnitude > 10;
  }
  // The slide has already set moveDirection, so walking and jumping are skipped.
  if (SlidesDown()) return;

  ChooseSpeed();
  const float share = inputX != 0 && inputY != 0 ? kDiagonal : 1;
  // The downward part grows with the speed, to keep a fast player on uneven ground: at 10 m/s it
  // is 7.5 m/s. JumpWhenPressed overwrites it, so it must run later.
  moveDirection = Owner().Rotation() * Vec3{share * inputX, -antiBumpFactor, share * inputY} * speed;
  SwayHead();
  JumpWhenPressed();
}

void kv_PlayerMovement::Land() {
  // Clearing the flag here makes each fall count once, in the first frame on the ground.
  if (!std::exchange(falling, false)) return;
  const float fallDistance = m_HPoint - Owner().Position().y;
  if (fallDistance > fallingDamageThreshold) FallingDamageAlert(fallDistance);
  if (fallDistance > kSoftLanding && fallDistance < fallingDamageThreshold)
    kv_EventHandler::OnSmallImpactEvent();
}

bool kv_PlayerMovement::SlidesDown() {
  if (!slideWhenOverSlopeLimit) return false;
  const auto ground = Physics::Ray(Owner().Position(), -kUp, controller->height * 0.5f + controller->radius,
                                   {.skip = &Owner(), .surfaces = false});
  if (!ground || Angle(ground->normal, kUp) <= controller->slopeLimit - 0.1f) return false;
  const Vec3 normal = ground->normal;
  // Mirrors the normal downwards and flattens it onto the slope, which gives the downhill
  // direction. For a normal of (0.6, 0.8, 0), the projection is (0.768, -0.576, 0), or (0.8, -0.6,
  // 0) at length 1.
  moveDirection = Normalize(ProjectOnPlane({normal.x, -normal.y, normal.z}, normal)) * slideSpeed;
  return true;
}

void kv_PlayerMovement::ChooseSpeed() {
  if (m_PlayerState == PlayerState::Crouch) {
    speed = crouchSpeed;
    run = sprint = false;
    // Holding a forward key ends the crouch, unless the right mouse button is held or the roof is
    // too low.
    const bool forward = std::any_of(ForwardKey.begin(), ForwardKey.end(), Input::InPlay::Held);
    if (forward && !Input::InPlay::Held(Key::MouseRight) && HasHeadRoom()) m_PlayerState = PlayerState::Stand;
  } else if (run) {
    speed = runSpeed * superRunCoef;
  } else {
    speed = Controls::GetButton("Fire2") ? crouchSpeed : walkSpeed;
  }
}

void kv_PlayerMovement::SwayHead() {
  const float moved = Length(controller->Velocity());  // with the platform, which makes the view sway, too
  if (moved == 0 || !BobObject) return;
  const float pace = moved + speed * (m_PlayerState == PlayerState::Stand ? 1 : 0.7f);
  BobObject->SetLocalPosition(
      Lerp(BobObject->LocalPosition(), m_HeadBob.DoHeadBob(pace), Time::FrameTime() * m_BobLerp));
}

void kv_PlayerMovement::JumpWhenPressed() {
  // With a factor of 1, a press in the first ground frame after a jump is ignored and only raises
  // the timer; the next frame accepts one.
  if (!AnyPressed(JumpKey) || jumpTimer < antiBunnyHopFactor) {
    ++jumpTimer;
    return;
  }
  jumpTimer = 0;
  moveDirection.y = jumpSpeed;
  if (CanSuperJump) StartRoutine(secondJump());
  m_PlayerState = PlayerState::Jump;
}

Routine kv_PlayerMovement::secondJump() {
  // Inside a moving platform, canSecond stays false, so the jump can't be followed by a second
  // one.
  if (isPlatformMove && insidePlatform) co_return;
  co_await Seconds(SecondJumpDelay);
  canSecond = true;
}

void kv_PlayerMovement::MoveInAir() {
  run = sprint = false;
  const float height = Owner().Position().y;
  if (height > lastPosition.y || !falling) m_HPoint = height;
  falling = true;
  // Doesn't wait for a landing: with a threshold of 10, this happens after 100 m. Only the sign of
  // -1 matters, and once health is 0, GetFallDamage ignores the repeated calls.
  if (m_HPoint - height > kFatalFall * fallingDamageThreshold) FallingDamageAlert(-1);
  SecondJumpWhenPressed();
}

void kv_PlayerMovement::SecondJumpWhenPressed() {
  if (!canSecond || !CanSuperJump || !AnyPressed(SuperJumpKey)) return;
  jumpTimer = 0;
  // Replaces the vertical speed instead of adding to it, so the gain in height is the same whether
  // the player was rising or falling.
  moveDirection.y = SuperJumpSpeed;
  canSecond = false;
  isSuperJump = true;
  m_PlayerState = PlayerState::SuperJump;
  kv_EventHandler::OnSmallImpactEvent();
  AudioSource* source = Get<AudioSource>();
  if (!source || !SuperJumpSound) return;
  source->clip = SuperJumpSound;
  source->Play();
}

// The capsule doesn't change in the air, so a player who jumps while crouching also lands crouching.
void kv_PlayerMovement::CrouchOrStand() {
  if (std::any_of(CrouchKey.begin(), CrouchKey.end(), Input::InPlay::Pressed)) {
    if (m_PlayerState == PlayerState::Stand) {
      m_PlayerState = PlayerState::Crouch;
    } else if (m_PlayerState == PlayerState::Crouch && HasHeadRoom()) {
      m_PlayerState = PlayerState::Stand;
    }
  }
  const Vec3 eyes = cameraHolder->LocalPosition();
  // During a jump neither branch below applies, so the eyes stay where they are.
  float wanted = eyes.y;
  if (m_PlayerState == PlayerState::Crouch) {
    TakePosture(kCrouchedHeight, kCrouchedCentre);
    wanted = crouchHeight;
  } else if (m_PlayerState == PlayerState::Stand) {
    TakePosture(kStandingHeight, Vec3{0});
    wanted = normalHeight;
  }
  if (wanted == eyes.y) return;
  const bool snaps = m_PlayerState == PlayerState::Stand && eyes.y > normalHeight;
  // Makes the speed independent of the frame rate. It is the same as at 30 frames per second.
  constexpr float kFrameRate = 30;
  // For a delay of 8, the share is SmoothStep(8 / 30), about 0.175 of the remaining way per 1/30
  // s. At 60 frames per second, way is about 0.092, and two such frames again cover 0.175.
  const float share = SmoothStep(0, 1, m_crounchDelay / kFrameRate);
  const float way = 1 - std::pow(1 - share, Time::FrameTime() * kFrameRate);
  const float height = snaps ? wanted : Lerp(eyes.y, wanted, way);
  cameraHolder->SetLocalPosition({eyes.x, height, eyes.z});
}

void kv_PlayerMovement::TakePosture(float capsuleHeight, Vec3 capsuleCentre) {
  controller->height = capsuleHeight;
  controller->centre = capsuleCentre;
}

bool kv_PlayerMovement::HasHeadRoom() const {
  // Starts at the bottom of the current capsule, so the test works for both postures.
  const Vec3 feet = Owner().Position() + *controller->centre - kUp * (controller->height * 0.5f);
  const auto roof = Physics::Sphere(feet, controller->radius, Owner().Up(), kHeadRoom, {.skip = &Owner()});
  return !roof;
}

// Called after the move, so it affects the next one.
void kv_PlayerMovement::SteerInAir() {
  if (!BoostMovement || !CanSuperJump || !isSuperJump || grounded) {
    if (BoostSource && BoostSource->IsPlaying()) BoostSource->Stop();
    return;
  }
  // Only ground frames choose speed, so steering depends on how fast the player was at take-off.
  // Without input, the horizontal motion stops, while the vertical speed is kept.
  const float control = (inputX != 0 && inputY != 0 ? AirControlFactor.y : AirControlFactor.x) * speed;
  moveDirection = Owner().Rotation() * Vec3{control * inputX, moveDirection.y, control * inputY};
  if (!BoostSource) return;
  if (!BoostSource->clip) BoostSource->clip = SuperJumpSound;
  BoostSource->volume = Lerp(BoostSource->volume, 0.5f * std::abs(inputX + inputY), Time::FrameTime() * 3);
  if (!BoostSource->IsPlaying()) BoostSource->Play();
}

void kv_PlayerMovement::OnLadder() {
  m_OnLadder = true;
  // Drops the old velocity, so a player who leaves without pushing forward falls from rest.
  moveDirection = Vec3{0};
  grounded = false;
}

void kv_PlayerMovement::OffLadder() {
  m_OnLadder = false;
  if (Controls::GetAxis("Vertical") > 0) moveDirection = Owner().Forward() * kOffLadderSpeed;
}

void kv_PlayerMovement::JumpOffLadder() {
  m_OnLadder = false;
  // Looking level, with a speed of 5, this gives 5 m/s forward and 1 m/s up.
  moveDirection = (cameraHolder->Forward() + Vec3{0, 0.2f, 0}) * ladderJumpSpeed;
}

void kv_PlayerMovement::isMovePlatform(bool state, Vec3 velocity, bool inside) {
  // The velocity is taken from every call, since a platform may change its speed while the player
  // stays on it. The bobbing below only changes when state does.
  platformVelocity = velocity;
  insidePlatform = inside;
  if (state == isPlatformMove) return;
  isPlatformMove = state;
  if (GunBob) GunBob->SetEnabled(!state);
  m_HeadBob.BobPlatformMove(state);
}

void kv_PlayerMovement::LookAt(const SceneObject& target) {
  BobObject->Parent()->Parent()->LookAt(target.Position());
}

void kv_PlayerMovement::LookAt(Vec3 angles) {
  BobObject->Parent()->Parent()->SetLocalEulerAngles(angles);
}

void kv_PlayerMovement::FallingDamageAlert(float fallDistance) {
  // At 2.3 per metre, a fall of 12 m costs 27.6 points. A negative distance stays negative, which
  // GetFallDamage treats as fatal.
  const float amount = FallDamageMultipler * fallDistance;
  if (damageManager) damageManager->GetFallDamage(amount);
  kv_EventHandler::EventFall(amount);
}

Ref<GamePlayHUDController> kv_PlayerMovement::GameplayHUD() {
  // Looks for the HUD again on each call until the menu provides one, then keeps it.
  if (!gameplayHUD) {
    const kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
    const auto* menu = manager ? manager->Get<kv_RoomMenu>() : nullptr;
    if (menu) gameplayHUD = menu->GamePlayHUD;
  }
  return gameplayHUD;
}

// Makes the local player walk, run, jump and crouch. Disables itself on other players' avatars.
#pragma once

#include "engine/input/input.h"
#include "engine/time/routine.h"
#include "game/match/player/curve_controller_bob.h"
#include "game/match/rules/photon_helper.h"

class AudioClip;
class AudioSource;
class CharacterMover;
class GamePlayHUDController;
class kv_PlayerDamageManager;

enum class PlayerState { Stand, Crouch, Jump, SuperJump };

class kv_PlayerMovement : public kv_PhotonHelper {
 public:
  static constexpr float kRootHeight = 0.9f;  // metres from the ground to a standing avatar's root

  // Set by the template, in metres, seconds and metres per second.
  std::vector<Key> CrouchKey{Key::C, Key::RightControl}, ForwardKey{Key::W, Key::Up};
  std::vector<std::string> JumpKey{"Jump"}, SuperJumpKey{"Jump"};
  float crouchSpeed = 2, walkSpeed = 5.4f, runSpeed = 10;
  float jumpSpeed = 8, SuperJumpSpeed = 14, ladderJumpSpeed = 5;
  float gravity = 20;
  float SecondJumpDelay = 0.2f;
  bool CanSuperJump = true;
  bool BoostMovement = true;            // whether the player can steer during the second jump
  Vec2 AirControlFactor{0.75f, 1.23f};  // speed factors when steering straight and diagonally
  bool slideWhenOverSlopeLimit = false;
  float slideSpeed = 12;
  float antiBumpFactor = 0.75f;  // how strongly a walking player is pressed to the ground
  int antiBunnyHopFactor = 1;    // minimum frames on the ground before the next jump
  float fallingDamageThreshold = 10, FallDamageMultipler = 2.3f;
  float normalHeight = 0.7f, crouchHeight = 0.2f;  // height of the eyes above the root
  float m_crounchDelay = 8;                        // how fast the eyes reach the new height
  float m_IntervalStep = 5, m_BobLerp = 7;
  kv_CurveControllerBob m_HeadBob;
  Ref<SceneObject> cameraHolder;  // an object at the height of the eyes
  Ref<SceneObject> BobObject;     // sways with the steps; the parent of its parent looks up and down
  Ref<Component> GunBob;          // a kv_GunBob; disabled on moving platforms
  Ref<AudioSource> BoostSource;   // plays during the second jump
  std::shared_ptr<AudioClip> SuperJumpSound;

  PlayerState m_PlayerState = PlayerState::Stand;
  bool grounded = false, run = false, sprint = false, m_OnLadder = false;
  bool canRun = true;
  Vec3 vel{0};  // relative to a moving platform below the player
  float velMagnitude = 0;

  // For ladders and tracks: OnLadder stops all other movement, and the other two allow it again.
  void OnLadder();
  void OffLadder();
  void JumpOffLadder();
  void isMovePlatform(bool state, Vec3 vel, bool inside);  // moves the player with a platform at this speed
  bool OnPlatformMove() const { return isPlatformMove; }

  void LookAt(const SceneObject& target);
  void LookAt(Vec3 angles);
  void OnRoundEnd() { SetEnabled(false); }
  void FallingDamageAlert(float fallDistance);  // a negative distance is fatal
  bool IsLocalPlayer() const { return isMine(); }
  Ref<GamePlayHUDController> GameplayHUD();
  void Step();  // moves the player for one frame

 protected:
  void WhenStarted() override;
  void EachFrame() override { Step(); }
  void AfterFrame() override;

 private:
  // The steps of a frame, in this order.
  void ReadInput();
  void SprintWhileHeld();
  void MoveOnGround();
  void Land();
  void ChooseSpeed();
  void SwayHead();
  void JumpWhenPressed();
  void MoveInAir();
  void SecondJumpWhenPressed();
  void CrouchOrStand();
  void SteerInAir();

  Routine secondJump();
  bool HasHeadRoom() const;
  bool SlidesDown();  // if so, also sets moveDirection
  void TakePosture(float capsuleHeight, Vec3 capsuleCentre);

  Ref<CharacterMover> controller;
  Ref<kv_PlayerDamageManager> damageManager;
  Ref<GamePlayHUDController> gameplayHUD;
  Vec3 moveDirection{0};  // metres per second
  float inputX = 0, inputY = 0;
  float speed = 0, superRunCoef = 1;
  int jumpTimer = 0;  // frames on the ground since the last jump
  bool canSecond = false, isSuperJump = false;
  bool falling = false;
  float m_HPoint = 0;  // the highest point of the current fall
  Vec3 lastPosition{0};
  Vec3 platformVelocity{0};
  Vec3 carried{0};  // the part of the last move's velocity that came from the platform
  bool isPlatformMove = false, insidePlatform = false;
};

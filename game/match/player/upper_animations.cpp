/*
 * Chooses a clip for the upper body in each frame from m_state and m_WeaponType. WhenEnabled first
 * prepares the clips, putting them on a layer of their own and limiting them to the shoulders and,
 * if wanted, the head. A knife stroke locks the choice through isKnifeFire until WaitKnife
 * releases it. Weapon changes should go through ChangeType, which also lets the resting clip be
 * chosen anew.
 */
#include "game/match/player/upper_animations.h"

#include "engine/animation/clip_player.h"

using Type = kv_Gun::weaponType;
using Wrap = ClipPlayer::Wrap;

namespace {

constexpr int kUpperBody = 3;     // the animation layer
constexpr float kStroke = 0.44f;  // seconds

}

void kv_UpperAnimations::ChangeType(int type) {
  // The cast checks nothing, so the number has to be that of a weaponType.
  m_WeaponType = static_cast<Type>(type);
  isIdle = false;
}

void kv_UpperAnimations::WhenEnabled() {
  // The tuples refer to the name members without copying them. The last value is the speed: firing
  // runs at 1.1 times the normal rate, reloading at 0.9.
  const std::array<std::tuple<const std::string&, Wrap, float>, 9> all{{{FireAnimation, Wrap::Loop, 1.1f},
                                                                        {ReloadAnimation, Wrap::Once, 0.9f},
                                                                        {AimedAnimation, Wrap::Loop, 1},
                                                                        {IdleAnimation, Wrap::Loop, 1},
                                                                        {FirePistolAnim, Wrap::Loop, 1},
                                                                        {FireKnifeAnim, Wrap::PingPong, 1},
                                                                        {IdlePistolAnim, Wrap::Loop, 1},
                                                                        {IdleKnifeAnim, Wrap::Loop, 1},
                                                                        {RunningAnim, Wrap::Loop, 1}}};
  std::vector bones{ShoulderR, ShouldeL};
  // Without the head bone, these clips leave the head to the other animations.
  if (TakeHeadInAnim) bones.push_back(HeadBone);
  for (const auto& [name, wrap, speed] : all) {
    ClipPlayer::Clip& clip = (*Get<ClipPlayer>())[name];
    clip.mixingBones = bones;
    clip.wrap = wrap;
    clip.layer = kUpperBody;
    clip.time = 0;
    clip.speed = speed;
    clip.weight = 1;
  }
}

void kv_UpperAnimations::EachFrame() {
  if (!m_Update || isKnifeFire) return;
  ClipPlayer& clips = *Get<ClipPlayer>();
  // A launcher has no clips for reloading and aiming, so in these states it falls through to the
  // resting branch.
  const bool canReload = m_WeaponType != Type::Launcher;
  if (m_state == "Firing") {
    Fire(clips);
  } else if (m_state == "Running") {
    clips.Play(RunningAnim);
  } else if (m_state == "Reloading" && canReload) {
    clips.Play(ReloadAnimation);
  } else if (m_state == "Aimed" && canReload) {
    clips.Play(AimedAnimation);
  } else if (!std::exchange(isIdle, true)) {
    Rest(clips);
  }
}

void kv_UpperAnimations::Fire(ClipPlayer& clips) {
  if (m_WeaponType == Type::Knife) {
    // Each stroke starts from the beginning, not from where the last one stopped.
    clips.Rewind(FireKnifeAnim);
    clips.Play(FireKnifeAnim);
    // Holds EachFrame back for 0.44 seconds. If the state is still "Firing" after that, the next
    // stroke begins.
    StartRoutine(WaitKnife());
  } else {
    const bool launches = m_WeaponType == Type::Launcher;
    // A launcher borrows the knife's clip, but without the rewind and the lock.
    clips.Play(launches ? FireKnifeAnim : m_WeaponType == Type::Pistol ? FirePistolAnim : FireAnimation);
  }
}

void kv_UpperAnimations::Rest(ClipPlayer& clips) {
  const bool inOneHand = m_WeaponType == Type::Launcher || m_WeaponType == Type::Knife;
  clips.Play(inOneHand ? IdleKnifeAnim : m_WeaponType == Type::Pistol ? IdlePistolAnim : IdleAnimation);
}

Routine kv_UpperAnimations::WaitKnife() {
  isKnifeFire = true;
  co_await Seconds(kStroke);
  isKnifeFire = false;
}

#include "content/models/gun_moves.h"

#include "content/models/figures.h"
#include "content/models/model_book.h"
#include "engine/animation/hand_ik.h"
#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "game/widgets/scene_tools.h"

namespace {

// The paths of the calculated clips. "Animators/Own/Pair/reloading" says whose arms move, how they hold the
// gun, and the clip's name. Clips for firing also have the time between shots:
// "Animators/Own/Pair/0.13/fire".
constexpr const char *kOwn = "Own", *kOthers = "Others", *kLeftHanded = "LeftHanded";
constexpr const char* kBaseController = "Animators/Figure";
constexpr const char *kFire = "fire", *kCarried = "hold";
constexpr float kKeyEvery = 1 / 30.0f;  // seconds

struct Pose {
  Vec3 place{0};
  Quat turn = kNoTurn;
  Pose operator*(const Pose& inner) const { return {place + turn * inner.place, turn * inner.turn}; }
  Pose Inverse() const {
    const Quat back = glm::conjugate(turn);
    return {back * -place, back};
  }
};

// The path of a hand is a list of keys, each with its time in seconds and up to six numbers. Movements
// between keys start and end smoothly.
using Key = std::array<float, 7>;
std::vector<Key> ReadWay(const Json& keys) {
  std::vector<Key> way;
  for (const Json& numbers : keys) {
    Key& key = way.emplace_back();
    for (std::size_t i = 0; i < key.size() && i < numbers.size(); ++i) key[i] = numbers[i].get<float>();
  }
  return way;
}
Key At(const std::vector<Key>& way, float time) {
  if (way.empty()) return {};
  const auto next = std::find_if(way.begin(), way.end(), [time](const Key& key) { return key[0] > time; });
  if (next == way.begin()) return way.front();
  if (next == way.end()) return way.back();
  const Key& last = *(next - 1);
  const float share = (time - last[0]) / ((*next)[0] - last[0]), soft = share * share * (3 - 2 * share);
  Key between;
  for (std::size_t i = 0; i < between.size(); ++i) between[i] = Lerp(last[i], (*next)[i], soft);
  return between;
}
Vec3 PlaceOf(const Key& key) {
  return {key[1], key[2], key[3]};
}
Quat TurnOf(const Key& key) {
  return Euler(key[4], key[5], key[6]);
}

Pose Moved(const Pose& pose, const Key& key) {
  return {pose.place + PlaceOf(key), TurnOf(key) * pose.turn};
}
// Converts a pose of the right hand to one of the left.
Pose Mirrored(const Pose& pose) {
  const Quat& turn = pose.turn;
  return {{-pose.place.x, pose.place.y, pose.place.z}, Quat(turn.w, turn.x, -turn.y, -turn.z)};
}

// An arm of a skeleton that exists only while a clip is calculated. Poses are relative to the skeleton's
// root.
class Arm {
 public:
  Arm(SceneObject& root, const std::string& side)
      : gun_(*TransformDeepChildExtension::FindDeepChild(&root, "additional_facilities_test_" + side)) {
    SceneObject* bone = gun_.Parent();
    for (Bone& one : bones_) {
      one = {bone, bone->LocalPosition(), bone->LocalRotation(), {}};
      bone = bone->Parent();
    }
    rest = {gun_.Position(), gun_.Rotation()};
    inHand_ = {gun_.LocalPosition(), gun_.LocalRotation()};
  }

  // Bends the arm so that the gun in its hand has this pose, and adds a key to the clip.
  void Hold(const Pose& gun, float time) {
    for (const Bone& bone : bones_) bone.object->SetLocalPose(bone.place, bone.turn);
    const Pose hand = gun * inHand_.Inverse();
    ReachFor(*bones_.front().object, {hand.place, hand.turn, 1, 1});
    for (Bone& bone : bones_)
      bone.keys.push_back({time, glm::conjugate(bone.turn) * bone.object->LocalRotation()});
  }
  void AddTracks(AnimationClip& clip) const {
    for (const Bone& bone : bones_) clip.tracks.push_back({bone.object->name, {}, {}, bone.keys});
  }

  Pose rest;  // of the gun, in the rest pose

 private:
  struct Bone {  // the hand, lower arm or upper arm
    SceneObject* object = nullptr;
    Vec3 place{0};
    Quat turn = kNoTurn;
    std::vector<AnimationClip::Key<Quat>> keys;
  };
  SceneObject& gun_;
  Pose inHand_;
  std::array<Bone, 3> bones_;
};

// Returns the times for which the arms are posed: often enough for the hands to follow their paths closely.
std::set<float> Times(float length, std::initializer_list<const std::vector<Key>*> ways) {
  std::set<float> times{0, length};
  for (float time = 0; time < length; time += kKeyEvery) times.insert(time);
  for (const auto* way : ways) {
    for (const Key& key : *way) times.insert(key[0]);
  }
  return times;
}

// Adds the movement of both arms. Left-handed figures hold a blade in the right hand, and let go of their gun
// with it.
void MoveArms(AnimationClip& clip, const Json& hold, const Json& move, const std::string& whose,
              const char* stance) {
  const bool ownArms = whose.starts_with(kOwn), isLeftHanded = whose.ends_with(kLeftHanded);
  SceneObject& skeleton = Create("Skeleton");
  skeleton.SetActive(false);
  BuildBareBones(skeleton, ownArms);
  Arm right(skeleton, "R"), left(skeleton, "L");
  const Json stances = hold.value(ownArms ? "own" : "others", Json::object());
  const Key held = At(ReadWay(Json::array({stances.value(stance, Json::array({0}))})), 0);
  const auto rightWay = ReadWay(move.value("right", Json::array()));
  const auto leftWay = ReadWay(move.value("left", Json::array()));
  const bool isPair = hold.value("pair", false), isFree = isLeftHanded || move.value("free", false);
  for (const float time : Times(clip.length, {&rightWay, &leftWay})) {
    const Pose gun = Moved(Moved(right.rest, held), At(rightWay, time));
    const Pose other = isFree   ? Mirrored(right.rest)
                       : isPair ? Mirrored(gun)
                                : gun * right.rest.Inverse() * left.rest;
    const Pose second = Moved(other, At(leftWay, time));
    right.Hold(isLeftHanded ? Mirrored(second) : gun, time);
    left.Hold(isLeftHanded ? Mirrored(gun) : second, time);
  }
  right.AddTracks(clip);
  left.AddTracks(clip);
  DestroyNow(&skeleton);
}

// Moves the breechblock and the magazine relative to the gun.
void MoveParts(AnimationClip& clip, const Json& move) {
  for (const char* part : {"breechblock", "magazine"}) {
    std::vector<AnimationClip::Key<Vec3>> places;
    for (const Key& key : ReadWay(move.value(part, Json::array()))) places.push_back({key[0], PlaceOf(key)});
    if (places.empty()) continue;
    for (const char* side : {"_test_R", "_test_L"})
      clip.tracks.push_back({part + std::string(side), places, {}, {}});
  }
}

// Returns a way of holding guns. It can be based on another one ("like"), and some movements are common to
// all.
Json HoldOf(const std::string& name) {
  const ModelBook& book = ModelBook::Shared();
  const Json* own = book.Find("holds", name);
  if (!own) return {};
  const Json* like = own->contains("like") ? book.Find("holds", own->at("like")) : nullptr;
  Json hold = like ? *like : Json::object(), moves = book.Find("holds", "All")->at("moves");
  if (like) moves.update(like->at("moves"));
  moves.update(own->at("moves"));
  hold.update(*own);
  hold["moves"] = std::move(moves);
  return hold;
}

std::shared_ptr<AnimationClip> MakeClip(const std::string& whose, const std::string& holdName,
                                        const std::string& name) {
  const Json hold = HoldOf(holdName);
  if (hold.is_null() || !hold["moves"].contains(name)) return nullptr;
  const Json& move = hold["moves"][name];
  auto clip = std::make_shared<AnimationClip>();
  clip->length = move.at("length");
  clip->loop = move.value("loop", false);
  MoveArms(*clip, hold, move, whose, name == kCarried ? "hold" : "ready");
  MoveParts(*clip, move);
  return clip;
}

// Returns a copy of a clip with another length.
std::shared_ptr<AnimationClip> Stretched(const AnimationClip& clip, float length) {
  auto stretched = std::make_shared<AnimationClip>(clip);
  const float share = length / clip.length;
  stretched->length = length;
  for (auto& track : stretched->tracks) {
    for (auto& key : track.turn) key.time *= share;
    for (auto& key : track.place) key.time *= share;
  }
  return stretched;
}

// Splits the path of a clip for a gun. Returns an empty list for all other clips.
std::vector<std::string> PartsOf(const std::string& path) {
  std::vector<std::string> parts = Split(path, "/");
  const bool isOfGun = parts.size() > 3 && (parts[1].starts_with(kOwn) || parts[1].starts_with(kOthers));
  return isOfGun ? parts : std::vector<std::string>();
}

std::shared_ptr<AnimationClip> LoadClip(const std::string& path) {
  const auto parts = PartsOf(path);
  if (parts.size() == 4) return MakeClip(parts[1], parts[2], parts[3]);
  const auto seconds = parts.size() == 5 ? ToFloat(parts[3]) : std::nullopt;
  if (!seconds || *seconds <= 0) return nullptr;
  const auto clip =
      Resources::Load<AnimationClip>(Format("{0}/{1}/{2}/{3}", parts[0], parts[1], parts[2], parts[4]));
  return clip ? Stretched(*clip, *seconds) : nullptr;
}

std::shared_ptr<AnimatorController> LoadController(const std::string& path) {
  const auto parts = PartsOf(path);
  if (parts.size() != 4) return nullptr;
  const std::string folder = path.substr(0, path.rfind('/') + 1);
  const Json hold = HoldOf(parts[2]);
  if (hold.is_null()) return nullptr;
  Json clips = Json::object();
  for (const auto& [name, move] : hold["moves"].items())
    clips[name] = (name == kFire ? path + "/" : folder) + name;
  // Breathing would move the player's own sights off the target.
  if (parts[1].starts_with(kOwn)) clips["idle"] = folder + "aim";
  return AnimatorController::FromJson({{"controller", kBaseController}, {"clips", clips}}, path);
}

}

void RegisterGunMoves() {
  Resources::AddKind<AnimationClip>(LoadClip);
  Resources::AddKind<AnimatorController>(LoadController);
}

std::shared_ptr<AnimatorController> GunMoves(const std::string& hold, bool ownArms, float secondsBetweenShots,
                                             bool leftHanded) {
  return Resources::Load<AnimatorController>(Format("Animators/{0}{1}/{2}/{3}", ownArms ? kOwn : kOthers,
                                                    leftHanded ? kLeftHanded : "", hold,
                                                    secondsBetweenShots));
}

// A named place in the scene's tree, with a pose, children and components.
#pragma once

#include "engine/base/math.h"
#include "engine/base/watched.h"
#include "engine/scene/component.h"

enum class Keep { WorldPose, LocalPose };

class SceneObject : public Object {
 public:
  ~SceneObject() override;

  std::string name, tag;
  Watched<int> layer = 0;
  std::string Description() const override;

  // The tree. Children keep their order; those destroyed in this frame still count.
  SceneObject* Parent() const { return parent_; }
  void SetParent(SceneObject* parent, Keep keep = Keep::WorldPose);  // null: a root of the active scene
  SceneObject& Root();
  const std::vector<SceneObject*>& Children() const { return children_; }
  SceneObject& AddChild(std::string childName);
  SceneObject* FindChild(std::string_view path) const;  // "a/b"; hidden ones too
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsBelow(const SceneObject& other) const;  // or the same

  // Activity. The hooks that follow from a change have run when it returns.
  void SetActive(bool active);
  bool ActiveSelf() const { return activeSelf_; }
  bool Active() const { return active_; }  // in the hierarchy

  // Components.
  template <class T, class... Args>
  T& Add(Args&&... args);
  template <class T>
  T* Get() const;  // the first of this class or interface, or none
  template <class T>
  std::vector<T*> GetAll() const;
  template <class T>
  T* GetBelow(bool withInactive = false) const;  // this object included, depth first
  template <class T>
  std::vector<T*> GetAllBelow(bool withInactive = false) const;
  template <class T>
  T* GetAbove() const;  // this object included
  const std::vector<Component*>& Components() const { return components_; }

  // The pose. World values follow the parents at once. What isn't finite is refused with a warning.
  Vec3 LocalPosition() const { return localPosition_; }
  Quat LocalRotation() const { return localRotation_; }
  Vec3 LocalEulerAngles() const { return ::EulerAngles(localRotation_); }
  Vec3 LocalScale() const { return localScale_; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalEulerAngles(Vec3 angles) { SetLocalRotation(Euler(angles)); }
  void SetLocalScale(Vec3 scale);
  void SetLocalPose(Vec3 position, Quat rotation);
  Vec3 Position() const;
  Quat Rotation() const;
  Vec3 EulerAngles() const { return ::EulerAngles(Rotation()); }
  Vec3 WorldScale() const;
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEulerAngles(Vec3 angles) { SetRotation(Euler(angles)); }
  void SetPose(Vec3 position, Quat rotation);
  Vec3 Forward() const { return Rotation() * kForward; }
  Vec3 Right() const { return Rotation() * kRight; }
  Vec3 Up() const { return Rotation() * kUp; }
  void Turn(Vec3 angles);                                 // about its own axes
  void TurnAround(Vec3 point, Vec3 axis, float degrees);  // about a world axis through the point
  void Move(Vec3 localOffset);                            // along its own axes
  void LookAt(Vec3 point, Vec3 up = kUp);
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
  Vec3 DirectionToLocal(Vec3 direction) const { return glm::conjugate(Rotation()) * direction; }
  std::uint64_t PoseVersion() const;  // another one once the world pose has changed

  // For who keeps up with many objects, most of which stand still. A followed object notes its root when it
  // or one above it moves; who has looked at them empties the list.
  void Follow();
  static std::vector<const SceneObject*>& MovedRoots();
  static std::uint64_t NewestParent() { return newestParent_; }  // the version when one last hung elsewhere

 private:
  friend class Component;
  friend class Life;
  SceneObject(std::string name, SceneObject* parent);

  void Adopt(std::unique_ptr<Component> component, std::uint8_t frameHooks);
  static SceneObject*& UnderConstruction();  // whose component is being made: its constructor reads this
  std::vector<SceneObject*>& Siblings() const;
  bool Accepts(bool sound, std::string_view what) const;
  void PoseChanged();
  void NoteMove() const;

  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  bool activeSelf_ = true, active_ = false;
  bool asleep_ = false;      // its building function is still at work: no hooks yet
  bool awaited_ = false;     // its scene is still being built; this counts while it is a root
  bool leaving_ = false;     // its end, or its scene's, has begun: it wakes no more
  bool destroyed_ = false;   // Destroy was called for it
  bool persistent_ = false;  // a root that outlives scenes
  bool followed_ = false;    // or one below

  // Whoever asks for a world pose walks up the tree: these lie together.
  SceneObject* parent_ = nullptr;
  Vec3 localPosition_{0}, localScale_{1};
  Quat localRotation_ = kNoTurn;
  std::uint64_t ownPoseVersion_ = 1;
  inline static std::uint64_t newestPose_ = 1, newestParent_ = 1;
};

#include "engine/scene/scene_object_inline.h"

// A node in the scene's tree, with a name, pose, children and components.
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

  // Tree. Children keep their order, and include those destroyed in this frame.
  SceneObject* Parent() const { return parent_; }
  void SetParent(SceneObject* parent, Keep keep = Keep::WorldPose);  // null: makes it a root of the scene
  SceneObject& Root();
  const std::vector<SceneObject*>& Children() const { return children_; }
  SceneObject& AddChild(std::string childName);
  SceneObject* FindChild(std::string_view path) const;  // such as "a/b"; finds inactive ones, too
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsBelow(const SceneObject& other) const;  // or is the same object

  // Activity. Hooks caused by a change run before SetActive returns.
  void SetActive(bool active);
  bool ActiveSelf() const { return activeSelf_; }
  bool Active() const { return active_; }  // itself and all its parents

  // Components.
  template <class T, class... Args>
  T& Add(Args&&... args);
  template <class T>
  T* Get() const;  // the first of this class or interface, or null
  template <class T>
  std::vector<T*> GetAll() const;
  template <class T>
  T* GetBelow(bool withInactive = false) const;  // depth first, starting with this object
  template <class T>
  std::vector<T*> GetAllBelow(bool withInactive = false) const;
  template <class T>
  T* GetAbove() const;  // starting with this object
  const std::vector<Component*>& Components() const { return components_; }

  // Pose. World values are always up to date with the parents. Non-finite values are refused with a warning.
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
  void Turn(Vec3 angles);                                 // around its own axes
  void TurnAround(Vec3 point, Vec3 axis, float degrees);  // around a world axis through the point
  void Move(Vec3 localOffset);                            // along its own axes
  void LookAt(Vec3 point, Vec3 up = kUp);
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
  Vec3 DirectionToLocal(Vec3 direction) const { return glm::conjugate(Rotation()) * direction; }
  std::uint64_t PoseVersion() const;  // changes whenever the world pose does

  // Lets a system track many objects that rarely move. When a followed object or one of its parents moves,
  // its root is added to MovedRoots(). Clear that list after processing it.
  void Follow();
  static std::vector<const SceneObject*>& MovedRoots();
  static std::uint64_t NewestParent() { return newestParent_; }  // at the last change of a parent

 private:
  friend class Component;
  friend class Life;
  SceneObject(std::string name, SceneObject* parent);

  void Adopt(std::unique_ptr<Component> component, std::uint8_t frameHooks);
  static SceneObject*& UnderConstruction();  // read by the constructor of the component being created
  std::vector<SceneObject*>& Siblings() const;
  bool Accepts(bool sound, std::string_view what) const;
  void PoseChanged();
  void NoteMove() const;

  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  bool activeSelf_ = true, active_ = false;
  bool building_ = false;    // still being built: no hooks yet
  bool awaited_ = false;     // its scene is still being built (roots only)
  bool leaving_ = false;     // it or its scene is being destroyed: it can't be activated
  bool destroyed_ = false;   // Destroy was called
  bool persistent_ = false;  // a root that survives scene changes
  bool followed_ = false;    // Follow() was called on it, or on an object below it

  // Kept together in memory, because calculating a world pose reads them for every parent.
  SceneObject* parent_ = nullptr;
  Vec3 localPosition_{0}, localScale_{1};
  Quat localRotation_ = kNoTurn;
  std::uint64_t ownPoseVersion_ = 1;
  inline static std::uint64_t newestPose_ = 1, newestParent_ = 1;
};

#include "engine/scene/scene_object_inline.h"

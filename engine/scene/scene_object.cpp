/*
 * Edits the tree of scene objects and attaches components to it. An object sits in exactly one
 * list, which Siblings() picks from parent_ and persistent_, so moving and reordering both go
 * through that function. Edits that can change activity end with a call to Life, which runs the
 * resulting hooks once the tree is consistent again.
 */
#include "engine/scene/scene_object.h"

#include "engine/base/log.h"
#include "engine/scene/life.h"

SceneObject::SceneObject(std::string name, SceneObject* parent) : name(std::move(name)), parent_(parent) {}
SceneObject::~SceneObject() = default;

std::string SceneObject::Description() const {
  return "SceneObject \"" + name + "\"";
}

// The tree.

std::vector<SceneObject*>& SceneObject::Siblings() const {
  if (parent_) return parent_->children_;
  return persistent_ ? Life::PersistentRoots() : Life::SceneRoots();
}

SceneObject& SceneObject::AddChild(std::string childName) {
  return Life::Make(std::move(childName), this, false);
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  // A destroyed object stays where it is, so that its memory is freed.
  if (parent == parent_ || Life::HasEnded(*this)) return;
  if (parent && parent->IsBelow(*this)) {
    Log::Warning(Description() + " can't be moved below itself");
    return;
  }
  const Vec3 position = Position(), scale = WorldScale();
  const Quat rotation = Rotation();

  // Must run while parent_ and persistent_ still hold their old values, because Siblings() chooses
  // the list by them. NoteMove() likewise reports the old root here, and PoseChanged() below
  // reports the new one.
  std::erase(Siblings(), this);
  NoteMove();
  parent_ = parent;
  // Follow() stops at the first followed object, so everything above a followed object must be
  // followed too.
  if (followed_ && parent) parent->Follow();
  persistent_ = false;
  Siblings().push_back(this);

  if (keep == Keep::WorldPose) {
    const Vec3 parentScale = parent ? parent->WorldScale() : Vec3(1);
    for (int axis = 0; axis < 3; ++axis) {
      // World scale 6 below a parent of scale 2 gives 3. On an axis where the parent's scale is 0,
      // no local scale would fit, so the old one stays.
      if (parentScale[axis] != 0) localScale_[axis] = scale[axis] / parentScale[axis];
    }
    SetPose(position, rotation);
  }
  // Needed even with Keep::LocalPose, where no local value changes but the world pose may.
  PoseChanged();
  newestParent_ = newestPose_;
  Life::Moved(*this);
}

SceneObject& SceneObject::Root() {
  SceneObject* object = this;
  while (object->parent_) object = object->parent_;
  return *object;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
  // Without a slash, find() returns npos, which min() turns into the length, so the whole path is
  // the name.
  const std::size_t end = std::min(path.find('/'), path.size());
  for (SceneObject* child : children_) {
    if (child->name != path.substr(0, end)) continue;
    if (end == path.size()) return child;
    // If this child has no match, the loop goes on to later siblings of the same name.
    if (SceneObject* found = child->FindChild(path.substr(end + 1))) return found;
  }
  return nullptr;
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (Life::HasEnded(*this)) return;
  auto& siblings = Siblings();
  std::erase(siblings, this);
  // Clamped after the removal: among three siblings, index 9 becomes 2, the last place.
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

bool SceneObject::IsBelow(const SceneObject& other) const {
  const SceneObject* object = this;
  while (object && object != &other) object = object->parent_;
  return object != nullptr;
}

void SceneObject::SetActive(bool active) {
  if (std::exchange(activeSelf_, active) != active) Life::Refresh(*this);
}

// Components.

SceneObject*& SceneObject::UnderConstruction() {
  static SceneObject* object = nullptr;
  return object;
}

void SceneObject::Adopt(std::unique_ptr<Component> component, std::uint8_t frameHooks) {
  component->frameHooks_ = frameHooks;
  components_.push_back(component.get());
  // The list holds a plain pointer, so from here on Life is responsible for freeing the component.
  Life::Added(*component.release());
}

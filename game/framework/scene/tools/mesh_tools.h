// Tools for test scenes: painting meshes with the mouse, and trying on meshes and clothes.
#pragma once

#include "engine/picture/renderers.h"

class Template;

// A click paints the nearby vertices of this object's mesh white.
class RayCast : public Component {
 public:
  float dist = 0.5f;  // metres

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  std::shared_ptr<Mesh> mesh;
  std::vector<Color32> color;
};

// Paints a character while the mouse button is held over one of its bones.
class RayCastSkin : public Component {
 public:
  // Set by the scene.
  Ref<SkinnedRenderer> Skin;
  std::vector<Ref<SceneObject>> MyBone;  // bones with hit boxes
  float dist = 0.5f;                     // metres
  bool batch = true;                     // shows the character as a plain mesh

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  void Paint(Vec3 hitPoint);
  std::shared_ptr<Mesh> mesh;  // the character in its current pose
  std::vector<Color32> color;
  bool plain_ = false;
};

// Replaces the body mesh of a character.
class meshtest : public Component {
 public:
  std::shared_ptr<Mesh> newBody;
  Ref<SkinnedRenderer> body;

 protected:
  void WhenStarted() override;
};

// Attaches the bones of a piece of clothing to a character's bones with the same names.
class TestCustomization : public Component {
 public:
  std::shared_ptr<Template> item;
  Ref<SceneObject> Armature;

 protected:
  void WhenStarted() override;
};

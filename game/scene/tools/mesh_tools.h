// Tools for test scenes: they paint meshes with the mouse, and try meshes and clothes on.
#pragma once

#include "engine/picture/renderers.h"

class Template;

// A click paints the corners around it white, on the mesh of this object.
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

// The same on a figure, as long as the button is held over one of its bones.
class RayCastSkin : public Component {
 public:
  // Set by the scene.
  Ref<SkinnedRenderer> Skin;
  std::vector<Ref<SceneObject>> MyBone;  // with their hit boxes
  float dist = 0.5f;                     // metres
  bool batch = true;                     // shows the figure as a plain mesh

 protected:
  void WhenCreated() override;
  void EachFrame() override;

 private:
  void Paint(Vec3 hitPoint);
  std::shared_ptr<Mesh> mesh;  // the figure in its present pose
  std::vector<Color32> color;
  bool plain_ = false;
};

// Shows another body on a figure.
class meshtest : public Component {
 public:
  std::shared_ptr<Mesh> newBody;
  Ref<SkinnedRenderer> body;

 protected:
  void WhenStarted() override;
};

// Hangs the bones of a piece of clothing on those of a figure that have the same names.
class TestCustomization : public Component {
 public:
  std::shared_ptr<Template> item;
  Ref<SceneObject> Armature;

 protected:
  void WhenStarted() override;
};

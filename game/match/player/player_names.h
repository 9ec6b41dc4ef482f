// Shows the names of teammates above their heads. Enemies have none.
#pragma once

#include "engine/scene/component.h"

class Template;
class Text;
class kv_PlayerSync;

class PlayerNames : public Component {
 public:
  std::shared_ptr<Template> playerNamePrefab;  // contains a Text

 protected:
  void AfterFrame() override;  // runs after everyone has moved

 private:
  struct Tag {
    Ref<kv_PlayerSync> mate;
    Ref<Text> text;
  };
  void LookForMates();
  bool HasTag(const std::string& name) const;
  void AddTag(const SceneObject& avatar);
  void Follow(const Tag& tag) const;

  std::vector<Tag> tags_;
  double nextLook_ = 0;
};

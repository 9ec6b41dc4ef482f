// A crate that shakes, springs open and shines each time it is activated.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

class AudioSource;
class RarityView;

class OpeningCrate : public Component {
 public:
  std::string picture = "image_crate_supply";  // selects the model of the crate
  int rarity = 0;  // rarity of the best item in it; sets the light's colour. Set this before the lid opens

  Ref<SceneObject> stand;  // parent of the crate, turned like the crate in its picture
  Ref<RarityView> light;
  Ref<AudioSource> sound;  // the sound of the opening lid
  Event<> OnOpened;        // raised once, when the light has fully appeared

  bool IsOpen() const { return isOpen_; }
  void Finish();  // skips the rest of the animation

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void Shake(float share);
  void LiftLid(float share);

  Ref<SceneObject> crate_;
  float age_ = 0;  // seconds since it was activated
  bool isUnlocked_ = false, isOpen_ = false;
};

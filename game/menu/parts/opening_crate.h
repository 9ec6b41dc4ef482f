// A crate that shakes, springs open and lets its light out, whenever it is shown.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

class AudioSource;
class RarityView;

class OpeningCrate : public Component {
 public:
  std::string picture = "image_crate_supply";  // that shows it closed
  int rarity = 0;  // of the best thing in it: its light's colour, known when the lid goes up

  Ref<SceneObject> stand;  // carries the crate, turned as in its picture
  Ref<RarityView> light;
  Ref<AudioSource> sound;  // of the lid
  Event<> OnOpened;        // its light has come out: once each time

  bool IsOpen() const { return isOpen_; }
  void Finish();  // at once, for those who don't want to wait

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void Shake(float share);
  void LiftLid(float share);

  Ref<SceneObject> crate_;
  float age_ = 0;  // seconds since it was shown
  bool isUnlocked_ = false, isOpen_ = false;
};

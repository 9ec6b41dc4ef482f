// The sounds that a button plays when it is clicked, pressed or released.
#pragma once

#include "engine/pools/pool.h"
#include "engine/sound/audio_clip.h"
#include "engine/ui/widget.h"

class UIAudioTrigger : public Component {
 public:
  std::shared_ptr<AudioClip> onPointerClickAudio, onPointerUpAudio, onPointerDownAudio;
  bool loop = false;
  std::string poolName = "UIAudioManager", prefabName = "UIAudioSourcePrefab";

 protected:
  void WhenCreated() override;

 private:
  void OnClick(const PointerEvent& event);
  void OnUp() { Play(onPointerUpAudio); }
  void OnDown() { Play(onPointerDownAudio); }
  void Play(const std::shared_ptr<AudioClip>& clip);
};

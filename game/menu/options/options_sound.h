// The options for the volume, the picture's quality and two effects. Changes take effect immediately and are
// saved.
#pragma once

#include "game/framework/core/observable.h"
#include "game/widgets/on_off.h"
#include "game/widgets/options_page.h"

class LocalizationTextUI;
class Slider;
class Text;

enum class TypeQuality { AUTO, LOW, NORMAL, MEDIUM, HIGH, ULTRA };  // AUTO: chosen for the device

// The picture's quality, shown between two arrows.
struct StatesQuality {
  TypeQuality typeQuality = TypeQuality::AUTO;
  Ref<LocalizationTextUI> Label;
  Ref<SceneObject> iconHint;  // shown for levels that need a fast device
  TwoStatesObject Next, Previous;

  void Set(TypeQuality type);
};

class OptionsSoundAndDisplayView : public OptionsPageView {
 public:
  Ref<Text> volumeMusicText, volumeSoundsText;
  Ref<Slider> musicVolumeSlider, volumeSoundSlider;  // in per cent
  StatesQuality statesQuality;
  OnOff bloodFX, postFX;

  Event<> OnChangeMusicVolumeEvent, OnChangeSoundVolumeEvent, OnBtnDefaultClickEvent;
  Event<bool> OnSwitchPostFxEvent, OnSwitchBloodFxEvent;
  Event<> OnDecreaseQualityClickEvent, OnIncreaseQualityClickEvent;

  void OnChangeMusicVolume() { OnChangeMusicVolumeEvent.Raise(); }
  void OnChangeSoundVolume() { OnChangeSoundVolumeEvent.Raise(); }
  void OnSwitchPostFx(bool state) { OnSwitchPostFxEvent.Raise(state); }
  void OnSwitchBloodFx(bool state) { OnSwitchBloodFxEvent.Raise(state); }
  void OnDecreaseQualityClick() { OnDecreaseQualityClickEvent.Raise(); }
  void OnIncreaseQualityClick() { OnIncreaseQualityClickEvent.Raise(); }
  void OnBtnDefaultClick() { OnBtnDefaultClickEvent.Raise(); }

 protected:
  void OnApplyModel(const std::any& model) override;  // an AudioSettings*
  void EachFrame() override;
};

class OptionsSoundAndDisplayController : public OptionsPageController<OptionsSoundAndDisplayView>,
                                         public IObserver {
 public:
  void OnObjectChanged(Observable& observable) override;

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnChangeMusicVolume();
  void OnChangeSoundVolume();
  void OnSwitchBloodFx(bool state);
  void OnSwitchPostFx(bool state);
  void OnIncreaseQualityClick();
  void OnDecreaseQualityClick();
  void SetStateQuality(int level);
  void OnBtnDefaultClick();
};

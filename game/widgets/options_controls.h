// The options for looking around and aiming. Changes take effect immediately and are saved.
#pragma once

#include "game/framework/core/observable.h"
#include "game/widgets/on_off.h"
#include "game/widgets/options_page.h"

class InputSettings;
class Slider;
class Text;

// Displays the settings and turns input into events, but never changes a setting itself. The
// public methods here only raise the event that has their name plus "Event".
class OptionsControlsView : public OptionsPageView {
 public:
  Ref<Text> sensitivityTextX, sensitivityTextY;
  Ref<Slider> sensitiveXSlider, sensitiveYSlider;
  OnOff autoAim, autoAttack, invAxisY;

  Event<bool> OnAutoAimSwitchEvent, OnAutoAttackSwitchEvent, OnInvAxisYSwitchEvent;
  // The sensitivity events carry no value; the listener reads it from the slider.
  Event<> OnChangeSensitivityXEvent, OnChangeSensitivityYEvent, OnBtnDefaultClickEvent;

  void OnAutoAimSwitch(bool on) { OnAutoAimSwitchEvent.Raise(on); }
  void OnAutoAttackSwitch(bool on) { OnAutoAttackSwitchEvent.Raise(on); }
  void OnInvAxisYSwitch(bool on) { OnInvAxisYSwitchEvent.Raise(on); }
  void OnChangeSensitivityX() { OnChangeSensitivityXEvent.Raise(); }
  void OnChangeSensitivityY() { OnChangeSensitivityYEvent.Raise(); }
  void OnBtnDefaultClick() { OnBtnDefaultClickEvent.Raise(); }

 protected:
  void OnApplyModel(const std::any& model) override;  // an InputSettings*
  void EachFrame() override;
};

// Connects the view with the settings: the private handlers hear the view's events and write the
// settings, and as an observer it shows the settings again after a change.
class OptionsControlsController : public OptionsPageController<OptionsControlsView>, public IObserver {
 public:
  // Ignores observables that aren't InputSettings.
  void OnObjectChanged(Observable& observable) override;

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnAutoAimSwitch(bool on);
  void OnAutoAttackSwitch(bool on);
  void OnInvAxisYSwitch(bool on);
  void OnChangeSensitivityX();
  void OnChangeSensitivityY();
  void OnBtnDefaultClick();
};

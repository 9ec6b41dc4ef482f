// The switches on the options pages.
#pragma once

#include "engine/scene/scene_object.h"

struct TwoStatesObject {
  Ref<SceneObject> _enableState, _disableState;  // _disableState may be null

  void SetActive(bool state) const {
    _enableState->SetActive(state);
    if (_disableState) _disableState->SetActive(!state);
  }
};

// A label between two arrows. Only the arrow that leads to the other state can be pressed.
struct OnOff {
  TwoStatesObject Next, Previous, Label;

  void SetActive(bool state) const {
    Next.SetActive(!state);
    Previous.SetActive(state);
    Label.SetActive(state);
  }
  void SetUnavailable() const {
    for (const TwoStatesObject* part : {&Next, &Previous, &Label}) part->SetActive(false);
  }
};

// The overlays that cover the menu while something loads.
#pragma once

#include "engine/ui/image.h"

// A bar that fills by time alone. The device stays awake meanwhile.
class Loading : public Component {
 public:
  Ref<Image> progressImage;
  float startAnimationTime = 1.5f, duration = 2, scatter = 0.5f;  // seconds
  Ref<SceneObject> _main, _additional;  // the latter during purchases, adverts and recordings

  void ShowLoading(bool isMain);

  // What every loader does while it covers the screen: it hides the pending popup, which would lie over it,
  // and keeps the device awake.
  static void CoverScreen(bool covered);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  enum class State { Waiting, Filling, Full };

  float time = 0, currentDuration = 1;
  State animationState = State::Waiting;
  bool isShown = false;  // not when it has hidden itself at once
};

// Before and after a match: a picture of the career or of the tournament.
class LoadingGameMode : public Component {
 public:
  Ref<SceneObject> careerGO, tournamentGO;

  void ShowLoading();
  bool IsTournament() const { return isTournament; }

 private:
  bool isTournament = false;
};

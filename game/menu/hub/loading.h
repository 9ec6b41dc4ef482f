// The loading screens that cover the menu.
#pragma once

#include "engine/ui/image.h"

// A loading screen whose progress bar only depends on time. Keeps the device awake.
class Loading : public Component {
 public:
  Ref<Image> progressImage;
  float startAnimationTime = 1.5f, duration = 2, scatter = 0.5f;  // seconds
  Ref<SceneObject> _main, _additional;  // _additional: during purchases, adverts and recordings

  void ShowLoading(bool isMain);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  enum class State { Waiting, Filling, Full };

  float time = 0, currentDuration = 1;
  State animationState = State::Waiting;
  bool isShown = false;  // false if it hid itself immediately
};

// The loading screen before and after a match, with a picture for the career or the tournament.
class LoadingGameMode : public Component {
 public:
  Ref<SceneObject> careerGO, tournamentGO;

  void ShowLoading();
  bool IsTournament() const { return isTournament; }

 private:
  bool isTournament = false;
};

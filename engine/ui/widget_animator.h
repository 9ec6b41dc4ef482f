// Motions of a widget tree, each started by its trigger.
//
//   animator.Add("FadeOut", {.seconds = 0.3f,
//                            .show = [this](float progress) { group->opacity = 1 - progress; },
//                            .moments = {{1, "FadedOut"}}});
//   animator.At("FadedOut").Add(&view, &PopupNotificationView::OnFadeOutEnded);
#pragma once

#include "engine/ui/layout.h"

struct Motion {
  struct Moment {
    float progress = 1;
    std::string name;
  };
  float seconds = 0.3f;
  std::function<void(float progress)> show;  // draws the state between 0 and 1
  std::vector<Moment> moments;               // reached in order, also when a long frame jumps over them
};

class WidgetAnimator : public SettledWidget {
 public:
  WidgetAnimator() : SettledWidget(false) {}

  void Add(const std::string& trigger, Motion motion);
  Event<>& At(const std::string& moment);

  // Starts a motion in place of the running one. Unknown triggers, and any on a hidden object, are dropped.
  void SetTrigger(const std::string& trigger);
  // A motion that bears the flag's name repeats while the flag is on.
  void SetBool(const std::string& flag, bool on);
  bool GetBool(const std::string& flag) const;
  const std::string& Playing() const { return playing_; }  // the running motion's trigger, or empty

  void
  Rebind();  // back to the start: the running motion is undone and reaches no more moments, flags are off

 private:
  void WhenDisabled() override;
  void Settle() override {}
  void Move(float realSeconds) override;
  void Play(const std::string& trigger);

  std::unordered_map<std::string, Motion> motions_;
  std::unordered_map<std::string, Event<>> moments_;
  std::set<std::string> flags_;
  std::string playing_;
  float progress_ = 0;
  int run_ = 0;  // tells a motion from one that was started inside its own moment
};

// Motions of a widget tree, each started by its trigger.
//
//   animator.Add("FadeOut", {.seconds = 0.3f,
//                            .show = [group](float progress) { group->opacity = 1 - progress; },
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
  std::function<void(float progress)> show = {};  // draws the state between 0 and 1
  std::vector<Moment> moments = {};               // reached in order, also when a long frame jumps over them
  bool leadsIn = false;                           // its end is the state of rest, not its start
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
  bool GetBool(const std::string& flag) const { return flags_.contains(flag); }
  const std::string& Playing() const { return playing_; }  // the running motion's trigger, or empty

  // The running motion ends and reaches no more moments; the last one's state of rest shows again; flags are
  // off. Hiding the object does the same, but keeps the flags.
  void Rebind();

 private:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void Settle() override {}
  void Move() override;
  void Play(const std::string& trigger);
  void Rest();

  std::unordered_map<std::string, std::shared_ptr<const Motion>> motions_;
  std::unordered_map<std::string, Event<>> moments_;
  std::set<std::string> flags_;
  std::string playing_;
  std::shared_ptr<const Motion> last_;  // the one whose state is to be seen
  float progress_ = 0;
  int run_ = 0;  // tells a motion from one that was started inside its own moment
};

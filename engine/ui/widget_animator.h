// Animations of a widget tree. Each is started by its trigger.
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
  std::function<void(float progress)> show = {};  // shows the state at this progress, from 0 to 1
  std::vector<Moment> moments = {};               // raised in order, even if a long frame skips them
  bool leadsIn = false;                           // true: at rest, it shows its end instead of its start
};

class WidgetAnimator : public UpdatedWidget {
 public:
  WidgetAnimator() : UpdatedWidget(false) {}

  void Add(const std::string& trigger, Motion motion);
  Event<>& At(const std::string& moment);

  // Starts a motion and ends the running one. Ignored if the trigger is unknown or the object inactive.
  void SetTrigger(const std::string& trigger);
  // A motion with the same name as a flag repeats while the flag is on.
  void SetBool(const std::string& flag, bool on);
  bool GetBool(const std::string& flag) const { return flags_.contains(flag); }
  const std::string& Playing() const { return playing_; }  // the trigger of the running motion, or empty

  // Ends the running motion without raising any more moments, returns to its state at rest, and turns all
  // flags off. Deactivating the object does the same, but keeps the flags.
  void Rebind();

 private:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void UpdateLayout() override {}
  void Move() override;
  void Play(const std::string& trigger);
  void Rest();

  std::unordered_map<std::string, std::shared_ptr<const Motion>> motions_;
  std::unordered_map<std::string, Event<>> moments_;
  std::set<std::string> flags_;
  std::string playing_;
  std::shared_ptr<const Motion> last_;  // the motion whose state is visible
  float progress_ = 0;
  int run_ = 0;  // changes with each motion, so that Move() notices if a handler has started another one
};

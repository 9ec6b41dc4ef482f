/*
 * Plays one motion at a time. Move() advances the progress, shows the state and raises the moments
 * it has passed; at the end, the motion repeats if the flag of the same name is on. Play() and
 * Rest() change run_, which tells a Move() in progress to stop.
 */
#include "engine/ui/widget_animator.h"

#include "engine/time/time.h"

namespace {
constexpr float kLostInSums = 1e-4f;  // tolerates rounding errors: five frames of 0.2 must give 1
}

void WidgetAnimator::Add(const std::string& trigger, Motion motion) {
  std::stable_sort(motion.moments.begin(), motion.moments.end(),
                   [](const auto& a, const auto& b) { return a.progress < b.progress; });
  motions_[trigger] = std::make_shared<const Motion>(std::move(motion));
}

Event<>& WidgetAnimator::At(const std::string& moment) {
  return moments_[moment];
}

void WidgetAnimator::SetTrigger(const std::string& trigger) {
  if (ActiveAndEnabled() && motions_.contains(trigger)) Play(trigger);
}

void WidgetAnimator::SetBool(const std::string& flag, bool on) {
  if (on == GetBool(flag)) return;
  if (on) {
    flags_.insert(flag);
    SetTrigger(flag);
  } else {
    flags_.erase(flag);
    if (playing_ == flag) Rest();
  }
}

void WidgetAnimator::Rebind() {
  flags_.clear();
  Rest();
}

void WidgetAnimator::WhenEnabled() {
  UpdatedWidget::WhenEnabled();
  // Each motion started here replaces the one before, so among several flags the alphabetically
  // last one with a motion goes on playing.
  for (const std::string& flag : std::set(flags_)) SetTrigger(flag);
}
void WidgetAnimator::WhenDisabled() {
  UpdatedWidget::WhenDisabled();
  Rest();
}

void WidgetAnimator::Play(const std::string& trigger) {
  ++run_;
  playing_ = trigger;
  progress_ = 0;
  last_ = motions_[trigger];
  if (last_->show) last_->show(0);
}

void WidgetAnimator::Rest() {
  ++run_;
  playing_.clear();
  const auto motion = std::exchange(last_, nullptr);
  if (motion && motion->show) motion->show(motion->leadsIn ? 1 : 0);
}

void WidgetAnimator::Move() {
  if (playing_.empty() || Time::FrameTime() <= 0) return;
  const int run = run_;
  // This copy keeps the motion alive while its handlers run, even if one calls Rest() or Add().
  const auto motion = last_;
  const float before = progress_;
  progress_ = motion->seconds > 0 ? before + Time::FrameTime() / motion->seconds : 1;
  if (progress_ > 1 - kLostInSums) progress_ = 1;
  const float now = progress_;
  if (motion->show) motion->show(now);
  for (const auto& moment : motion->moments) {
    // A moment at exactly `before` was raised in the previous frame. Only at the start is it
    // included, or one at 0 would be missed.
    const bool due = moment.progress <= now && (moment.progress > before || before == 0);
    if (due) moments_[moment.name].Raise();
    if (run != run_) return;  // a handler has stopped or replaced the motion
  }
  if (now < 1) return;
  if (GetBool(playing_)) {
    progress_ = 0;
  } else {
    // last_ stays set, so the end remains visible until Rest() or another motion.
    playing_.clear();
  }
}

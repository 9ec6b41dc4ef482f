/*
 * Keeps two kinds of widget current, one by events and one by polling. A currency view listens to
 * the store once enabled, and calls its own handler right away so that a balance shows before the
 * first change. A progress bar reads two texts at intervals and turns their ratio into a fill.
 */
#include "game/widgets/value_views.h"

#include "engine/time/time.h"
#include "game/account/own.h"

const char* CurrencyValueView::CurrencyCode() const {
  switch (type) {
    case CurrencyType::Gold:
      return PlayerCurrencyType::Golds;
    case CurrencyType::Credits:
      return PlayerCurrencyType::Credits;
    default:
      return nullptr;
  }
}

void CurrencyValueView::WhenEnabled() {
  Own::Store().OnVirtualCurrencyChanged.Hear(this, &CurrencyValueView::OnVirtualCurrencyChanged);
  if (const char* code = CurrencyCode()) OnVirtualCurrencyChanged(code);
}

void CurrencyValueView::OnVirtualCurrencyChanged(const std::string& code) {
  const auto profile = Own::Profile();
  if (!profile) return;
  const char* own = CurrencyCode();
  // The event may be about another currency. The value then stays, and the same number is written
  // again.
  if (own && code == own) value = profile->Currency->Get(code, value);
  currencyValueText->text = ToText(value);
}

void FillProgressImage::EachFrame() {
  time += Time::FrameTime();
  if (time < updateInverval) return;
  // Starts again from zero, so a long frame causes one update, not several.
  time = 0;
  UpdateProgress();
}

void FillProgressImage::UpdateProgress() {
  const auto current = ToInt(currentValueText->text), most = ToInt(maxValueText->text);
  if (!current || !most) return;  // one of the texts isn't a number at the moment
  // 150 of 120 would be 1.25 and is cut to 1.
  const float share =
      *most == 0 ? 0 : std::clamp(static_cast<float>(*current) / static_cast<float>(*most), 0.0f, 1.0f);
  if (progressImage) progressImage->fill = share;
  if (progressScroll) StartRoutine(ShowOnScroll(share));
}

// Enables the scroll bar only while updating it, so that players can't drag it.
Routine FillProgressImage::ShowOnScroll(float share) {
  progressScroll->SetEnabled(true);
  progressScroll->SetSize(share);
  co_await NextFrame();
  progressScroll->SetEnabled(false);
}

#include "engine/ui/page_strip.h"

#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/pointer.h"

namespace {

constexpr float kGlide = 10;   // share of the remaining distance, per second
constexpr float kFlick = 400;  // units per second; a faster drag turns the page, no matter how short it is
constexpr float kClose = 0.0005f;  // share of the whole strip; from this distance, it jumps to the page
constexpr float kThere = 0.01f;    // share of a page; a page that is this close counts as the current one

}

PageStrip::PageStrip() : UpdatedWidget(false), scroll_(&With<ScrollView>()) {
  if (!scroll_->content->Get<Row>()) scroll_->MakeRow();
  scroll_->inertia = false;
  scroll_->followsWheel = false;  // the strip turns whole pages instead
}

// Doesn't build a list, because it is called in every frame.
auto PageStrip::Pages() const {
  const auto isPage = [](const SceneObject* one) { return one->ActiveSelf() && !one->Ending(); };
  return scroll_->content->Children() | std::views::filter(isPage);
}

int PageStrip::PageCount() const {
  return static_cast<int>(std::ranges::distance(Pages()));
}

int PageStrip::CurrentIndex() const {
  return std::clamp(current_, 0, std::max(0, PageCount() - 1));
}

SceneObject* PageStrip::CurrentPage() const {
  auto pages = Pages();
  return pages.empty() ? nullptr : *std::next(pages.begin(), CurrentIndex());
}

void PageStrip::GoTo(int index) {
  current_ = std::clamp(index, 0, std::max(0, PageCount() - 1));
}

void PageStrip::AddPage(SceneObject& page) {
  page.SetParent(scroll_->content.Get(), Keep::LocalPose);
}

void PageStrip::RemovePage(SceneObject& page) {
  auto pages = Pages();
  const auto found = std::ranges::find(pages, &page);
  if (found == pages.end()) return;
  if (std::distance(pages.begin(), found) < CurrentIndex()) --current_;  // keeps the same page in view
  Destroy(&page);
  current_ = CurrentIndex();
}

float PageStrip::PositionOf(int index) const {
  const int last = PageCount() - itemsVisible;
  return last > 0 ? Clamp01(static_cast<float>(index) / static_cast<float>(last)) : 0;
}

float PageStrip::PagesPassed() const {
  return scroll_->HorizontalPosition() * static_cast<float>(PageCount() - itemsVisible);
}

// Turns to the next page, no matter how far the wheel is turned before it gets there.
void PageStrip::FollowWheel() {
  const float notches = Input::Wheel();
  if (notches == 0 || !Pointer::IsOver(Owner())) return;
  const float at = PagesPassed();
  GoTo(static_cast<int>(notches < 0 ? std::floor(at + kThere) + 1 : std::ceil(at - kThere) - 1));
}

void PageStrip::Move() {
  if (dragged_) return;
  FollowWheel();
  const float wanted = PositionOf(CurrentIndex()), position = scroll_->HorizontalPosition();
  if (position == wanted) return;
  const float next = Lerp(position, wanted, 1 - std::exp(-kGlide * Time::RealFrameTime()));
  scroll_->SetHorizontalPosition(std::abs(next - wanted) < kClose ? wanted : next);
}

void PageStrip::WhenDragStarted(const PointerEvent&) {
  dragged_ = true;
}

void PageStrip::WhenDragEnded(const PointerEvent&) {
  dragged_ = false;
  const float at = PagesPassed();
  const float speed = std::exchange(scroll_->velocity, Vec2(0)).x;
  if (std::abs(speed) < kFlick) {
    GoTo(static_cast<int>(std::nearbyint(at)));
  } else {
    GoTo(static_cast<int>(speed < 0 ? std::ceil(at) : std::floor(at)));
  }
}

#include "engine/ui/scroll_view.h"

#include "engine/input/input.h"
#include "engine/time/time.h"
#include "engine/ui/mask.h"
#include "engine/ui/pointer.h"

namespace {

constexpr float kVelocityLeftAfterSecond = 0.135f;
constexpr float kStandstill = 1;      // units per second
constexpr float kUnitsPerNotch = 90;  // how far a step of the mouse wheel scrolls
constexpr float kVelocityBlend = 10;  // how fast the velocity follows the finger, per second

// The velocity after a frame in which the finger moved the content this far.
Vec2 AfterPull(Vec2 velocity, Vec2 movement) {
  const float seconds = Time::RealFrameTime();
  return seconds > 0 ? Lerp(velocity, movement / seconds, seconds * kVelocityBlend) : velocity;
}

}

ScrollView::ScrollView() : UpdatedWidget(true), content(&Owner().AddChild("Content")) {
  With<Mask>();
  SetDirections(false, true);
}

Row& ScrollView::MakeRow(float spacing, Insets insets) {
  SetDirections(true, false);
  Row& row = content->Add<Row>();
  row.spacing = spacing, row.insets = insets;
  content->Add<FitToContent>().height = false;
  return row;
}

Column& ScrollView::MakeColumn(float spacing, Insets insets) {
  SetDirections(false, true);
  Column& column = content->Add<Column>();
  column.spacing = spacing, column.insets = insets;
  content->Add<FitToContent>().width = false;
  return column;
}

// The content is anchored to the upper left corner. The size of its place is how much larger it is than the
// view.
void ScrollView::SetDirections(bool horizontal, bool vertical) {
  horizontal_ = horizontal, vertical_ = vertical;
  PlaceOf(*content) = {{0, 0}, {1, 1}, {0, 1}, {0, 0}, {0, 0}};
}

Rect ScrollView::ContentRect() const {
  if (!content) return {};
  ::Rect rect = RectOf(*content);
  const Vec2 pivot = PositionIn(Owner(), *content);
  rect.x += pivot.x, rect.y += pivot.y;
  return rect;
}

Vec2 ScrollView::ContentSize() const {
  return ContentRect().Size();
}
Vec2 ScrollView::HiddenSize() const {
  return glm::max(ContentSize() - Rect().Size(), Vec2(0));
}

Vec2 ScrollView::Position() const {
  const Vec2 hidden = HiddenSize();
  const Vec2 before = Rect().Min() - ContentRect().Min();
  return {hidden.x > 0 ? Clamp01(before.x / hidden.x) : 0, hidden.y > 0 ? Clamp01(before.y / hidden.y) : 1};
}

void ScrollView::SetPosition(Vec2 position) {
  if (!content || !IsFinite(position)) return;
  const ::Rect view = Rect(), inner = ContentRect();
  const Vec2 hidden = HiddenSize();
  const Vec2 wanted{
      view.x - Clamp01(position.x) * hidden.x,
      hidden.y > 0 ? view.y - Clamp01(position.y) * hidden.y : view.Max().y - inner.height,
  };
  const Vec2 movement = wanted - inner.Min();
  Vec2& place = PlaceOf(*content).position;
  if (horizontal_) place.x += movement.x;
  if (vertical_) place.y += movement.y;
  TellChange();
}

void ScrollView::MoveContent(Vec2 units) {
  const Vec2 hidden = HiddenSize(), position = Position();
  SetPosition({hidden.x > 0 ? position.x - units.x / hidden.x : 0,
               hidden.y > 0 ? position.y - units.y / hidden.y : 1});
}

void ScrollView::Reveal(const SceneObject& inner) {
  const ::Rect view = Rect(), own = RectOf(inner);
  const Vec2 least = own.Min() + PositionIn(Owner(), inner), most = least + own.Size();
  const Vec2 back = glm::max(view.Min() - least, Vec2(0)), on = glm::min(view.Max() - most, Vec2(0));
  velocity = {0, 0};
  if (back + on != Vec2(0)) MoveContent(back + on);
}

void ScrollView::TellChange() {
  const Vec2 position = Position(), size = HiddenSize();
  if (position == toldPosition_ && size == toldSize_) return;
  toldPosition_ = position, toldSize_ = size;
  OnChanged.Raise(this);
}

bool ScrollView::Listens(Gesture gesture) const {
  return gesture == Gesture::Drag || Widget::Listens(gesture);
}

void ScrollView::WhenDragStarted(const PointerEvent&) {
  dragged_ = true;
  velocity = dragMovement_ = {0, 0};
}

void ScrollView::WhenDragged(const PointerEvent& event) {
  const ScreenSpace space = ScreenSpaceOf(Owner());
  const Vec2 units = space.FromScreen(event.position) - space.FromScreen(event.position - event.movement);
  if (!IsFinite(units)) return;
  dragMovement_ += units;
  velocity = AfterPull(velocity, units);  // not in Move(): the drag may end in this frame
  MoveContent(units);
}

void ScrollView::WhenDragEnded(const PointerEvent&) {
  dragged_ = false;
}

void ScrollView::WhenDisabled() {
  UpdatedWidget::WhenDisabled();
  dragged_ = false;
  velocity = {0, 0};
}

// A view that only scrolls sideways also follows the wheel, unless it is inside another scroll view.
void ScrollView::FollowWheel() {
  const float units = Input::Wheel() * kUnitsPerNotch;
  if (units == 0 || !followsWheel || !Pointer::IsOver(Owner())) return;
  if (!vertical_ && Owner().Parent() && Owner().Parent()->GetAbove<ScrollView>()) return;
  velocity = {0, 0};
  MoveContent(vertical_ ? Vec2(0, -units) : Vec2(units, 0));
}

void ScrollView::Move() {
  FollowWheel();
  const float seconds = Time::RealFrameTime();
  if (seconds <= 0) return;
  if (dragged_) {
    if (std::exchange(dragMovement_, Vec2(0)) == Vec2(0)) velocity = AfterPull(velocity, {0, 0});
    return;
  }
  if (velocity == Vec2(0)) return;
  velocity *= inertia ? std::pow(kVelocityLeftAfterSecond, seconds) : 0.0f;
  if (glm::length(velocity) < kStandstill) velocity = {0, 0};
  MoveContent(velocity * seconds);
}

// The size of the content may have changed, so this keeps it within the view.
void ScrollView::UpdateLayout() {
  SetPosition(Position());
}

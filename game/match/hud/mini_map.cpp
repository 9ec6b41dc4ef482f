/*
 * Draws the arena and its icons relative to a target that stays in the middle and looks up. After
 * each frame, the map stores the target's position and horizontal view, then moves and turns the
 * picture; icons ask the map for their place and angle, so both use the same scale. A
 * kv_MiniMapItem creates its icon below the map when it starts, and ShowIcon then starts the
 * fading that the icon calculates from the clock.
 */
#include "game/match/hud/mini_map.h"

#include "engine/level/map_picture.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/match/hud/color_keys.h"

namespace {

constexpr float kFadeRate = 2;  // change of the opacity per second
constexpr float kShownFor = 5;  // seconds
constexpr int kFriendsFlag = 1;

// On the map, x points right and z points up.
Vec2 OnMap(Vec3 v) {
  return {v.x, v.z};
}

}

// --- the map ---

kv_MiniMap* kv_MiniMap::Current() {
  return current_.Get();
}

void kv_MiniMap::WhenCreated() {
  current_ = this;
}

void kv_MiniMap::ShowLevel(const MapPicture& level) {
  ground->Owner().SetActive(static_cast<bool>(level.texture));
  if (!level.texture) return;
  ground->sprite = std::make_shared<Sprite>(level.texture);
  area_ = level.area;
}

void kv_MiniMap::SetTarget(SceneObject* t) {
  m_Target = t;
}

// The picture turns around the point in the middle of the map.
void kv_MiniMap::AfterFrame() {
  if (m_Target) {
    middle_ = m_Target->Position();
    const Vec3 view = ProjectOnPlane(m_Target->Forward(), kUp);
    // A target that looks straight up or down has almost no horizontal direction, and normalising
    // that would be meaningless. The map keeps its last direction instead.
    if (Length(view) > 0.01f) view_ = Normalize(view);
  }
  // Until a level with a picture is set, the area is empty and the pivot would be divided by zero.
  if (area_.width <= 0 || area_.height <= 0) return;
  // Canvas units per metre: a map 200 wide with a reach of 25 gives 4.
  const float scale = RectOf(Owner()).width / 2 / reach;
  Place& place = ground->place;
  // The pivot is the target's place as a share of the picture. If the area starts at -50 and is
  // 100 wide, x = 25 gives 0.75.
  place.pivot = (OnMap(middle_) - area_.Min()) / area_.Size();
  place.size = area_.Size() * scale;
  ground->Owner().SetLocalEulerAngles({0, 0, TurnOf(kForward)});
}

Vec2 kv_MiniMap::PlaceOf(Vec3 point) const {
  // Splits the distance into parts along the view and to its right. At 4 units per metre, a point
  // 10 metres ahead lands at (0, 40).
  const Vec3 away = point - middle_, right = glm::cross(kUp, view_);
  return Vec2(glm::dot(away, right), glm::dot(away, view_)) * (RectOf(Owner()).width / 2 / reach);
}

float kv_MiniMap::TurnOf(Vec3 direction) const {
  return -SignedAngle(view_, ProjectOnPlane(direction, kUp), kUp);
}

Vec2 kv_MiniMap::ToEdge(Vec2 place) const {
  const float edge = RectOf(Owner()).width / 2;
  // Divides both coordinates by the same number, so the direction from the middle is kept. With an
  // edge at 100, (200, 50) becomes (100, 25); places inside are divided by 1.
  return place / std::max(1.0f, std::max(std::abs(place.x), std::abs(place.y)) / edge);
}

// --- icons ---

void kv_IconItem::WhenCreated() {
  group = Get<CanvasGroup>();
  map_ = Owner().GetAbove<kv_MiniMap>();
}

bool kv_IconItem::DelayStart(float delay, float stopAfter, int myTeamFlag) {
  if (!Owner().Active()) return false;
  isFriend_ = myTeamFlag == kFriendsFlag;
  if (!std::exchange(teamColorUpdated, true)) {
    const Color side = isFriend_ ? ColorKeys::MyTeamColor : ColorKeys::OtherTeamColor;
    picture->tint = side.WithAlpha(picture->tint.a);
  }
  const bool isSudden = kv_MiniMapItem::SimpleMiniMapItem || (delay <= 0 && stopAfter <= 0);
  opacityBefore_ = group->opacity;
  // Starts from the current opacity, so showing a half-visible icon again takes 0.25 seconds and
  // doesn't make it jump.
  fadeIn_ = isSudden ? 0 : (1 - opacityBefore_) / kFadeRate;
  stopAfter_ = stopAfter;
  shownAt_ = Time::Now() + delay;
  return true;
}

// An invisible icon shown with a fade, no delay and a stopAfter of 5 reaches 1 after 0.5 seconds,
// starts to fade at 5.5 and is gone at 6. During a delay, it keeps the opacity it had.
float kv_IconItem::Opacity() const {
  const auto passed = static_cast<float>(Time::Now() - shownAt_);
  if (!teamColorUpdated || passed < 0) return opacityBefore_;
  if (passed < fadeIn_) return opacityBefore_ + passed * kFadeRate;
  if (stopAfter_ <= 0) return 1;
  return Clamp01(1 - (passed - fadeIn_ - stopAfter_) * kFadeRate);
}

void kv_IconItem::AfterFrame() {
  group->opacity = Opacity();
  if (group->opacity <= 0 || !bearer || !map_) return;
  const bool isDot = kv_MiniMapItem::SimpleMiniMapItem;
  if (const auto& look = isDot ? dot : arrow; picture->sprite != look) picture->sprite = look;
  const Vec2 place = map_->PlaceOf(bearer->Position());
  // Only teammates' arrows are held at the edge; other icons move beyond it.
  picture->place.position = isFriend_ && !isDot ? map_->ToEdge(place) : place;
  Owner().SetLocalEulerAngles({0, 0, isDot ? 0 : map_->TurnOf(bearer->Forward())});
}

// --- objects with an icon ---

void kv_MiniMapItem::WhenStarted() {
  const kv_MiniMap* const map = kv_MiniMap::Current();
  const bool isOnLocalPlayer = Owner().Root().tag == "Player";
  if (!map || !map->markIcon || isOnLocalPlayer) return;
  cacheItem = &Instantiate(*map->markIcon, &map->Owner());
  cacheItem->Get<kv_IconItem>()->bearer = &Owner();
}

void kv_MiniMapItem::WhenDestroyed() {
  // The icon is a child of the map, not of this object, so it has to be destroyed separately.
  Destroy(cacheItem.Get());
}

bool kv_MiniMapItem::ShowIcon(int myTeamFlag, bool stopAfter) {
  if (!cacheItem) {
    Log::Warning("You can't show an icon before create the item.");
    return false;
  }
  return cacheItem->Get<kv_IconItem>()->DelayStart(0, stopAfter ? kShownFor : 0, myTeamFlag);
}

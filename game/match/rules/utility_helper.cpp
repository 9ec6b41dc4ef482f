/*
 * Turns times and prices into text, converts timestamps and angles, plays short sounds and takes
 * pictures of the screen. Most helpers depend only on their arguments. The exceptions are the
 * price separator and three shared references to scene objects, which are looked up on first use
 * and again whenever they are empty, so callers must expect null if the scene has no such object.
 */
#include "game/match/rules/utility_helper.h"

#include "engine/base/text.h"
#include "engine/picture/screen.h"
#include "engine/pools/pool.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/frame_label.h"
#include "game/match/player/fullscreen_fx.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

// Averages blocks of 2 x 2 pixels.
std::shared_ptr<Texture> Halved(const Texture& whole) {
  // Clamping to the last row and column matters for pictures that are one pixel wide or high:
  // their only pixel is then read twice instead of reading past the end.
  const auto at = [&whole](int x, int y, int channel) {
    const int inside = std::min(y, whole.Height() - 1) * whole.Width() + std::min(x, whole.Width() - 1);
    return whole.Pixels()[inside * 4 + channel];
  };
  // An odd last row or column is dropped: a width of 5 becomes 2, made from columns 0 to 3.
  auto half = std::make_shared<Texture>(std::max(1, whole.Width() / 2), std::max(1, whole.Height() / 2));
  // Advances by one byte per channel, so the loops must stay nested as rows, pixels, channels,
  // which is the order in the texture.
  auto target = half->Pixels().begin();
  for (int y = 0; y < 2 * half->Height(); y += 2) {
    for (int x = 0; x < 2 * half->Width(); x += 2) {
      for (int channel = 0; channel < 4; ++channel, ++target) {
        const int sum =
            at(x, y, channel) + at(x + 1, y, channel) + at(x, y + 1, channel) + at(x + 1, y + 1, channel);
        *target = static_cast<std::uint8_t>(sum / 4);
      }
    }
  }
  return half;
}

}

const DateTime kv_UtilityHelper::Epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);

std::string kv_UtilityHelper::GetTimeFormat(float m, float s) {
  return Format("{0:00}:{1:00}", m, s);
}
std::string kv_UtilityHelper::GetTimeFormat(float h, float m, float s) {
  return Format("{0:00}:{1:00}:{2:00}", h, m, s);
}
std::string kv_UtilityHelper::GetTimeFormat(TimeSpan time) {
  // 1 day, 2 hours and 5 minutes become "26:05:00".
  return Format("{0:00}:{1:00}:{2:00}", time.Days() * 24 + time.Hours(), time.Minutes(), time.Seconds());
}
std::string kv_UtilityHelper::GetTimeFormatD(TimeSpan time) {
  return Format("{0:00}:{1:00}:{2:00}:{3:00}", time.Days(), time.Hours(), time.Minutes(), time.Seconds());
}
std::string kv_UtilityHelper::GetDoubleChar(float value) {
  return Format("{0:00}", value);
}
std::string kv_UtilityHelper::GetThreefoldChar(float value) {
  return Format("{0:000}", value);
}
std::string kv_UtilityHelper::FormatPrice(int price) {
  // The cents keep their leading zero: 5 becomes "0.05".
  return Format("{0}{1}{2:00}", price / 100, priceSep, price % 100);
}

double kv_UtilityHelper::GetUnixTimestamp(const DateTime& time) {
  return (time - Epoch).TotalSeconds();
}
double kv_UtilityHelper::GetUnixTimestampMS(const DateTime& time) {
  // Unlike the version in seconds, this converts to UTC first, so a local time gives the right
  // instant. GetDateTimeMS converts back to local time.
  return (time.ToUtc() - Epoch).TotalMilliseconds();
}
DateTime kv_UtilityHelper::GetDateTime(double seconds) {
  return Epoch + TimeSpan::FromSeconds(seconds);
}
DateTime kv_UtilityHelper::GetDateTimeMS(double milliseconds) {
  return (Epoch + TimeSpan::FromMilliseconds(milliseconds)).ToLocal();
}

float kv_UtilityHelper::ClampAngle(float ang, float min, float max) {
  // With limits of -60 and 60, 370 becomes 10 and is kept, but 730 only becomes 370 and ends up as
  // 60. The minimum must not exceed the maximum.
  if (ang < -360) ang += 360;
  if (ang > 360) ang -= 360;
  return std::clamp(ang, min, max);
}

float kv_UtilityHelper::AngleAroundAxis(Vec3 dirA, Vec3 dirB, Vec3 axis) {
  // Removes the parts along the axis, so that the angle is measured in the plane perpendicular to
  // it.
  dirA -= Project(dirA, axis);
  dirB -= Project(dirB, axis);
  const float angle = Angle(dirA, dirB);
  // The triple product gives the sign: around z, the angle from x to y is positive and the one
  // from y to x negative.
  return glm::dot(axis, glm::cross(dirA, dirB)) < 0 ? -angle : angle;
}

// Pushes bodies harder in slow motion.
Vec3 kv_UtilityHelper::CorrectForceSize(Vec3 force) {
  // At normal speed the factor is 1.2 - 0.2 = 1, at half speed 2.4 - 0.2 = 2.2. A stopped clock
  // would divide by zero, so the force then stays as it is.
  return Time::Scale() > 0 ? force * (1.2f / Time::Scale() - 0.2f) : force;
}

int kv_UtilityHelper::CalcAttackRatio(int, float fr, float, float d) {
  return RoundToInt(fr * d);
}

kv_GameManager* kv_UtilityHelper::GetGameManager() {
  if (gameManager) return gameManager.Get();
  // Only looks at the root objects themselves, not below them, and takes the first match. A failed
  // search isn't remembered, so the next call tries again.
  const auto managers = GetRootGameObjects<kv_GameManager>();
  gameManager = managers.empty() ? nullptr : managers.front();
  return gameManager.Get();
}

// After passing null, the next GetGameManager searches the scene again.
void kv_UtilityHelper::SetGameManager(kv_GameManager* manager) {
  gameManager = manager;
}

FullscreenFX* kv_UtilityHelper::FullscreenFX() {
  // The method hides the type of the same name, hence the leading colons.
  if (!fullscreenFX) fullscreenFX = Find<::FullscreenFX>();
  return fullscreenFX.Get();
}

PlayerControlsController* kv_UtilityHelper::PlayerControls() {
  if (!playerControls) playerControls = Find<PlayerControlsController>();
  return playerControls.Get();
}

// False outside a room.
bool kv_UtilityHelper::IsTournament() {
  const RoomInfo* room = Rooms::Room();
  return room && Property<bool>(room->properties, "Tournament");
}

// Searches by id instead of using the view itself, so the result is null if no view is registered
// under that id.
SceneObject* kv_UtilityHelper::GetGameObjectView(const NetworkView& view) {
  const auto found = Rooms::FindView(view.Id());
  return found ? &found->Owner() : nullptr;
}

void kv_UtilityHelper::ShadowLabel(const Rect& rect, const std::string& text, Color color) {
  // Black text gets a white shadow, as a black one would be invisible. The shadow takes over the
  // text's alpha, so both fade together, and it is drawn first to lie beneath.
  const Color shadow = color == Color::Black ? Color::White : Color::Black;
  FrameLabel({rect.x + 1, rect.y + 1, rect.width, rect.height}, text, shadow.WithAlpha(color.a));
  FrameLabel(rect, text, color);
}

void kv_UtilityHelper::PlayClipAtPoint(const std::shared_ptr<AudioClip>& clip, Vec3 position, float volume,
                                       const std::shared_ptr<Template>& source, PullManagers pool) {
  // The enumerator's name is the key of the pool. Without a clip, a template or such a pool,
  // nothing is played.
  Pool* sources = clip && source ? Pools::Find(EnumName(pool)) : nullptr;
  if (!sources) return;
  SceneObject& instance = sources->Take(*source, position, kNoTurn);
  instance.name = "One shot audio";
  AudioSource* audio = instance.Get<AudioSource>();
  if (!audio) return;
  audio->clip = clip;
  audio->volume = volume;
  audio->Play();
}

std::string kv_UtilityHelper::CaptureScreenshot() {
  return CaptureScreenshot(static_cast<int>(Screen::Size().x), static_cast<int>(Screen::Size().y));
}

std::string kv_UtilityHelper::CaptureScreenshot(int width, int height) {
  return ReadScreen({0, 0, static_cast<float>(width), static_cast<float>(height)})->ToPng();
}

// Halves the picture's size once for every 800 pixels of the screen's width.
std::shared_ptr<Texture> kv_UtilityHelper::CaptureCustomScreenshot(int width, int height) {
  auto picture = ReadScreen({0, 0, static_cast<float>(width), static_cast<float>(height)});
  // Integer division: a screen 1920 pixels wide gives 2 halvings, so a capture of 1920 x 1080
  // becomes 480 x 270. Below 800 pixels, the picture keeps its size. The screen's width decides,
  // not the requested one.
  for (int halvings = static_cast<int>(Screen::Size().x) / 800; halvings > 0; --halvings)
    picture = Halved(*picture);
  return picture;
}

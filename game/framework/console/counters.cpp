/*
 * Samples the frame rate, the heap and the round-trip time. Each Update is polled and returns true
 * only when it has stored a new value. FPSCounter counts down its own interval in frame time,
 * while the other two share IsDue and take an interval in real seconds from the caller.
 */
#include "game/framework/console/counters.h"

#include <malloc.h>

#include "engine/base/text.h"
#include "engine/time/time.h"
#include "services/rooms/client.h"

namespace {

// Counts from the moment of the last success, not from when it was due, so late polls don't bunch
// up. With `last` at -10 and an interval of 1, a first call at time 0 is due.
bool IsDue(double& last, float interval) {
  if (Time::RealNow() - last < interval) return false;
  last = Time::RealNow();
  return true;
}

}

bool FPSCounter::Update() {
  const float delta = Time::FrameTime();
  timeleft -= delta;
  // A frame without duration adds nothing, which avoids a division by zero, but is still counted
  // in `frames`. At scale 0.5, a delta of 0.01 adds 50.
  if (delta > 0) accum += Time::Scale() / delta;
  ++frames;
  if (timeleft > 0) return false;
  current = accum / static_cast<float>(frames);
  accum = 0;
  frames = 0;
  timeleft = updateInterval;
  return true;
}

bool MemoryCounter::Update(float updateInterval) {
  if (!IsDue(preTime, updateInterval)) return false;
  const struct mallinfo2 heap = mallinfo2();
  // The allocator counts directly mapped blocks apart from its arenas, so they are added both here
  // and to `allocated`; `monoMemory` leaves them out.
  totalReserved = static_cast<std::int64_t>(heap.arena + heap.hblkhd);
  allocated = static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
  monoMemory = static_cast<std::int64_t>(heap.uordblks);
  return true;
}

std::string MemoryCounter::ToString() const {
  const auto megabytes = [](std::int64_t bytes) {
    return ToText(static_cast<float>(bytes) / 1048576) + "MB";
  };
  return "MEM(TOTAL):" + megabytes(totalReserved) + ";  MEM(ALLOC):" + megabytes(allocated) +
         ";  MEM(MONO):" + megabytes(monoMemory);
}

bool PingCounter::Update(float updateInterval) {
  if (!IsDue(preTime, updateInterval)) return false;
  ping = Rooms::RoundTrip();
  return true;
}

std::string PingCounter::ToString() const {
  return "PING:" + std::to_string(ping);
}

// Compares a frame of the engine's core with a plain loop of virtual calls.
#include "bench/allocations.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"

namespace {

constexpr int kComponents = 10'000, kWithEachFrame = 1'000;
constexpr int kFrames = 100;  // timed together, because a single one is too short to measure
const int kRounds = Times(200);

class Idle : public Component {};

class Busy : public Component {
 public:
  int frames = 0;

 private:
  void EachFrame() override { ++frames; }
};

struct Plain {
  virtual ~Plain() = default;
  virtual void EachFrame() = 0;
  int frames = 0;
};
struct Counting : Plain {
  void EachFrame() override { ++frames; }
};
struct Doubling : Plain {  // without a second class, the compiler would avoid the virtual call
  void EachFrame() override { frames += 2; }
};

double SecondsOfFrames(const auto& frame) {
  return SecondsOf([&] {
    for (int i = 0; i < kFrames; ++i) frame();
  });
}

}

int main() {
  std::vector<std::unique_ptr<Plain>> objects;
  objects.push_back(std::make_unique<Doubling>());
  SceneObject& root = Create("root");
  for (int i = 0; i < kComponents; ++i) {
    SceneObject& object = root.AddChild("object");
    if (i % (kComponents / kWithEachFrame) == 0) {
      object.Add<Busy>();
      objects.push_back(std::make_unique<Counting>());
    } else {
      object.Add<Idle>();
    }
  }
  const auto runFrame = [] { Frame::Run(Frame::kPhysicsStep); };
  const auto runPlainLoop = [&] {
    for (const auto& object : objects) object->EachFrame();
    std::atomic_signal_fence(std::memory_order_seq_cst);  // the compiler must not merge several loops
  };
  runFrame();

  // Alternates between both, and only the fastest rounds count, so that other programs don't matter.
  const std::int64_t before = allocations;
  double plain = std::numeric_limits<double>::infinity(), frames = plain;
  for (int round = 0; round < kRounds; ++round) {
    plain = std::min(plain, SecondsOfFrames(runPlainLoop));
    frames = std::min(frames, SecondsOfFrames(runFrame));
  }
  const std::int64_t allocated = allocations - before;
  std::printf("a frame with 10,000 components, of which 1,000 have a hook, takes %.1f us\n",
              frames / kFrames * 1e6);
  // The same program measures between 1.5 and 2.1, because a call only takes a nanosecond.
  Compare("a frame, relative to a plain loop of virtual calls", frames / plain, 0, 2.5);
  Compare("allocations in all frames", static_cast<double>(allocated), 0, 0);
  DestroyNow(&root);
}

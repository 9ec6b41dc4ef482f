/*
 * Connects the engine's shared clock, random numbers, log and storage to the test, then starts the
 * world. ReceiveLine checks logged errors against the expected ones as they arrive, and the
 * destructor reports those that never came.
 */
#include "tests/support/world_test.h"

#include "engine/base/random.h"
#include "engine/net/http.h"
#include "engine/scene/frame.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/world.h"

WorldTest::WorldTest() {
  Clock::SetShared(&clock);
  Random::Seed(1);
  // Set before StartWorld, so that errors during the start count too.
  Log::SetHook(
      [this](Log::Kind kind, const std::string& text, const Log::StackTrace&) { ReceiveLine(kind, text); });
  Stores::OpenInMemory();
  Resources::AddFileKinds();
  Http::AllowOutside(false);
  StartWorld();
}

WorldTest::~WorldTest() {
  Log::SetHook({});
  Clock::SetShared(nullptr);
  for (const ExpectedError& error : expected_) {
    if (!error.seen) ADD_FAILURE() << "no error was logged with the text: " << error.part;
  }
}

void WorldTest::PlayFrame() {
  // A static method can't reach the test's own clock member, so it advances the shared one, before
  // the frame runs.
  if (auto* clock = dynamic_cast<SetClock*>(&Clock::Shared())) clock->Advance(Frame::kPhysicsStep);
  Frame::Run(Frame::kPhysicsStep);
}

void WorldTest::Play(float seconds) {
  for (long frames = std::lround(seconds / Frame::kPhysicsStep); frames > 0; --frames) PlayFrame();
}

void WorldTest::ExpectError(std::string part) {
  expected_.push_back({std::move(part)});
}

void WorldTest::ReceiveLine(Log::Kind kind, const std::string& text) {
  if (kind == Log::Kind::Plain || kind == Log::Kind::Warning) return;
  // Only the first match is marked, but it may absorb several errors.
  for (ExpectedError& error : expected_) {
    if (text.find(error.part) != text.npos) {
      error.seen = true;
      return;
    }
  }
  ADD_FAILURE() << "unexpected error in the log: " << text;
}

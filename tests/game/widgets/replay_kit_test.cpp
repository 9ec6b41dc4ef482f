/*
 * Reads stored recording settings that contradict each other, changes them and compares the text
 * that is saved.
 */
#include "game/widgets/replay_kit.h"

#include "engine/storage/settings.h"
#include "tests/support/world_test.h"

namespace {

class ReplayKitTest : public WorldTest {};

TEST_F(ReplayKitTest, TheLastOfSeveralEnabledRecordingModesCounts) {
  Settings::SetText(
      "ReplayKitSettings",
      R"({"IsManualRecord":true,"IsAutoRecord":true,"IsTurnOffRecord":false,"IsBroadcast":"?"})");
  // Manual and automatic recording are both on in the text. Only one mode can be on, so the later
  // one stays.
  auto& chosen = ReplayKitManager::Instance()->Settings();
  EXPECT_TRUE(chosen.IsAutoRecord());
  EXPECT_FALSE(chosen.IsManualRecord());
  chosen.SetTurnOffRecord(true);
  EXPECT_FALSE(chosen.IsAutoRecord());
  ReplayKitManager::Instance()->SaveReplayKitSettings();
  // The unreadable "?" has become false, and the missing microphone setting true.
  EXPECT_EQ(Settings::GetText("ReplayKitSettings"),
            R"({"IsManualRecord":false,"IsBroadcast":false,"IsAutoRecord":false,"IsTurnOffRecord":true,)"
            R"("IsRecordMicrophone":true})");
}

}

/*
 * Starts the game's services in a test world and checks what the player gets to see of them.
 * Troubles arrive as a panel on top of the others, so the tests play some time and then read that
 * panel's text. One test follows a server from silence through distrust to recovery and back, and
 * another damages the stored accounts before the first scene is loaded.
 */
#include "app/game_services.h"

#include <fstream>

#include "app/local_addresses.h"
#include "app/services.h"
#include "app/troubles.h"
#include "content/content.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/framework/platform/check_internet.h"
#include "game/framework/platform/sdk_listeners.h"
#include "services/addresses.h"
#include "services/device/java.h"
#include "services/device/notifications.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

TEST_F(WorldTest, GameServicesStartWithTheFirstScene) {
  MountLocalAddresses(true);
  RegisterContent();
  Application::OnLoaded.Add(StartGameServices);
  // Stands for a notification scheduled by an earlier run, whose id was kept in the settings.
  // Starting the services must cancel it, so none is waiting at the end.
  Settings::SetText("PushController_Android_NIDs",
                    std::to_string(Notifications::Schedule(60, "Come", "back")));
  // These answers make it look as if the game had been opened by a push message with the text
  // "hi".
  Java::Answer("android.content.Intent", "getBooleanExtra", true);
  Java::Answer("android.content.Intent", "getStringExtra", "hi");
  std::string push;
  PushService::didReceiveRemoteNotificationEvent.Add([&](const std::string& text) { push += text; });

  Scenes::Load(0);
  Play(1);
  EXPECT_THAT(push, testing::HasSubstr("\"hi\""));
  EXPECT_TRUE(CheckInternetService::Instance()->IsInternetAvailable());
  EXPECT_TRUE(Notifications::Waiting().empty());
}

TEST_F(WorldTest, SilentOrUntrustedServersAreReportedInTheWindow) {
  RegisterContent();
  ExpectError("far:7700 doesn't answer");
  Troubles::WatchServer("far:7700");
  Play(3);
  ASSERT_TRUE(Panel::Top());
  EXPECT_THAT(Panel::Top()->Content().text, testing::HasSubstr("far:7700"));
  EXPECT_TRUE(Troubles::Any());

  // The server is running by now, but with a certificate that isn't trusted.
  const auto distrust = [] {
    // Mounting an answer for each probe replaces the silence with a refusal because of the
    // certificate.
    for (const std::string& probe : Addresses::Probes())
      Http::Mount(probe, [](const HttpRequest&) { return HttpAnswer{.error = "no", .isUntrusted = true}; });
    Play(5);
  };
  ExpectError("far:7700 has a certificate that");
  distrust();
  ASSERT_TRUE(Panel::Top());
  EXPECT_THAT(Panel::Top()->Content().text, testing::HasSubstr("certificate"));
  EXPECT_TRUE(Troubles::Any());

  MountLocalAddresses(true);
  Play(5);
  // Nobody has closed the panel: it goes away once the probes are answered properly again.
  EXPECT_FALSE(Panel::Top());
  EXPECT_FALSE(Troubles::Any());

  // The certificate expires during a match.
  Frame::At(Phase::Messages, Rooms::Receive);
  Rooms::SetOffline(true);
  Rooms::Create("room", {});
  Play(0.1f);
  distrust();
  // The trouble is there, but its panel is held back while the player is in a room. It appears
  // after the offline mode has ended.
  EXPECT_FALSE(Panel::Top());
  Rooms::SetOffline(false);
  Play(5);
  ASSERT_TRUE(Panel::Top());
  EXPECT_THAT(Panel::Top()->Content().text, testing::HasSubstr("certificate"));
}

TEST_F(WorldTest, TheGameEndsAfterReportingADamagedAccount) {
  const auto folder = Files::PlayerFolder() / "services";
  StartServices({{}, folder, false});
  RegisterContent();
  const auto log = folder / "backend.db-wal";  // the database's changes are still only in this log
  // Opening for both reading and writing doesn't truncate the file, so the log keeps its length
  // and only its content becomes unreadable.
  std::fstream(log, std::ios::in | std::ios::out) << std::string(std::filesystem::file_size(log), 'x');
  Scenes::Load(0);
  Play(1);
  ASSERT_TRUE(Panel::Top());
  EXPECT_THAT(Panel::Top()->Content().text, testing::HasSubstr("damaged"));
  // The game mustn't end before the player has answered the panel, or the report could be missed.
  EXPECT_FALSE(Application::HasQuit());
  Panel::Top()->Choose(0);
  Play(0.1f);
  EXPECT_TRUE(Application::HasQuit());
  ExpectError("backend.db is damaged");
  EndServices();
}

}

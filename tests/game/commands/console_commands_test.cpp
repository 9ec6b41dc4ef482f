/*
 * Runs lines of text through the console and checks both the replies and what the commands change
 * in settings, picture quality and renderers. The fixture registers the commands, and ReplyTo
 * executes a line and reads the newest message of the default queue. Commands share state within a
 * test, so the order of the lines matters. The later tests cover commands whose objects are absent
 * from the scene, and characters that are replaced by still meshes and restored.
 */
#include "game/commands/console_commands.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/storage/settings.h"
#include "game/framework/console/console.h"
#include "tests/support/world_test.h"

namespace {

class ConsoleCommandsTest : public WorldTest {
 protected:
  ConsoleCommandsTest() { RegisterOwnCommands(); }
  // Returns the last line without its colour, such as "= ok".
  static std::string ReplyTo(const std::string& line) {
    Console::Instance()->ExecCMDInputString(line);
    // A command that fails leaves no OUTPUT message at the end of the queue, so the type tells a
    // real reply from other lines.
    const ConsoleMessage& last = Console::FindCustomQueue({}).back();
    return last.type == ConsoleMessage::Type::OUTPUT ? last.text : "no reply";
  }
};

TEST_F(ConsoleCommandsTest, CommandsReplyToValidAndInvalidArguments) {
  // The rows run in order on one console: the first "log" starts writing and the second stops it.
  // Numbers out of range are treated differently: "shadow -5" is raised to 0, but 2147483648, one
  // more than a 32-bit int can hold, gets the usage text.
  const std::pair<const char*, const char*> cases[] = {
      {"age", " Use argument: age count \n Example: age 10"},
      {"age 10", "Cur Year: 2024\nAge now is 10"},
      {"age ten", "Age now is 0"},
      {"age -2147483648", "Cur Year: 2024\nAge now is -2147483648"},
      {": 1", "WARNING"},
      {": 9", "9"},
      {": -1", "ALL"},
      {":", "bad argument"},
      {"localization 0", "Localization is Disable"},
      {"localization", "Localization : Use argument (0 - disable, 1 - enable)\nLocalization disable now!"},
      {"localization 1", "Localization is Active"},
      {"tutor 1", "Tutorial Completed : ok!"},
      {"log", "Start Async Log"},
      {"log", "Stop Async Log"},
      {"AIEnable 1", "Game Manager is null"},
      {"PlayerImmortal", "Player Immortal now"},
      {"PlayerKillSelf", "Cant kill"},
      {"postFx 1", "SceneController is null"},
      {"shadow -5", "Shadow Distance : 0"},
      {"shadow 2147483648", "Shadow Distance : Use argument (distance 0 - 300)"},
      {"mmLevel 0", "MipMaps Levels : Full Res"},
      {"mmLevel 9", "MipMaps Levels : Eighthll Res"},
      {"lod 50", "ShaderLod : 100"},
      {"screenRes 0", "SetResolution  : Default1920x1080"},
      {"screenRes 640", "SetResolution  : (640x360)"},
      {"screenRes 7", "SetResolution "},
      {"grass 5", "Disable Plant"},
  };
  for (const auto& [line, reply] : cases) EXPECT_EQ(ReplyTo(line), reply) << line;
  // These values are what the last rows left behind: "mmLevel 9" was limited to 3, and "screenRes
  // 7" did not replace the 640x360 set before it.
  const Quality& quality = Quality::Shared();
  EXPECT_EQ(Settings::GetInt("TutorialComplete"), 1);
  EXPECT_EQ(quality.textureLimit, 3);
  EXPECT_EQ(quality.Resolution(), Vec2(640, 360));
  ReplyTo("screenRes 0");
  EXPECT_EQ(quality.Resolution(), Vec2(1920, 1080));
}

TEST_F(ConsoleCommandsTest, MissingObjectsAbortOnlyTheCommand) {
  ExpectError("a reference to");
  for (const char* line : {"rain 2", "sun 1", "mm 0", "findMe 1", "grass 0"})
    EXPECT_EQ(ReplyTo(line), "no reply") << line;
  // The console still answers after five commands in a row have failed.
  EXPECT_EQ(ReplyTo("fog 1"), "FOG is");
}

TEST_F(ConsoleCommandsTest, BakedCharactersStandStillUntilRestored) {
  const auto add = [](const char* name) -> SkinnedRenderer& {
    auto& figure = Create(name).Add<SkinnedRenderer>();
    figure.SetMesh(Mesh::UnitBox());
    return figure;
  };
  SkinnedRenderer &head = add("head"), &hidden = add("hidden"), &victim = add("victim");
  head.castsShadows = Renderer::Shadows::Only;
  // A renderer that is off before baking must get no still mesh, and must not be switched on by
  // restoring.
  hidden.SetEnabled(false);

  ReplyTo("bake 1");
  // The second "bake 1" meets a character that was destroyed since the first. It must cope with
  // that and must not give the head a second still, hence the count of 1.
  DestroyNow(&victim.Owner());
  ReplyTo("bake 1");
  const auto stills = head.Owner().GetAll<MeshRenderer>();
  ASSERT_EQ(stills.size(), 1u);
  EXPECT_EQ(stills[0]->castsShadows, Renderer::Shadows::Only);
  EXPECT_EQ(stills[0]->mesh->VertexCount(), head.SharedMesh()->VertexCount());
  EXPECT_FALSE(head.Enabled());
  EXPECT_FALSE(hidden.Get<MeshRenderer>());

  ReplyTo("bake 0");
  PlayFrame();
  EXPECT_TRUE(head.Enabled());
  EXPECT_FALSE(hidden.Enabled());
  EXPECT_FALSE(head.Get<MeshRenderer>());
}

}

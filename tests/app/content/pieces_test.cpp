// The common parts of all pages.
#include "content/pieces.h"

#include "engine/sound/sound.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using PiecesTest = WorldTest;

// Taps buttons that differ only in their name and compares the newest voice with the expected
// clip. The name alone decides the sound: btnBack and btnClose sound like going back, btnBattle
// like a click.
TEST_F(PiecesTest, EveryButtonHasASound) {
  SceneObject& screen = Pieces::NewScreen("Screen");
  for (const auto& [name, sound] :
       {std::pair{"btnBattle", "click"}, {"btnBack", "back"}, {"btnClose", "back"}}) {
    Tap(Pieces::TextButton(screen, name, {Anchor::Center, {}, {200, 80}}, name));
    // Stops the test if nothing plays, because back() needs at least one voice.
    ASSERT_FALSE(Sound::Voices().empty());
    const auto expected = Resources::Load<AudioClip>(std::string("Sounds/Interface/") + sound);
    ASSERT_TRUE(expected);
    EXPECT_EQ(Sound::Voices().back().clip, expected) << name;
  }
}

}

// The sounds of a place, and how the music changes with the number of monsters.
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/arena/ambience_controller.h"
#include "game/match/arena/music_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "tests/support/two_games.h"

namespace {

// Tests recognise a sound by its pointer or by its length, so a clip needs no real content.
std::shared_ptr<AudioClip> Clip(float seconds = 1) {
  return std::make_shared<AudioClip>(seconds, 100);
}

class PlaceSoundsTest : public WorldTest {
 protected:
  // The members are initialised before this body runs, in the order of their declaration. The
  // reference to the ambience must therefore stay below the area that it belongs to.
  PlaceSoundsTest() { ambience.audioSource = &source; }
  AudioSource& source = Create("Sound").Add<AudioSource>();
  AmbienceController& area = Create("Area").Add<AmbienceController>();
  AmbienceController::AmbienceDistance& ambience = area._ambienceDistance;
};

TEST_F(PlaceSoundsTest, SoundsComeFromTheBorderAndNeverTwiceInARow) {
  // The full size is 20 by 40 m around (100, 3, 0), so the borders are 10 m from the centre along
  // x and 20 m along z.
  area.AreaLevel = {20, 5, 40};
  area.Owner().SetPosition({100, 3, 0});
  ambience.ambienceDistanceRoot = &source.Owner();
  for (int i = 0; i < 3; ++i) ambience.ambienceClip.push_back({Clip(), 101});
  std::set<int> sides;
  int repeated = 0;
  for (int i = 0; i < 100; ++i) {
    const auto before = source.clip;
    area.PlayAmbienceClip();
    // The comparison adds 0 or 1. The first round can't count as a repeat, because the source has
    // no clip before it.
    repeated += before == source.clip;
    const Vec3 at = source.Owner().Position() - Vec3(100, 3, 0);
    EXPECT_EQ(at.y, 0);
    // A sound is on one of the two x borders if x is exactly 10 or -10 and z is within the side. A
    // corner fits both conditions and is counted under x.
    const bool onX = std::abs(at.x) == 10 && std::abs(at.z) <= 20;
    EXPECT_TRUE(onX || (std::abs(at.z) == 20 && std::abs(at.x) <= 10)) << at.x << " " << at.z;
    sides.insert(onX ? (at.x > 0 ? 0 : 1) : (at.z > 0 ? 2 : 3));
  }
  EXPECT_EQ(sides.size(), 4u);
  // With three equally likely sounds, three failed draws have a chance of 1 in 27, which is about
  // four repeats in 100 rounds.
  EXPECT_LT(repeated, 10);  // repeats are only possible if three draws in a row find the same sound
  // An explicit index skips the random choice.
  area.PlayAmbienceClip(2);
  EXPECT_EQ(source.clip, ambience.ambienceClip[2].audioClip);
}

TEST_F(PlaceSoundsTest, PausesLastUpToTwoAndAHalfTimesTheSetting) {
  // A setting of 2 allows pauses of up to 5 s, so the first one is surely over after 5.1 s.
  ambience.pace.weitTime = 2;
  ambience.pace.Begin();
  Play(5.1f);
  EXPECT_FALSE(source.IsPlaying());  // there is no sound yet
  ambience.ambienceClip = {{Clip(3), 0}};
  Play(0.1f);
  EXPECT_TRUE(source.IsPlaying());  // a single sound is always played, regardless of its probability
  Play(5.9f);
  EXPECT_FALSE(source.IsPlaying());
  // The sound lasts 3 s and the pause after it at most 5 s, so the next one has begun 8 s after
  // the first. These steps add up to 8.1 s, too early for the second sound to have ended.
  Play(2.2f);
  EXPECT_TRUE(source.IsPlaying());
}

TEST_F(PlaceSoundsTest, EachKindOfMonsterHasItsOwnSounds) {
  SceneObject& object = Create("Monster");
  // The monster is never activated; its component only holds the kind that the voices read.
  object.SetActive(false);
  auto& twin = object.Add<kv_AISync>();
  const auto voiceOf = [&](MorkinType kind) -> RandomSoundFxMFController& {
    auto& voice = Create("Voice").Add<RandomSoundFxMFController>();
    voice.AISync = &twin;
    // The three lists have clips of different lengths, so the length alone tells which list was
    // taken.
    voice.AmbienceMClips = {{Clip(1), 50}};
    voice.AmbienceFClips = {{Clip(2), 50}};
    voice.AmbienceMonserClips = {{Clip(3), 50}};
    twin.MorkinType = kind;
    // The kind is set before this frame, in which the voice chooses its list. All voices share the
    // twin, so each one is checked before the next call changes the kind.
    PlayFrame();
    return voice;
  };
  const auto length = [](const RandomSoundFxMFController& voice) {
    // Access with at() throws if no list was chosen, instead of reading past the end of an empty
    // one.
    return voice.AmbienceClipDefault.at(0).audioClip->Length();
  };
  EXPECT_EQ(length(voiceOf(MorkinType::Male)), 1);
  EXPECT_EQ(length(voiceOf(MorkinType::Female)), 2);
  EXPECT_EQ(length(voiceOf(MorkinType::Monster1)), 3);
  // This voice starts while the kind is still unknown, and must pick up the kind when it is set
  // later.
  const auto& late = voiceOf(MorkinType::None);
  twin.MorkinType = MorkinType::Female;
  Play(4.1f);
  EXPECT_EQ(length(late), 2);
}

class MusicTest : public TwoGames {
 protected:
  // Adds music to an inactive match, of which only the mode matters.
  AudioSource& StartMusic(GameMode mode) {
    MeetInRoom({8, {{PropiertiesKeys::GameModeKey, std::string(EnumName(mode))}}, {}});
    SceneObject& match = Create("Match");
    match.SetActive(false);
    kv_UtilityHelper::SetGameManager(&match.Add<kv_GameManager>());
    AppController::Instance()->SetPlayerCamera(&Create("Eyes").Add<Camera>());
    auto& source = Create("Music").Add<AudioSource>();
    // Clip and volume are set before the controller is added, as a scene would have them. The
    // tests then see whether the controller replaces or keeps them.
    source.clip = scene;
    source.volume = 0.25f;
    source.Owner().Add<MusicController>().GameMode_GV = monsters;
    Play(0.1f);
    return source;
  }
  static void AddMonster(float metres) {
    SceneObject& monster = Create("Monster");
    monster.SetPosition({metres, 0, 0});
    // A disabled component is enough for a monster to count as living.
    monster.Add<kv_PlayerDamageManager>().SetEnabled(false);
    MusicController::AddMorkins(monster);
  }
  // Both clips are longer than any of the music tests, the longest of which plays for about 23 s.
  std::shared_ptr<AudioClip> scene = Clip(100), monsters = Clip(100);
};

TEST_F(MusicTest, OnlyLivingMonstersNearbyAreCounted) {
  SceneObject& near = Create("Near");
  near.SetPosition({0, 0, 19.9f});
  SceneObject &gone = Create("Gone"), &fallen = Create("Fallen"), &far = Create("Far");
  far.SetPosition({20, 0, 0});
  // Only near meets all conditions: gone is destroyed, fallen has no damage manager, and far is
  // exactly at the limit, which is already outside.
  for (SceneObject* one : {&near, &gone, &fallen, &far}) {
    if (one != &fallen) one->Add<kv_PlayerDamageManager>().SetEnabled(false);
    MusicController::AddMorkins(*one);
  }
  DestroyNow(&gone);
  // The limit is a squared distance, so a radius of 20 m is passed as 400.
  EXPECT_EQ(MusicController::GetCountMorkinsInZone({}, 20 * 20), 1);
}

TEST_F(MusicTest, MusicFadesInNearMonstersAndOutWithoutThem) {
  const AudioSource& source = StartMusic(GameMode::GV);
  EXPECT_EQ(source.clip, monsters);
  AddMonster(5);
  Play(5);
  EXPECT_EQ(source.volume, 0);  // a single monster isn't a fight
  // With these two there are three monsters within 15 m. The music is still silent after 3.5 s and
  // has reached its volume of 0.4 after 9 s.
  AddMonster(-5);
  AddMonster(15);
  Play(3.5f);
  EXPECT_EQ(source.volume, 0);
  Play(5.5f);
  EXPECT_FLOAT_EQ(source.volume, 0.4f);
  while (SceneObject* monster = FindByName("Monster")) DestroyNow(monster);
  Play(9);
  EXPECT_EQ(source.volume, 0);
}

TEST_F(MusicTest, OtherModesPlayTheScenesMusic) {
  const AudioSource& source = StartMusic(GameMode::TDM);
  // Two monsters are close, but neither the clip nor the volume of the scene may change in this
  // mode.
  AddMonster(1);
  AddMonster(2);
  Play(6);
  EXPECT_EQ(source.clip, scene);
  EXPECT_EQ(source.volume, 0.25f);
}

}

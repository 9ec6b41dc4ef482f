/*
 * Builds what several scenes have in common: a camera, looping music, an armed figure and a room
 * for one mode. The functions that add something return it, so that the caller can adjust it
 * further. PlayAlone returns nothing, as it works on the shared room client and account manager.
 */
#include "content/scenes/parts.h"

#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "services/rooms/client.h"

namespace {

constexpr float kPivotHeight = 0.95f;  // height of a figure's pivot above the ground, in metres
constexpr const char* kGunPlace =
    "Skeleton/Hips/Spine/Chest/RightUpperArm/RightLowerArm/RightHand/additional_facilities_test_R";

}

Camera& AddMainCamera(Vec3 place, Vec3 target) {
  SceneObject& object = Create("Camera");
  object.tag = "MainCamera";
  object.SetPosition(place);
  object.LookAt(target);
  return object.Add<Camera>();
}

AudioSource& AddMusic(const std::string& clip, float volume) {
  auto& music = Create("Music").Add<AudioSource>();
  music.clip = Resources::Load<AudioClip>(clip);
  music.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group("Music");
  music.volume = volume;
  music.spatial = false;
  music.loop = true;
  return music;
}

// `gun` is a path below Prefabs/Weapons, so it may name a subfolder, as in "AI/KS_Rifle_001". The
// gun becomes a child of the right hand and moves with it. For a place at height 0, the figure's
// pivot ends up at 0.95.
SceneObject& AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw) {
  const auto figure =
      Resources::Load<Template>("Prefabs/Character/" + character + "/p_" + character + "_Network");
  SceneObject& fighter = Instantiate(*figure, place + kUp * kPivotHeight, Euler(0, yaw, 0));
  Instantiate(TemplateAt("Prefabs/Weapons/" + gun), fighter.FindChild(kGunPlace));
  return fighter;
}

void PlayAlone(GameMode mode, int places) {
  const Properties properties{{PropiertiesKeys::GameModeKey, std::string(EnumName(mode))}};
  // Must come before Create, so that the room is made offline.
  Rooms::SetOffline(true);
  Rooms::Create("Alone", {.maximum = places, .properties = properties, .lobbyKeys = {}});
  Own::Login();  // creates the login object, without which LogIn does nothing
  PlayFabManager::Instance()->LogIn();
}

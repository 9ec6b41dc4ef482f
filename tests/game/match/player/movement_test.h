// A player who walks through a small world. Tests set the frame rate.
#pragma once

#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/frame.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_movement.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"
#include "tests/support/blocks.h"
#include "tests/support/world_test.h"

// The constructor prepares an offline room and the ground, AddPlayer adds an avatar, and the Play
// methods advance clock and frames together at the chosen rate.
class MovementTest : public WorldTest {
 protected:
  MovementTest() {
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    Input::HoldPointer(true);
    Rooms::SetOffline(true);
    Rooms::Create("yard", {});
    // Its upper side is at height 0, and it reaches 1000 m from the centre in each direction.
    ground = &AddBlock({0, -0.5f, 0}, {2000, 1, 2000});
    kv_EventHandler::OnFall.Add([this](float amount) { falls.push_back(amount); });
    kv_EventHandler::OnSmallImpact.Add([this] { ++landings; });
  }

  // The origin of the avatar is its middle: 0.9 is half the standing height of 1.8, so the feet
  // touch the ground.
  kv_PlayerMovement& AddPlayer(Vec3 at = {0, 0.9f, 0}) {
    SceneObject& avatar = Create("Avatar");
    // Stays inactive until the camera holder and the other parts are linked, so that no component
    // starts without them.
    avatar.SetActive(false);
    avatar.SetPosition(at);
    avatar.layer = Physics::Layer("Movers");
    avatar.Add<NetworkView>().SetId(nextId++);
    avatar.Add<CharacterMover>();
    auto& added = avatar.Add<kv_PlayerMovement>();
    SceneObject& eyes = avatar.AddChild("Eyes");
    eyes.SetLocalPosition({0, added.normalHeight, 0});
    added.cameraHolder = &eyes;
    added.BobObject = &eyes.AddChild("Look").AddChild("Sway").AddChild("Bob");
    avatar.SetActive(true);
    player = &added;
    return added;
  }

  void PlayFrames(int count) {
    for (; count > 0; --count) {
      clock.Advance(1.0 / rate);
      Frame::Run(1.0f / static_cast<float>(rate));
    }
  }
  // Rounds to whole frames: 0.3 s at 144 frames per second are 43 frames.
  void PlaySeconds(float seconds) { PlayFrames(RoundToInt(seconds * static_cast<float>(rate))); }
  // Presses the key for one frame.
  void Tap(Key key) {
    Input::FeedKey(key, true);
    PlayFrames(1);
    Input::FeedKey(key, false);
  }
  Vec3 Place() const { return player->Owner().Position(); }
  // Returns the highest point that the player reaches before landing.
  float HighestJump() {
    const float start = Place().y;
    float highest = start;
    // Gives up after 10 s, so that a player who never lands can't hang the test.
    for (int frames = 0; !player->grounded && frames < 10 * rate; ++frames) {
      PlayFrames(1);
      highest = std::max(highest, Place().y);
    }
    return highest - 0.9f;
  }

  int rate = 50;   // frames per second
  int nextId = 7;  // for the next player
  Ref<Collider> ground;
  Ref<kv_PlayerMovement> player;
  std::vector<float> falls;
  int landings = 0;
};

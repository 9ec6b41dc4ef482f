// A signed-in player and others in a room, with the rooms service in the same process.
#pragma once

#include "engine/scene/frame.h"
#include "game/framework/rooms/player_properties.h"
#include "services/rooms/client.h"
#include "tests/game/account/account_test.h"
#include "tests/services/rooms/bare_clients.h"

class RoomTest : public AccountTest {
 protected:
  using Keys = PropiertiesKeys;

  RoomTest() {
    Rooms::SetService([this] { return service.Open(); });
    Rooms::SetApplicationId(std::string(kTestApplication));
    Rooms::SetTicket("me", std::string(kGoodTicket));
    Rooms::SetNickname("Ann");
    Rooms::SetPreferredRegion(Region::eu);
    Frame::At(Phase::Messages, [this] {
      if (!isSlow) service.Run();
      for (const auto& one : others) one->Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
  }
  BareClient& Join(const std::string& name) {
    auto& one = *others.emplace_back(std::make_unique<BareClient>(clock, name));
    one.Connect(service.Open());
    Play(0.1f);
    one.session.Join("room");
    Play(0.1f);
    return one;
  }
  // One of the two creates the room, and the other joins it.
  void MeetInRoom(bool asMaster, const Properties& properties = {}) {
    if (!manager.IsClientAuthenticated()) Start();
    other.Connect(service.Open());
    Rooms::Connect("1.0");
    Play(0.1f);
    const RoomOptions options{8, properties, {}};
    asMaster ? Rooms::Create("room", options) : other.session.Create("room", options);
    Play(0.1f);
    asMaster ? other.session.Join("room") : Rooms::Join("room");
    Play(0.1f);
    ASSERT_EQ(Rooms::Players().size(), 2u);
  }
  static const Properties& OfRoom() { return Rooms::Room()->properties; }

  LocalTransport service{clock};
  bool isSlow = false;  // while it is set, no answers arrive
  std::vector<std::unique_ptr<BareClient>> others;
  BareClient& other = *others.emplace_back(std::make_unique<BareClient>(clock, "Bob"));
};

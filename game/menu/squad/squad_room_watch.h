// Updates the squad's page as soon as someone enters or leaves the host's room, without waiting for the next
// regular request to the backend. Belongs on the same object as the page.
#pragma once

#include "services/rooms/network_component.h"

class SquadRoomWatch : public NetworkComponent {
 public:
  // Makes a guest's game leave the squad immediately. Only works for the host.
  static void SendAway(const std::string& playFabId);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override { left.clear(); }  // the squad ends when its page closes

 private:
  void WhenRoomJoined() override;
  void WhenPlayerJoined(const PlayerPtr&) override { LookAtSquad(); }
  void WhenPlayerLeft(const PlayerPtr& player) override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void OnRoomEvent(std::uint8_t code, const EventData& data, bool byMaster);
  void LookAtSquad();
  void FreePlaces();

  double joinedAt = 0;  // when the player entered the room, in the room's time
  // Names of players who have left the room, but may still have a place in the squad.
  std::vector<std::string> left;
};

// Beside the squad's page. Whoever enters the room has accepted just now, and whoever leaves it has gone: all
// see it at once, not with the next look at the backend.
#pragma once

#include "services/rooms/network_component.h"

class SquadRoomWatch : public NetworkComponent {
 public:
  static void SendAway(const std::string& playFabId);  // the host's; that guest's game leaves at once

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override { left.clear(); }  // his squad ends with its page

 private:
  void WhenRoomJoined() override;
  void WhenPlayerJoined(const PlayerPtr&) override { LookAtSquad(); }
  void WhenPlayerLeft(const PlayerPtr& player) override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void OnRoomEvent(std::uint8_t code, const EventData& data, bool byMaster);
  void LookAtSquad();
  void FreePlaces();

  double joinedAt = 0;            // room time
  std::vector<std::string> left;  // who may still have a place in the squad
};

// The service over UDP, with a bad connection for some of its players.
#pragma once

#include "tests/services/rooms/bare_clients.h"
#include "tests/services/rooms/udp_relay.h"

class RelayedTransport : public EnetTransport {
 public:
  explicit RelayedTransport(const Clock& clock, const Limits& limits = {})
      : EnetTransport(clock, limits), relay(Port(), clock, 17), clock_(clock), limits_(limits) {}
  std::unique_ptr<ClientLink> OpenFragile() override {
    return OpenEnetLink("127.0.0.1", relay.Port(), clock_, limits_);
  }
  void CutFragile() override { relay.cut = true; }
  void Run() override {
    relay.Run();
    EnetTransport::Run();
  }
  UdpRelay relay;

 private:
  const Clock& clock_;
  const Limits limits_;
};

// A room of the service: its players, properties and objects, and the messages kept for late joiners.
#pragma once

#include "services/rooms/server_client.h"

class ServerRoom {
 public:
  ServerRoom(Lobby& lobby, const Clock& clock, ServerPost& post, const Limits& limits, std::string name,
             RoomOptions options);
  static bool IsPossible(const RoomOptions& options);

  const std::string& Name() const { return name_; }
  const std::string& Maker() const { return maker_; }  // the creator's account, even after they have left
  const Properties& Table() const { return table_; }
  RoomInfo Listed() const;  // only with the properties that the lobby shows
  bool Empty() const { return players_.empty(); }
  bool HasSeat() const;
  bool HasNamesake(std::string_view nickname) const;  // games identify players by name

  void NoteLife() { isAlive_ = true; }         // call when a player does something
  double LivedAt() const { return livedAt_; }  // when a player last did something
  void Tick(double now) {
    if (std::exchange(isAlive_, false)) livedAt_ = now;
  }

  std::size_t Enter(ServerClient& client, bool created);  // returns the size of the kept messages it sent
  void Leave(ServerClient& client);

  // Requests from players. If they aren't allowed, these return false and change nothing.
  bool On(ServerClient& sender, const wire::WriteProperties& request);
  bool On(ServerClient& sender, const wire::Call& request);
  bool On(ServerClient& sender, const wire::RaiseEvent& request);
  bool On(ServerClient& sender, const wire::MakeObject& request);
  bool On(ServerClient& sender, const wire::DestroyObject& request);
  bool On(ServerClient& sender, const wire::HandOver& request);
  bool On(ServerClient& sender, const wire::LoadLevel& request);
  bool PassOn(const ServerClient& sender, int view, std::span<const std::byte> stream);

 private:
  using Place = std::uint64_t;  // position in the order of kept messages
  struct Object {
    int owner = 0;            // 0: the current master
    std::vector<Place> kept;  // the message that created it, and calls on it
  };
  struct KeptMessage {
    wire::Bytes message;
    std::size_t counted = 0;  // towards the limit for calls and events
  };
  enum class Who { Master, MasterOrFormer };

  ServerClient* Find(int number) const;
  std::optional<int> OwnerOf(int view) const;  // empty if there is no such view
  bool Controls(const ServerClient& sender, int owner, Who who) const;
  bool MayWrite(const ServerClient& sender, const wire::WriteProperties& request) const;
  bool ShowsAny(const Properties& keys) const;  // in the lobby's list
  void Forget(const std::vector<Place>& places);
  std::optional<Place> Keep(wire::Bytes message);  // empty if there is no space left
  Place Store(wire::Bytes message, std::size_t counted);
  void Tell(const wire::FromService& message);
  void TellOthers(const ServerClient& sender, std::span<const std::byte> message,
                  Delivery delivery = Delivery::Reliable);

  Lobby& lobby_;
  const Clock& clock_;
  ServerPost& post_;
  const Limits& limits_;
  const std::string name_;
  const int maximum_;
  const std::vector<std::string> lobbyKeys_;
  const double madeAt_;
  double livedAt_ = madeAt_;
  bool isAlive_ = false;  // since the last Tick
  Properties table_;
  std::string level_, maker_;

  std::vector<ServerClient*> players_;  // sorted by number
  std::vector<LinkId> links_;           // the players' links, kept separately to forward streams quickly
  int lastNumber_ = 0;
  int master_ = 0, formerMaster_ = 0;
  double masterMovedAt_ = 0;

  std::unordered_map<int, Object> objects_;  // by view
  std::map<Place, KeptMessage> kept_;
  Place nextPlace_ = 0;
  std::size_t keptBytes_ = 0;  // of calls and events
};

// Attacks on the server. Each continues until `ended` is set.
#pragma once

#include "bench/crowd_players.h"
#include "services/rooms/enet_host.h"
#include "services/rooms/messages.h"

using Ended = std::atomic<bool>;

struct Attack {
  const char* name;
  void (*run)(int port, const Ended& ended);
};

// One link to the rooms. Messages that it doesn't receive stay with the server.
class Guest {
 public:
  Guest(Account& account, int address, int port) {
    const ENetAddress own{Loopback(address, 0).sin_addr.s_addr, 0};
    const ENetAddress to{Loopback(0, port).sin_addr.s_addr, static_cast<enet_uint16>(port)};
    host_ = MakeEnetHost(&own, 1, 8 << 20);
    peer_ = enet_host_connect(host_.get(), &to, kChannels, 0);
    Listen(0.1);
    wire::Hello hello;
    hello.application = "bench", hello.version = "1", hello.region = Region::eu, hello.username = account.id;
    const Json ticket = account.asker.Ask("RealtimeTicket", {{"applicationId", "bench"}});
    if (ticket.is_string()) hello.token = ticket.get<std::string>();
    Send(hello);
    Listen(0.1);
  }
  void Send(const wire::FromPlayer& message) {
    enet_peer_send(peer_, 0, MakeEnetPacket(Delivery::Reliable, wire::Write(message)));
    enet_host_flush(host_.get());
  }
  void Listen(double seconds) {
    const double end = Now() + seconds;
    do {
      ENetEvent event;
      while (enet_host_service(host_.get(), &event, 1) > 0) {
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) isOpen = false;
        if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
        const EnetPacket packet(event.packet);
        const auto message = wire::ReadFromService(BytesOf(*packet));
        const auto* entered = message ? std::get_if<wire::RoomEntered>(&*message) : nullptr;
        if (entered) number = entered->player;
      }
    } while (Now() < end);
  }
  bool isOpen = true;
  int number = 0;

 private:
  EnetHost host_;
  ENetPeer* peer_;
};

namespace Attacks {

constexpr int kAddress = 200, kStrangers = 300, kNewcomers = 400;  // first address of each group

inline void Nobody(int, const Ended&) {}

inline Json WideTexts(int which) {
  Json texts = Json::object();
  for (int key = 0; key < 18; ++key) {
    Json wide = Json::object();
    for (int i = 0; i < 450; ++i) wide["m" + std::to_string(which ? i : 449 - i)] = which;
    texts["k" + std::to_string(key)] = JsonText(wide);
  }
  return texts;
}

inline void WriteWideTexts(int port, const Ended& ended) {
  std::vector<Account> one = SignIn(1, port, "writer", kAddress);
  const std::array<Json, 2> texts{WideTexts(0), WideTexts(1)};
  for (int i = 0; !ended; ++i)
    one[0].asker.Ask("WriteUserData", {{"texts", texts[i % 2]}, {"keysToRemove", Json::array()}});
}

// Each friend has the largest allowed profile, and their names are shown in the list.
inline void AskForFriends(int port, const Ended& ended) {
  constexpr int kFriends = 60;
  std::vector<Account> all = SignIn(1 + kFriends, port, "friend", kAddress);
  const auto befriend = [](Account& who, const Account& whom) {
    who.asker.Ask("RunScript", {{"name", "requestFriend"}, {"arguments", {{"friendPlayFabId", whom.id}}}});
  };
  const Json wide = WideTexts(0);
  Json progress = Json::object();
  for (const auto& [key, text] : wide.items()) progress[key] = Json::parse(text.get<std::string>());
  const Json texts{{"Progress", JsonText(progress)}};
  for (std::size_t i = 1; i < all.size(); ++i) {
    all[i].asker.Ask("WriteUserData", {{"texts", texts}, {"keysToRemove", Json::array()}});
    befriend(all[0], all[i]);
    befriend(all[i], all[0]);
  }
  while (!ended) all[0].asker.Ask("Friends", {{"withAvatars", true}});
}

// The room sends all its kept messages to each client that joins.
inline void ComeAndGo(int port, const Ended& ended) {
  std::vector<Account> two = SignIn(2, port, "guest", kAddress);
  Guest host(two[0], kAddress, port);
  host.Send(wire::CreateRoom{"full", {8, {}, {}}, "host", {}});
  const wire::Bytes text = wire::Pack(EventData{{0, std::string(2000, 'x')}});
  while (!ended) {
    Guest other(two[1], kAddress, port);
    for (int i = 0; i < 8; ++i) {
      other.Send(wire::JoinRoom{"full", "other", {}});
      other.Send(wire::LeaveRoom{});
    }
    for (int i = 0; i < 100; ++i) host.Send(wire::RaiseEvent{1, Cache::Room, {text}});
    host.Listen(1);
  }
}

inline void ChangeAListedRoom(int port, const Ended& ended) {
  std::vector<Account> one = SignIn(1, port, "master", kAddress);
  Guest master(one[0], kAddress, port);
  master.Send(wire::CreateRoom{"restless", {8, {{"Text", std::string()}}, {"Text"}}, "master", {}});
  for (int i = 0; !ended; ++i) {
    master.Send(wire::WriteProperties{0, {{"Text", std::string(900, static_cast<char>('a' + i % 26))}}});
    master.Listen(0.001);
  }
}

inline void InventTickets(int port, const Ended& ended) {
  std::vector<std::thread> strangers;
  for (int i = 0; i < 8; ++i) {
    strangers.emplace_back([&, i] {
      Asker stranger(kStrangers + i, port);
      stranger.ticket = std::string(64, 'a');
      const Json texts{{"texts", WideTexts(0)}, {"keysToRemove", Json::array()}};
      while (!ended) stranger.Ask("WriteUserData", texts);
    });
  }
  for (std::thread& stranger : strangers) stranger.join();
}

// Each cheater sends as much as the server accepts, and creates and destroys objects all the time.
inline void CheatTogether(int port, const Ended& ended) {
  std::vector<Account> accounts = SignIn(8, port, "cheater", kAddress);
  std::vector<std::unique_ptr<Guest>> cheaters;
  for (Account& account : accounts) {
    Guest& one = *cheaters.emplace_back(std::make_unique<Guest>(account, kAddress, port));
    cheaters.size() == 1 ? one.Send(wire::CreateRoom{"cheats", {8, {}, {}}, account.id, {}})
                         : one.Send(wire::JoinRoom{"cheats", account.id, {}});
    one.Listen(0.1);
  }
  const wire::Bytes text = wire::Pack(Values{std::string(300, 'x')}), none = wire::Pack(Values{});
  for (int i = 1; !ended; ++i) {
    for (const auto& one : cheaters) {
      const int view = one->number * Limits::kViewsPerPlayer + i;
      one->Send(wire::Call{666666, true, "Nothing", {text}});
      if (i % 200 == 0) {
        one->Send(wire::MakeObject{view, false, "Avatar", Vec3(0), kNoTurn, {none}});
        one->Send(wire::DestroyObject{view});
      }
      one->Listen(0);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(1500));
  }
}

inline void MakeAccounts(int port, const Ended& ended) {
  const Json texts = WideTexts(0);
  std::deque<std::vector<Account>> accounts;
  for (int i = 0; !ended; ++i) {
    accounts.push_back(SignIn(1, port, "new" + std::to_string(i) + " ", kNewcomers + i % 32));
    for (Account& account : accounts.back())
      account.asker.Ask("WriteUserData", {{"texts", texts}, {"keysToRemove", Json::array()}});
    if (accounts.size() > 100) accounts.pop_front();
  }
}

inline void HarmTogether(int port, const Ended& ended) {
  std::vector<std::thread> all;
  for (const auto run : {ComeAndGo, ChangeAListedRoom, InventTickets, MakeAccounts})
    all.emplace_back(run, port, std::ref(ended));
  for (std::thread& one : all) one.join();
}

// Opens as many links to the rooms and connections to the backend as the server accepts, without sending
// anything.
inline void FillPlaces(int port, const Ended& ended) {
  constexpr int kAddresses = 32, kLinks = 64, kConnections = 250;
  const ENetAddress to{Loopback(0, port).sin_addr.s_addr, static_cast<enet_uint16>(port)};
  std::vector<EnetHost> hosts;
  std::deque<Asker> silent;
  for (int i = 0; !ended; ++i) {
    const int address = kAddress + i % kAddresses;
    const ENetAddress own{Loopback(address, 0).sin_addr.s_addr, 0};
    if (i < kAddresses) hosts.push_back(MakeEnetHost(&own, kLinks, 8 << 20));
    ENetHost& host = *hosts[i % kAddresses];
    for (int link = 0; link < kLinks; ++link) enet_host_connect(&host, &to, kChannels, 0);
    for (int one = 0; one < kConnections && silent.size() < kAddresses * kConnections; ++one)
      silent.emplace_back(address, port);
    ENetEvent event;
    while (enet_host_service(&host, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
    }
  }
}

}

inline constexpr std::array kAttacks{
    Attack{"nobody", Attacks::Nobody},
    Attack{"an account that writes the widest texts", Attacks::WriteWideTexts},
    Attack{"an account with sixty friends of its own", Attacks::AskForFriends},
    Attack{"a guest who joins and leaves without reading answers", Attacks::ComeAndGo},
    Attack{"a master who changes what the lobby shows", Attacks::ChangeAListedRoom},
    Attack{"strangers with long requests and invented tickets", Attacks::InventTickets},
    Attack{"a room full of cheaters", Attacks::CheatTogether},
    Attack{"new accounts with full texts, from 32 addresses", Attacks::MakeAccounts},
    Attack{"guest, master, strangers and new accounts, all at once", Attacks::HarmTogether},
    Attack{"silent links and connections from 32 addresses", Attacks::FillPlaces}};

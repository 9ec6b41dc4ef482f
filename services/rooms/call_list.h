// The operations of a class that other players may run.
#pragma once

#include "engine/base/ref.h"
#include "services/rooms/stream.h"

class NetworkComponent;
class NetworkView;

struct CallInfo {
  PlayerPtr sender;  // null if the player has left
  Ref<NetworkView> view;
};

enum class From : std::uint8_t { Anyone, Controller };  // who may run it

class CallList {
 public:
  // Operations are found by their address, so that callers don't need to repeat their names.
  using Key = std::array<std::byte, 16>;
  template <class Handler>
  static Key KeyOf(Handler handler) {
    static_assert(sizeof handler <= sizeof(Key));
    Key key{};
    std::memcpy(key.data(), &handler, sizeof handler);
    return key;
  }
  // The received arguments must match the handler's parameters. Its last one may be a const CallInfo&.
  template <class C, class... Params>
  void Add(std::string name, void (C::*handler)(Params...), From from = From::Anyone) {
    const auto run = [handler](auto& component, const Values& arguments, const CallInfo& info) {
      return Run(static_cast<C&>(component), handler, arguments, info);
    };
    entries_.push_back({std::move(name), from, KeyOf(handler), run});
  }

  struct Entry {
    std::string name;
    From from = From::Anyone;
    Key handler{};
    // Returns false, without calling the handler, if the arguments don't match.
    std::function<bool(NetworkComponent&, const Values&, const CallInfo&)> run;
  };
  const Entry* Find(std::string_view name) const;
  const Entry* Find(const Key& handler) const;

 private:
  template <class C, class... Params>
  static bool Run(C& component, void (C::*handler)(Params...), const Values& arguments,
                  const CallInfo& info) {
    std::tuple<std::decay_t<Params>...> taken;
    StreamReader in(arguments);
    const auto take = [&]<class T>(T& parameter) {
      if constexpr (std::same_as<T, CallInfo>) {
        return parameter = info, true;
      } else {
        return in.Read(parameter);
      }
    };
    const bool fit = std::apply([&](auto&... each) { return (take(each) && ...); }, taken) && in.AtEnd();
    if (fit) std::apply([&](auto&... each) { (component.*handler)(each...); }, taken);
    return fit;
  }
  std::vector<Entry> entries_;
};

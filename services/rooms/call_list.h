// The operations of a class that other players can run.
#pragma once

#include "engine/base/ref.h"
#include "services/rooms/stream.h"

class NetworkComponent;
class NetworkView;

struct CallInfo {
  PlayerPtr sender;  // none when he has left since
  Ref<NetworkView> view;
};

enum class From : std::uint8_t { Anyone, Controller };  // who may call it

class CallList {
 public:
  // An operation is found by its address, so that nobody writes its name twice.
  using Key = std::array<std::byte, 16>;
  template <class Handler>
  static Key KeyOf(Handler handler) {
    static_assert(sizeof handler <= sizeof(Key));
    Key key{};
    std::memcpy(key.data(), &handler, sizeof handler);
    return key;
  }
  // The handler's parameters decide which arguments fit. It may take a last const CallInfo&.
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
    // False when the arguments don't fit: nothing has run.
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

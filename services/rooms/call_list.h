// The operations of a class that other players can run.
#pragma once

#include "engine/base/ref.h"
#include "services/rooms/value.h"

class NetworkComponent;
class NetworkView;

struct CallInfo {
  PlayerPtr sender;  // none when he has left since
  Ref<NetworkView> view;
};

enum class From : std::uint8_t { Anyone, Controller };  // who may call it

class CallList {
 public:
  // The handler's parameters decide which arguments fit. It may take a last const CallInfo&.
  template <class C, class... Params>
  void Add(std::string name, void (C::*handler)(Params...), From from = From::Anyone) {
    entries_.push_back(
        {std::move(name), from, [handler](auto& component, const Values& arguments, const CallInfo& info) {
           return Run(static_cast<C&>(component), handler, arguments, info);
         }});
  }

  struct Entry {
    std::string name;
    From from = From::Anyone;
    // False when the arguments don't fit: nothing has run.
    std::function<bool(NetworkComponent&, const Values&, const CallInfo&)> run;
  };
  const Entry* Find(std::string_view name) const;

 private:
  template <class C, class... Params>
  static bool Run(C& component, void (C::*handler)(Params...), const Values& arguments,
                  const CallInfo& info) {
    std::tuple<std::decay_t<Params>...> taken;
    constexpr bool kWithInfo = (std::same_as<std::decay_t<Params>, CallInfo> || ...);
    if (arguments.size() != sizeof...(Params) - (kWithInfo ? 1 : 0)) return false;
    std::size_t next = 0;
    const bool fit =
        std::apply([&](auto&... each) { return (Take(each, arguments, next, info) && ...); }, taken);
    if (fit) std::apply([&](auto&... each) { (component.*handler)(each...); }, taken);
    return fit;
  }
  template <class T>
  static bool Take(T& parameter, const Values& arguments, std::size_t& next, const CallInfo& info) {
    if constexpr (std::same_as<T, CallInfo>) {
      return parameter = info, true;
    } else {
      const T* argument = next < arguments.size() ? std::get_if<T>(&arguments[next++]) : nullptr;
      if (argument) parameter = *argument;
      return argument != nullptr;
    }
  }
  std::vector<Entry> entries_;
};

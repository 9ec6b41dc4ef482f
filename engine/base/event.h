// Multicast events. Handlers are called in the order they were added. Adding or removing one during a Raise
// takes effect from the next Raise.
#pragma once

#include "engine/base/log.h"
#include "engine/base/ref.h"

template <class... Args>
class Event {
 public:
  // Bound values are passed to the method instead of the event's arguments. A method without parameters can
  // handle any event.
  template <class Owner, class Class, class Method, class... Bound>
    requires std::is_function_v<Method>
  void Add(Owner* owner, Method Class::* method, Bound... bound) {
    Append(HandlerOf(owner, method, bound...));
  }
  // Like Add, but only until the component is disabled: call it each time the component is enabled. Needn't
  // be removed.
  template <class Owner, class Class, class Method>
    requires std::is_function_v<Method>
  void Hear(Owner* owner, Method Class::* method) {
    Handler handler = HandlerOf(owner, method);
    handler.call = [owner, since = owner->Awakening(), call = std::move(handler.call)](const Args&... args) {
      if (owner->Awakening() == since) call(args...);
    };
    RemoveKey(handler.key);
    Append(std::move(handler));
  }
  // For static and free functions. Also accepts a lambda, but that can't be removed.
  template <class F>
    requires std::invocable<F, const Args&...>
  void Add(F function) {
    Key key;
    if constexpr (std::is_pointer_v<F>) key = KeyOf(nullptr, function);
    Append({key, std::nullopt, std::move(function)});
  }

  // Removes the newest matching handler, if there is one.
  template <class Owner, class Class, class Method>
    requires std::is_function_v<Method>
  void Remove(Owner* owner, Method Class::* method) {
    RemoveKey(KeyOf(static_cast<Class*>(owner), method));
  }
  template <class R, class... Params>
  void Remove(R (*function)(Params...)) {
    RemoveKey(KeyOf(nullptr, function));
  }

  void Raise(const Args&... args) const { Run(handlers_, args...); }
  void Clear() { handlers_.reset(); }
  bool Empty() const { return !handlers_ || std::none_of(handlers_->begin(), handlers_->end(), IsHeard); }

  // Returns a callback that calls the handlers that the event has now.
  std::function<void(Args...)> Snapshot() const {
    return [handlers = handlers_](const Args&... args) { Run(handlers, args...); };
  }

 private:
  struct Key {
    const void* owner = nullptr;
    std::array<std::byte, 16> method{};
    bool operator==(const Key&) const = default;
  };
  struct Handler {
    Key key;
    std::optional<Ref<Object>> owner;  // empty for functions, and for owners that aren't Objects
    std::function<void(const Args&...)> call;
  };
  using Handlers = std::vector<Handler>;
  static bool IsHeard(const Handler& handler) { return !handler.owner || *handler.owner; }

  template <class Method>
  static Key KeyOf(const void* owner, Method method) {
    Key key{owner, {}};
    static_assert(sizeof method <= sizeof key.method);
    std::memcpy(key.method.data(), &method, sizeof method);
    return key;
  }
  template <class Owner, class Class, class Method, class... Bound>
  static Handler HandlerOf(Owner* owner, Method Class::* method, Bound... bound) {
    Class* target = owner;
    Handler handler{KeyOf(target, method), {}, {}};
    if constexpr (std::is_base_of_v<Object, Owner>) handler.owner = Ref<Object>(owner);
    handler.call = [target, method, bound...](const Args&... args) {
      if constexpr (sizeof...(Bound) > 0) {
        (target->*method)(bound...);
      } else if constexpr (std::invocable<decltype(method), Class*, const Args&...>) {
        (target->*method)(args...);
      } else {
        ((void)args, ...);
        (target->*method)();
      }
    };
    return handler;
  }
  // Copies the list for each change, so that Raise doesn't have to.
  void Append(Handler handler) {
    auto changed = handlers_ ? std::make_shared<Handlers>(*handlers_) : std::make_shared<Handlers>();
    std::erase_if(*changed, std::not_fn(IsHeard));
    changed->push_back(std::move(handler));
    handlers_ = std::move(changed);
  }
  void RemoveKey(const Key& key) {
    if (!handlers_) return;
    auto last =
        std::find_if(handlers_->rbegin(), handlers_->rend(), [&](const Handler& h) { return h.key == key; });
    if (last == handlers_->rend()) return;
    auto changed = std::make_shared<Handlers>(*handlers_);
    changed->erase(changed->begin() + (last.base() - 1 - handlers_->begin()));
    handlers_ = std::move(changed);
  }
  static void Run(std::shared_ptr<const Handlers> handlers, const Args&... args) {
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
      if (!IsHeard(handler)) continue;
      Guarded(handler.owner ? handler.owner->Get() : nullptr, [&] { handler.call(args...); });
    }
  }
  std::shared_ptr<const Handlers> handlers_;
};

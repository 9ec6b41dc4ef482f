/*
 * Keeps a list of observers and calls them in the order they were added. While a notification
 * runs, `_commited` is false and removals wait in a second list, so the loop doesn't skip anyone.
 * Observers that aren't components are held by plain pointer and must remove themselves before
 * they are destroyed.
 */
#include "game/framework/core/observable.h"

#include "engine/base/random.h"

void Observable::AddObserver(IObserver& observer) {
  for (const Entry& entry : _observers) {
    // An ended entry may have the same address if a new component reuses the memory of a destroyed
    // one; the new one must still be added.
    if (entry.observer == &observer && !entry.Ended()) return;
  }
  Entry entry{&observer, {}};
  if (auto* component = dynamic_cast<Object*>(&observer)) entry.component = Ref<Object>(component);
  _observers.push_back(entry);
}

void Observable::RemoveObserver(IObserver& observer) {
  const bool listed = std::any_of(_observers.begin(), _observers.end(),
                                  [&](const Entry& entry) { return entry.observer == &observer; });
  if (!listed) return;
  if (_commited) {
    Erase(&observer);
  } else {
    _removeObservers.push_back(&observer);
  }
}

void Observable::Notify() {
  _commited = false;
  // Uses an index and rereads the size, because an observer may add others, which can reallocate
  // the vector.
  for (std::size_t i = 0; i < _observers.size(); ++i) {
    if (!_observers[i].Ended()) _observers[i].observer->OnObjectChanged(*this);
  }
  for (const IObserver* observer : std::exchange(_removeObservers, {})) Erase(observer);
  std::erase_if(_observers, [](const Entry& entry) { return entry.Ended(); });
}

void Observable::CommitAndNotify() {
  Notify();
  // Has to follow Notify, which leaves the flag false; until it is true again, removals are only
  // queued.
  _commited = true;
}

void Observable::Erase(const IObserver* observer) {
  std::erase_if(_observers, [observer](const Entry& entry) { return entry.observer == observer; });
}

DomainObject::DomainObject() : _id(Random::Shared().Guid()) {}

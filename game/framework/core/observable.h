// Settings and other domain objects notify their observers of changes.
#pragma once

#include "engine/base/ref.h"

class Observable;

class IObserver {
 public:
  virtual ~IObserver() = default;
  virtual void OnObjectChanged(Observable& observable) = 0;
};

class Observable {
 public:
  virtual ~Observable() = default;
  void AddObserver(IObserver& observer);     // ignored if already added
  void RemoveObserver(IObserver& observer);  // during a notification, takes effect at its end
  void Commit() { _commited = true; }
  void Notify();  // includes observers added during the notification
  void CommitAndNotify();
  bool Commited() const { return _commited; }

 private:
  struct Entry {
    IObserver* observer;
    // Set if the observer is a component, because that may be destroyed without removing itself.
    std::optional<Ref<Object>> component;
    bool Ended() const { return component && !*component; }
  };
  void Erase(const IObserver* observer);

  std::vector<Entry> _observers;
  bool _commited = true;
  std::vector<const IObserver*> _removeObservers;
};

class DomainObject : public Observable {
 public:
  DomainObject();
  const std::string& Id() const { return _id; }
  void SetId(std::string id) { _id = std::move(id); }

 private:
  std::string _id;  // a new GUID for each object
};

// Settings and domain objects tell their observers about changes.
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
  void AddObserver(IObserver& observer);     // once, however often it is added
  void RemoveObserver(IObserver& observer);  // waits for the end of the pass while one runs
  void Commit() { _commited = true; }
  void Notify();  // observers added meanwhile are told in the same pass
  void CommitAndNotify();
  bool Commited() const { return _commited; }

 private:
  struct Entry {
    IObserver* observer;
    std::optional<Ref<Object>> component;  // an observer that is a component may end without leaving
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

/*
 * Checks when adding and removing observers takes effect, using watchers that append their names
 * to one shared record.
 */
#include "game/framework/core/observable.h"

#include "tests/support/world_test.h"

namespace {

struct Watcher : IObserver {
  Watcher(std::string name, std::string& record) : name(std::move(name)), record(&record) {}
  std::string name;
  std::string* record;
  // Optional; runs after the name is recorded, while the notification is still going on.
  std::function<void(Observable&)> then;
  void OnObjectChanged(Observable& observable) override {
    *record += name;
    if (then) then(observable);
  }
};

TEST(Observable, ObserversCanBeAddedAndRemovedDuringANotification) {
  std::string record;
  Watcher a("a", record), b("b", record), c("c", record);
  DomainObject settings;
  settings.AddObserver(a);
  // Adding the same observer twice counts once.
  settings.AddObserver(a);
  settings.AddObserver(b);
  // The added c is still called in the same round, giving "abc". The next round calls only b and
  // c.
  a.then = [&](Observable& changed) {
    changed.RemoveObserver(a);
    changed.AddObserver(c);
  };
  settings.CommitAndNotify();
  EXPECT_EQ(record, "abc");
  settings.CommitAndNotify();
  EXPECT_EQ(record, "abcbc");
}

TEST(Observable, ARemovalAfterNotifyTakesEffectAfterTheNextOne) {
  std::string record;
  Watcher a("a", record);
  DomainObject settings;
  settings.AddObserver(a);
  settings.Notify();
  settings.RemoveObserver(a);
  // The removed observer is called once more here, and no longer by the third Notify.
  settings.Notify();
  settings.Notify();
  EXPECT_EQ(record, "aa");
}

}

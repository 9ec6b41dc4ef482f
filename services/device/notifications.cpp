/*
 * Keeps scheduled notifications in a book that is saved as JSON, and announces them when they are
 * due. The first use of Opened reads the book and registers AnnounceDue and WriteBook, which do
 * the rest of the work. Changes only set isChanged; WriteBook saves them later.
 */
#include "services/device/notifications.h"

#include "engine/base/clock.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"

namespace {

using Notifications::Scheduled;

// The saved notifications.
struct Book {
  // Saved too, so that ids continue to count in the next run even when nothing is waiting.
  int lastId = 0;
  std::vector<Scheduled> waiting;
  FIELDS(Book, lastId, waiting)
};

std::function<void(const std::string& title, const std::string& text)> announcer;
bool refusesAll = false;
bool isChanged = false;

Files::Path BookFile() {
  return Files::PlayerFolder() / "notifications.json";
}

void Announce(const std::string& title, const std::string& text) {
  Log::Write("Notification: " + title + ": " + text);
  if (announcer) announcer(title, text);
}

// Declared early because of a circle: AnnounceDue needs Opened, which needs ReadBook, which
// registers AnnounceDue.
Book& Opened();

void AnnounceDue() {
  const DateTime now = Clock::Shared().Utc();
  // Announces while the list is being filtered, so the announcer must not call Schedule or Cancel.
  isChanged |= std::erase_if(Opened().waiting, [&](const Scheduled& one) {
                 if (one.at > now) return false;
                 Announce(one.title, one.text);
                 return true;
               }) > 0;
}

void WriteBook() {
  // Clears the mark while testing it, so an unchanged book isn't written again.
  if (std::exchange(isChanged, false)) Files::Write(BookFile(), JsonText(Opened()));
}

// Drops notifications that became due between two runs: the device is assumed to have shown them.
Book ReadBook() {
  Book book;
  if (const auto text = Files::Read(BookFile()))
    book = ReadJson<Book>(*text, "The notifications").value_or(Book());
  // Doesn't set isChanged: the file may still contain the dropped ones, but the next run drops
  // them again.
  std::erase_if(book.waiting, [](const Scheduled& one) { return one.at <= Clock::Shared().Utc(); });
  // Both registered functions call Opened, so they must not run before this function has returned
  // and the static book exists.
  Frame::At(Phase::Messages, AnnounceDue);
  Application::OnStoresDue.Add(WriteBook);
  return book;
}

Book& Opened() {
  static Book book = ReadBook();
  return book;
}

}

int Notifications::Schedule(double delay, const std::string& title, const std::string& text,
                            const NotificationLook&) {
  // Written this way to refuse NaN as well, which `delay < 0` would let through.
  if (refusesAll || !(delay >= 0)) return 0;
  Book& book = Opened();
  isChanged = true;
  // Counts up first, so ids begin at 1 and 0 can mean refused.
  const int id = ++book.lastId;
  if (delay == 0) {
    Announce(title, text);
  } else {
    book.waiting.push_back({id, Clock::Shared().Utc() + TimeSpan::FromSeconds(delay), title, text});
  }
  return id;
}

void Notifications::Cancel(int id) {
  // Uses |= because an unknown id must not clear the mark of an earlier unsaved change.
  isChanged |= std::erase_if(Opened().waiting, [&](const Scheduled& one) { return one.id == id; }) > 0;
}

// Refers to the live list, which Schedule, Cancel and AnnounceDue change; copy it before calling
// them in a loop.
const std::vector<Scheduled>& Notifications::Waiting() {
  return Opened().waiting;
}
void Notifications::SetAnnouncer(std::function<void(const std::string&, const std::string&)> newAnnouncer) {
  announcer = std::move(newAnnouncer);
}
void Notifications::RefuseAll(bool refuse) {
  refusesAll = refuse;
}

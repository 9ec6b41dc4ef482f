/*
 * Shows the game's questions as panels, and passes addresses, notifications and copied texts on to
 * the desktop. A panel's callback receives the number of the pressed button, which the functions
 * here translate into an answer or an action. OpenAddress checks and logs an address before the
 * opener gets it; OpenOnDesktop is such an opener and relies on that check. Programs are started
 * by StartProgram, whose failures come back as a callback.
 */
#include "services/device/dialogs.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/time/main_thread.h"
#include "services/panels/panel.h"

namespace {

std::function<void(const std::string&)> opener;
std::string clipboard;

// Compares the part up to the colon, in lower case: "MAILTO:someone" gives "mailto:". Without a
// colon, find returns npos, and adding 1 wraps it to 0, so the start is empty and the address is
// refused.
bool MayBeOpened(const std::string& address) {
  const std::string start = ToLower(address.substr(0, address.find(':') + 1));
  return start == "http:" || start == "https:" || start == "mailto:" || start == "market:";
}

// Notifications may interpret escapes first, and then markup, so this escapes both.
std::string AsPlainText(const std::string& text) {
  // The ampersand must be replaced before the less-than sign. Otherwise the ampersand in that
  // sign's escape would be escaped again.
  return Replace(Replace(Replace(text, "\\", "\\\\"), "&", "&amp;"), "<", "&lt;");
}

// Doesn't wait for the program to end. If it doesn't exist or reports a failure, `failed` runs on the main
// thread.
void StartProgram(std::vector<std::string> words, std::function<void()> failed) {
  // The pointers lead into `words`, which therefore must not change until the program has started.
  // The null marks the end of the list.
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t child = 0;
  // If the start itself fails, `failed` runs right here, so this must be called on the main thread
  // to keep the promise above.
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return failed();
  // A thread of its own waits, so that frames continue. Without waitpid, each ended program would
  // remain as a zombie process.
  std::thread([child, failed = std::move(failed)] {
    int status = 0;
    waitpid(child, &status, 0);
    // The status is also nonzero if a signal ended the program.
    if (status != 0) MainThread::Post(failed);
  }).detach();
}

}

void Device::ShowMessage(const std::string& title, const std::string& text, const std::string& button,
                         std::function<void()> then) {
  Panel::Show({title, text, {button}}, [then = std::move(then)](int, const std::string&) {
    if (then) then();
  });
}

void Device::AskForRating(const RateTexts& texts, const std::string& storeLink,
                          std::function<void(RateAnswer)> then) {
  // The order of the buttons must match RateAnswer, because the button's number is cast to it: 0
  // is Rated, 1 Remind, 2 Declined.
  const PanelContent content{texts.title, texts.message, {texts.rate, texts.remind, texts.decline}};
  Panel::Show(content, [storeLink, then = std::move(then)](int button, const std::string&) {
    const auto answer = static_cast<RateAnswer>(button);
    // The caller still gets Rated if the link is refused.
    if (answer == RateAnswer::Rated) OpenAddress(storeLink);
    if (then) then(answer);
  });
}

bool Device::OpenAddress(const std::string& address) {
  if (!MayBeOpened(address)) {
    Log::Warning("An address wasn't opened: only web, mail and store addresses are allowed");
    return false;
  }
  Log::Write("Open " + address.substr(0, address.find('?')));  // the rest may contain the player's own text
  if (opener) opener(address);
  // True means that the address was allowed, even if no opener is set or the opener fails later.
  return true;
}
void Device::SetOpener(std::function<void(const std::string&)> newOpener) {
  opener = std::move(newOpener);
}

// On some desktops, xdg-open waits until the player closes the browser. If the browser fails after hours, it
// has shown the address.
void Device::OpenOnDesktop(const std::string& address) {
  constexpr double kOpensWithin = 30;  // seconds
  // If the start is at second 100, a failure at 105 shows the message, and one at 131 is ignored.
  const double latest = Clock::Shared().RealSeconds() + kOpensWithin;
  StartProgram({"xdg-open", address}, [address, latest] {
    if (Clock::Shared().RealSeconds() > latest) return;
    constexpr std::string_view kMail = "mailto:";
    // Shows a mail address without its scheme and query: in "mailto:NAME?subject=Hi", start is 7
    // and the question mark is at 11, which leaves 4 characters. Without a question mark, npos
    // minus start is still longer than the text, so substr takes all the rest.
    const std::size_t start = address.starts_with(kMail) ? kMail.size() : 0;
    ShowMessage(Panel::Say("This link can't be opened here"),
                address.substr(start, address.find('?') - start));
  });
}

void Device::NotifyOnDesktop(const std::string& title, const std::string& text) {
  // After "--", a title that begins with a dash isn't taken for an option. Failures are ignored.
  StartProgram({"notify-send", "--", title, AsPlainText(text)}, [] {});
}

void Device::Share(const std::string& subject, const std::string& text, const std::filesystem::path& file) {
  const std::string whole = file.empty() ? text : text + "\n" + file.string();
  Panel::Show({subject, whole, {Panel::Say("Copy"), Panel::Say("Close")}},
              [text](int button, const std::string&) {
                if (button == 0) SetClipboard(text);  // without the path, which is useless on other devices
              });
}

std::string Device::Clipboard() {
  return clipboard;
}
// The text is kept here as well, so Clipboard also works when whenCopied isn't set.
void Device::SetClipboard(const std::string& text) {
  clipboard = text;
  if (whenCopied) whenCopied(text);
}
std::function<void(const std::string&)> Device::whenCopied;

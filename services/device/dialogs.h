// The device's own dialogs, and what it opens, shares and copies for the game.
#pragma once

#include <filesystem>

enum class RateAnswer { Rated, Remind, Declined };

namespace Device {

void ShowMessage(const std::string& title, const std::string& text, const std::string& button = "OK",
                 std::function<void()> then = {});

struct RateTexts {
  std::string title, message, rate, remind, decline;
};
void AskForRating(const RateTexts& texts, const std::string& storeLink,
                  std::function<void(RateAnswer)> then);  // "rate" opens the link

// Web, mail and store addresses alone; any other is refused with a warning and false.
bool OpenAddress(const std::string& address);
// What opens them. None at first: they are only logged. The program hands in OpenOnDesktop.
void SetOpener(std::function<void(const std::string& address)> opener);
void OpenOnDesktop(const std::string& address);
void NotifyOnDesktop(const std::string& title, const std::string& text);  // where it has notify-send

void Share(const std::string& subject, const std::string& text, const std::filesystem::path& file = {});

std::string Clipboard();
void SetClipboard(const std::string& text);
extern std::function<void(const std::string& text)> whenCopied;  // the window passes it on to the desktop

}

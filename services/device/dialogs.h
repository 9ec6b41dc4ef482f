// The device's own dialogs. Also opens addresses, and shares and copies texts for the game.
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
                  std::function<void(RateAnswer)> then);  // Rated also opens the link

// Opens only web, mail and store addresses. Refuses all others with a warning, and returns false.
bool OpenAddress(const std::string& address);
// Sets the function that opens addresses. Without one, they are only logged. The program sets OpenOnDesktop.
void SetOpener(std::function<void(const std::string& address)> opener);
void OpenOnDesktop(const std::string& address);
void NotifyOnDesktop(const std::string& title, const std::string& text);  // if notify-send is installed

void Share(const std::string& subject, const std::string& text, const std::filesystem::path& file = {});

std::string Clipboard();
void SetClipboard(const std::string& text);
// Set by the window, to copy the text to the desktop.
extern std::function<void(const std::string& text)> whenCopied;

}

// What the project's programs share: their switches, and ending when asked to.
#pragma once

#include <filesystem>
#include <functional>
#include <span>
#include <string>

struct Switch {
  std::string name;                              // "--port"; its value follows
  std::function<bool(const std::string&)> take;  // false when the value makes no sense
  bool alone = false;                            // has no value
  std::string needs = "a value that makes sense";
};

Switch CupSwitch(int& minutes);  // "--cup", in both programs

// False, with a message, when the arguments make no sense. "--help" prints the usage and ends the program.
bool ReadSwitches(std::span<char*> arguments, const std::vector<Switch>& switches, const char* usage);

// Where a program of this name keeps its data when nobody says otherwise.
std::filesystem::path DefaultFolder(const std::string& program);

void EndOnSignals();
bool AskedToEnd();

// Shared by the project's programs: command-line options, and ending on signals.
#pragma once

#include <filesystem>
#include <functional>
#include <span>
#include <string>

struct Switch {
  std::string name;                              // "--port"; its value follows
  std::function<bool(const std::string&)> take;  // returns false if the value is invalid
  bool alone = false;                            // takes no value
  std::string needs = "a valid value";
};

Switch CupSwitch(int& minutes);  // "--cup", in both programs

// Returns false, with a message, if the arguments are invalid. "--help" prints the usage and ends the
// program.
bool ReadSwitches(std::span<char*> arguments, const std::vector<Switch>& switches, const char* usage);

// Where a program of this name keeps its data by default.
std::filesystem::path DefaultFolder(const std::string& program);

void EndOnSignals();
bool AskedToEnd();

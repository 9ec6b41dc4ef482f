// The lines that were typed into the console, for the keys up and down.
#pragma once

class ConsoleHistory {
 public:
  void Add(std::string item);
  std::string Fetch(const std::string& cur, bool next);  // next: further back

 private:
  std::vector<std::string> history;
  int index = 0;  // 0: not browsing; else so many steps back from the end, negative
  std::string current;
};

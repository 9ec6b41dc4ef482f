// The lines typed into the console, which the up and down keys recall.
#pragma once

class ConsoleHistory {
 public:
  void Add(std::string item);
  std::string Fetch(const std::string& cur, bool next);  // next: towards older lines

 private:
  std::vector<std::string> history;
  int index = 0;  // 0 while typing a new line; else negative, counted from the end of the history
  std::string current;
};

// Writes the console's messages to files in its own thread, so that frames never wait for the disk.
#pragma once

#include <condition_variable>
#include <fstream>
#include <thread>

class ConsoleLogWriter {
 public:
  static constexpr int maxLinesForAsyncRecord = 5000;  // then a new file begins

  ~ConsoleLogWriter() { Stop(); }
  void Start();
  void Stop();  // drops messages that aren't written yet
  bool IsWriting() const { return thread_.joinable(); }
  void Add(std::string line);
  void SwitchFileWhenFull();  // call this in each frame

 private:
  void CreateNewLogFile();
  void Run();
  bool WriteBatch();  // false after Stop was called

  std::thread thread_;
  std::mutex mutex_;  // guards all members below
  std::condition_variable wake_;
  std::deque<std::string> lines_;
  std::ofstream file_;
  int written_ = 0;
  bool stopping_ = false;
};

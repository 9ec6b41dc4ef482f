// Writes the console's lines into files, on a thread of its own, so that a frame never waits for the disk.
#pragma once

#include <condition_variable>
#include <fstream>
#include <thread>

class ConsoleLogWriter {
 public:
  static constexpr int maxLinesForAsyncRecord = 5000;  // then a new file begins

  ~ConsoleLogWriter() { Stop(); }
  void Start();
  void Stop();  // lines that still wait are dropped
  bool IsWriting() const { return thread_.joinable(); }
  void Add(std::string line);
  void SwitchFileWhenFull();  // once a frame

 private:
  void CreateNewLogFile();
  void Run();
  bool WriteBatch();  // false once it was told to stop

  std::thread thread_;
  std::mutex lock_;  // guards all below
  std::condition_variable wake_;
  std::deque<std::string> lines_;
  std::ofstream file_;
  int written_ = 0;
  bool stopping_ = false;
};

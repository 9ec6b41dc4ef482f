// Reserves a folder for one program.
#pragma once

#include <filesystem>

class FolderLock {
 public:
  // Throws std::runtime_error if another program has reserved it. The lock ends with the program, even after
  // a crash.
  explicit FolderLock(const std::filesystem::path& folder);
  FolderLock(const FolderLock&) = delete;
  ~FolderLock();

 private:
  int file_;
};

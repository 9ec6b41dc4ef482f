// Keeps a folder for one program.
#pragma once

#include <filesystem>

class FolderLock {
 public:
  // Throws std::runtime_error when another one has it. The lock ends with the program, however that ends.
  explicit FolderLock(const std::filesystem::path& folder);
  FolderLock(const FolderLock&) = delete;
  ~FolderLock();

 private:
  int file_;
};

#include "engine/storage/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

// If the file system doesn't support locks, any number of programs can use the folder.
FolderLock::FolderLock(const std::filesystem::path& folder)
    : file_(open((folder / "in-use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
  if (file_ < 0 || flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(file_);
  throw std::runtime_error("Another program already uses the folder " + folder.string());
}

FolderLock::~FolderLock() {
  if (file_ >= 0) close(file_);
}

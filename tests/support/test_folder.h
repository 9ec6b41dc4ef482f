// A temporary folder for one test. Its name is random, because process numbers are reused: a test that was
// killed would leave its files to a later one.
#pragma once

#include "engine/base/random.h"
#include "engine/storage/files.h"

struct TestFolder {
  TestFolder() { Files::MakeFolder(path); }
  TestFolder(const TestFolder&) = delete;
  ~TestFolder() {
    std::error_code isInUse;
    std::filesystem::remove_all(path, isInUse);
  }
  Files::Path operator/(const Files::Path& name) const { return path / name; }

  const Files::Path path = std::filesystem::temp_directory_path() / ("rookfall-" + Random().Guid());
};

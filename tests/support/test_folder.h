// A folder of one test, which goes with it. Its name never comes again, as process numbers do: a test that
// was killed leaves its files to whoever has its number next.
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

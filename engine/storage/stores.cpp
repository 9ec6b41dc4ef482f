/*
 * Holds the settings, the secrets and their key, and ties them to one player folder. Opening
 * closes what was open before, sets the folders and has Write called through
 * Application::OnStoresDue.
 */
#include "engine/storage/stores.h"

#include "engine/base/log.h"
#include "engine/scene/application.h"
#include "engine/storage/crypto.h"
#include "engine/storage/files.h"
#include "engine/storage/stores_parts.h"

namespace Stores {

StoredValues settings, secrets;
SealingKey sealingKey;

namespace {

// A temporary player folder, which is deleted after use.
struct TemporaryFolder {
  std::filesystem::path path;
  TemporaryFolder() : path(std::filesystem::temp_directory_path() / ("rookfall-" + Crypto::RandomToken())) {}
  ~TemporaryFolder() {
    // With an error code, a failed deletion doesn't throw out of the destructor.
    std::error_code error;
    std::filesystem::remove_all(path, error);
  }
};

// If the file is locked or unreadable, the player loses the stored values, but can still play.
StoredValues OpenValues(const std::filesystem::path& file) {
  try {
    return StoredValues(file);
  } catch (const DatabaseError& error) {
    Log::Warning(error.what());
    return StoredValues();
  }
}

void WriteEachFrame() {
  // Removed first, so that opening again doesn't register Write twice.
  Application::OnStoresDue.Remove(&Write);
  Application::OnStoresDue.Add(&Write);
}

}

bool Open(const std::filesystem::path& playerFolder) {
  Close();
  Files::MakeFolder(playerFolder);
  Files::SetFolders(playerFolder, playerFolder / "cache");
  settings = OpenValues(playerFolder / "settings.db");
  secrets = OpenValues(playerFolder / "secrets.db");
  sealingKey.file = playerFolder / "secrets.key";
  WriteEachFrame();
  return settings.OnFile() && secrets.OnFile();
}

void OpenInMemory() {
  // Static, so it lasts until the program ends. A further call deletes the previous folder and
  // makes a new path, after Close has written to the old one.
  static std::optional<TemporaryFolder> folder;
  Close();
  folder.emplace();
  Files::SetFolders(folder->path, folder->path / "cache");
  WriteEachFrame();
}

void Write() {
  settings.Write();
  secrets.Write();
}

void KeepCopy() {
  settings.KeepCopy();
  secrets.KeepCopy();
}

void Close() {
  // Must come first, because the assignments below discard unwritten changes.
  Write();
  settings = StoredValues();
  secrets = StoredValues();
  sealingKey = {};
}

}

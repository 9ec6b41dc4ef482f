/*
 * Works with error codes, so that a failure usually comes back as false or an empty optional.
 * Functions that change something pass their code to Report(), which logs it and turns it into the
 * result. Write() fills a temporary file and renames it over the target, after clearing the folder
 * of old leftovers. The folder paths are globals without a lock, so SetFolders() must finish
 * before other threads ask for them.
 */
#include "engine/storage/files.h"

#include <fstream>
#include <mutex>
#include <set>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/storage/crypto.h"

namespace Files {

namespace {

constexpr std::string_view kUnfinished = ".new-";  // followed by eight digits
constexpr std::size_t kUnfinishedEnd = kUnfinished.size() + 8;

Path playerFolder = ".", cacheFolder = ".";

bool Report(const std::error_code& error, std::string_view doing, const Path& path) {
  if (error) Log::Warning(Format("Can't {0} {1}: {2}", doing, path.string(), error.message()));
  return !error;
}

// The program is somewhere below the folder that contains the content folder.
Path FindContent() {
  std::error_code error;
  // Climbs one folder per round: for /a/b/game, it tries /a/b/content, /a/content and /content.
  // The root has no relative part, and neither has the empty path after a failed read_symlink(),
  // so the loop ends.
  for (Path at = std::filesystem::read_symlink("/proc/self/exe", error); at.has_relative_path();) {
    at = at.parent_path();
    if (std::filesystem::is_directory(at / "content", error)) return at / "content";
  }
  return "content";
}

}

Path PlayerFolder() {
  return playerFolder;
}
Path CacheFolder() {
  return cacheFolder;
}
Path ContentFolder() {
  static const Path folder = FindContent();
  return folder;
}
void SetFolders(const Path& player, const Path& cache) {
  playerFolder = player, cacheFolder = cache;
}

bool Exists(const Path& path) {
  std::error_code error;
  return std::filesystem::exists(path, error);
}

std::optional<std::string> Read(const Path& path) {
  std::error_code error;
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  // Linux lets a stream open a folder, but tellg() then gives no usable size.
  if (!file || !std::filesystem::is_regular_file(path, error)) return std::nullopt;
  // Take the size from the open file, because another file may replace it in the meantime.
  std::string bytes(static_cast<std::size_t>(file.tellg()), '\0');
  file.seekg(0).read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  bytes.resize(static_cast<std::size_t>(file.gcount()));
  return bytes;
}

// Removes unfinished files of processes that were killed while writing. Does this once for each folder.
static void RemoveUnfinished(const Path& folder) {
  // A younger file may belong to another process that is still writing it.
  constexpr auto kAbandoned = std::chrono::minutes(1);
  static std::mutex mutex;
  static std::set<Path> clean;
  const std::lock_guard lock(mutex);
  if (!clean.insert(folder).second) return;
  std::error_code error;
  const auto latest = std::filesystem::file_time_type::clock::now() - kAbandoned;
  for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
    const std::string name = entry.path().filename().string();
    // In "a.json.new-0123abcd", with 19 characters, the mark is at 6 = 19 - 13. The length is
    // tested first because 12 - 13 would wrap around to npos, which rfind() also returns if there
    // is no mark.
    const bool isUnfinished =
        name.size() > kUnfinishedEnd && name.rfind(kUnfinished) == name.size() - kUnfinishedEnd;
    if (isUnfinished && entry.last_write_time(error) < latest) std::filesystem::remove(entry.path(), error);
  }
}

bool Write(const Path& path, std::string_view bytes) {
  if (path.has_parent_path() && !MakeFolder(path.parent_path())) return false;
  RemoveUnfinished(path.has_parent_path() ? path.parent_path() : Path("."));
  const Path fresh = path.string() + std::string(kUnfinished) + Crypto::ToHex(Crypto::RandomBytes(4));
  // Otherwise, an older error could be reported if the stream fails without setting one.
  errno = 0;
  std::ofstream file(fresh, std::ios::binary);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  // Writes out what is still buffered, so a full disk may only show here, before the rename.
  file.close();
  std::error_code error, none;
  if (!file) error.assign(errno ? errno : EIO, std::generic_category());
  if (!error) std::filesystem::rename(fresh, path, error);
  if (error) std::filesystem::remove(fresh, none);
  return Report(error, "write", path);
}

// To remove(), a missing file is no error, so this returns true for it.
bool Delete(const Path& path) {
  std::error_code error;
  std::filesystem::remove(path, error);
  return Report(error, "delete", path);
}

bool Rename(const Path& from, const Path& to) {
  std::error_code error;
  std::filesystem::rename(from, to, error);
  return Report(error, "rename", from);
}

bool MakeFolder(const Path& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  return Report(error, "make the folder", path);
}

std::string PlainName(std::string_view text) {
  // Characters; a file name can have 255 bytes, and callers append to it.
  constexpr std::size_t kLongest = 50;
  std::u32string name = ToCodePoints(text).substr(0, kLongest);
  for (char32_t& c : name) {
    if (c < U' ' || c == 0x7f || std::u32string_view(U"/\\:*?\"<>|").find(c) != std::u32string_view::npos)
      c = U'_';
  }
  // "../a" has become ".._a" above, and becomes "_.._a" here. An empty text becomes "_".
  if (name.empty() || name.front() == U'.') name.insert(0, 1, U'_');
  return FromCodePoints(name);
}

Path FreeName(const Path& path, const std::string& mark) {
  Path name;
  int number = 0;
  do {
    name = path.string() + mark + std::to_string(++number);
  } while (Exists(name));
  return name;
}

Path SetAside(const Path& path) {
  const Path aside = FreeName(path, ".damaged-");
  Log::Warning(Format("{0} is damaged. It is kept as {1}.", path.string(), aside.filename().string()));
  Rename(path, aside);
  return aside;
}

}

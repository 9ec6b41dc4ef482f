/*
 * Stores files either as they are or scrambled, which means reversed and XORed with one key byte.
 * Nothing else marks a scrambled file: ReadBytes looks at the first stored byte and undoes
 * whatever that byte indicates, so callers don't say how a file was saved. The string versions add
 * a conversion to ASCII on top of the byte versions.
 */
#include "game/framework/platform/io_system.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/storage/files.h"

namespace {

// Above 0x7F, so that a scrambled file never starts like plain text.
constexpr unsigned char kKey = 0xA7;

// Scrambled files are stored backwards: their first byte is the last one of a JSON object or list.
bool IsEncrypted(unsigned char first) {
  // With this key, a final } (0x7D) is stored as 0xDA and a final ] (0x5D) as 0xFA. Data saved
  // with isNeedCrypt must end in one of the two to be recognised when it is read.
  return first == ('}' ^ kKey) || first == (']' ^ kKey);
}
bool IsReverse(unsigned char first) {
  // A plain } in front means reversed but not XORed, as no JSON text begins with it.
  return first == '}' || IsEncrypted(first);
}

std::string Reversed(std::string_view bytes, bool needXor) {
  // Applying this twice with the same needXor restores the input, so saving and reading share it.
  // For example, {} becomes the bytes 0xDA 0xDC and then {} again.
  std::string result(bytes.rbegin(), bytes.rend());
  if (needXor) {
    for (char& byte : result) byte = static_cast<char>(static_cast<unsigned char>(byte) ^ kKey);
  }
  return result;
}

std::string ToAscii(std::string_view text) {
  std::string ascii;
  // Works on code points, not bytes, so a two-byte UTF-8 character becomes one question mark.
  for (const char32_t c : ToCodePoints(text)) ascii += c < 0x80 ? static_cast<char>(c) : '?';
  return ascii;
}

IOSystem::Path FullFileName(const IOSystem::Path& path, const std::string& fileName) {
  // Appending an empty name would add a trailing separator, so the path alone is then taken as the
  // file.
  return fileName.empty() ? path : path / fileName;
}

}

bool IOSystem::IsFileExist(const Path& path, const std::string& fileName) {
  return Files::Exists(FullFileName(path, fileName));
}

// Replaces the old file only when the new one is complete.
void IOSystem::SaveBytes(const Path& path, const std::string& fileName, std::string_view data, bool,
                         bool isNeedCrypt) {
  const std::string content = isNeedCrypt ? Reversed(data, true) : std::string(data);
  if (!Files::Write(FullFileName(path, fileName), content))
    Log::Error("IOSystem::SaveToFile Exception " + fileName);
}

void IOSystem::SaveStrings(const Path& path, const std::string& fileName, std::string_view stringToSave,
                           bool replaceIfExist, bool isNeedCrypt) {
  SaveBytes(path, fileName, ToAscii(stringToSave), replaceIfExist, isNeedCrypt);
}

std::optional<std::string> IOSystem::ReadBytes(const Path& path, const std::string& fileName) {
  // A file that doesn't exist is a normal case and isn't logged, unlike one that can't be read.
  if (!IsFileExist(path, fileName)) return {};
  const auto content = Files::Read(FullFileName(path, fileName));
  if (!content) {
    Log::Error("IOSystem::ReadFile(string path, string fileName) Exception " + fileName);
    return {};
  }
  // An empty file gives an empty string, not a missing result. front() below needs at least one
  // byte.
  if (content->empty()) return content;
  const auto first = static_cast<unsigned char>(content->front());
  return IsReverse(first) ? Reversed(*content, IsEncrypted(first)) : *content;
}

std::optional<std::string> IOSystem::ReadStrings(const Path& path, const std::string& fileName) {
  auto bytes = ReadBytes(path, fileName);
  if (bytes) {
    std::replace_if(
        bytes->begin(), bytes->end(), [](char c) { return static_cast<unsigned char>(c) > 0x7F; }, '?');
  }
  return bytes;
}

void IOSystem::RenameFile(const Path& path, const std::string& fileName, const std::string& newFileName) {
  if (!Files::Rename(path / fileName, path / newFileName))
    Log::Error("IOSystem::RenameFile Exception " + fileName);
}

void IOSystem::RemoveFile(const Path& path, const std::string& fileName) {
  Log::Write("FileName: " + (path / fileName).string());
  if (!Files::Delete(path / fileName)) Log::Error("IOSystem::RemoveFile Exception " + fileName);
}

void IOSystem::CreateDirectory(const Path& path) {
  // Also creates missing parent directories; one that already exists is no error.
  std::filesystem::create_directories(path);
}
bool IOSystem::DirectoryExist(const Path& path) {
  return std::filesystem::is_directory(path);
}

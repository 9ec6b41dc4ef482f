// Reads and writes whole files, plain or scrambled. Errors are logged; a failed read returns nothing.
#pragma once

#include <filesystem>

class IOSystem {
 public:
  using Path = std::filesystem::path;

  static bool IsFileExist(const Path& path, const std::string& fileName);
  static void SaveBytes(const Path& path, const std::string& fileName, std::string_view data,
                        bool replaceIfExist, bool isNeedCrypt);
  // Saves the text as 7-bit ASCII: any other character becomes "?".
  static void SaveStrings(const Path& path, const std::string& fileName, std::string_view stringToSave,
                          bool replaceIfExist, bool isNeedCrypt);
  static std::optional<std::string> ReadBytes(const Path& path, const std::string& fileName);
  static std::optional<std::string> ReadStrings(const Path& path, const std::string& fileName);
  static void RenameFile(const Path& path, const std::string& fileName, const std::string& newFileName);
  static void RemoveFile(const Path& path, const std::string& fileName);
  static void CreateDirectory(const Path& path);
  static bool DirectoryExist(const Path& path);
};

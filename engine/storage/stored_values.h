// Values by key. They are kept in memory and, if a file is given, also in a database.
#pragma once

#include "engine/storage/database.h"

class StoredValues {
 public:
  using Value = std::variant<std::int64_t, double, std::string>;

  StoredValues() = default;  // only in memory
  explicit StoredValues(const std::filesystem::path& file);
  bool OnFile() const { return data_ != nullptr; }

  const Value* Find(const std::string& key) const;
  template <class T>
  const T* FindAs(const std::string& key) const {
    const Value* value = Find(key);
    return value ? std::get_if<T>(value) : nullptr;
  }
  void Set(const std::string& key, Value value);
  void Delete(const std::string& key);
  void DeleteAll();

  // Writes all changes since the last call, in one transaction.
  void Write();
  void KeepCopy();  // see Database::KeepCopy

 private:
  std::unordered_map<std::string, Value> values_;
  std::unordered_set<std::string> changed_;
  bool due_ = false;
  std::unique_ptr<Database> data_;
};

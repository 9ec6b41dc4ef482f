/*
 * Loads the whole table into memory when it opens and answers all lookups from there. Changes only
 * mark their keys, and Write brings the rows of these keys up to date.
 */
#include "engine/storage/stored_values.h"

#include "engine/base/log.h"

StoredValues::StoredValues(const std::filesystem::path& file) : data_(std::make_unique<Database>(file)) {
  // The value column has no type, so SQLite keeps whole numbers, fractions and texts as they were
  // given.
  data_->Script("CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
  auto rows = data_->Read("SELECT key, value FROM stored");
  while (rows.Next()) {
    const auto value = rows.Any(1);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) values_[rows.Text(0)] = *whole;
    if (const auto* number = std::get_if<double>(&value)) values_[rows.Text(0)] = *number;
    if (const auto* text = std::get_if<std::string_view>(&value)) values_[rows.Text(0)] = std::string(*text);
  }
}

const StoredValues::Value* StoredValues::Find(const std::string& key) const {
  const auto found = values_.find(key);
  return found == values_.end() ? nullptr : &found->second;
}

void StoredValues::Set(const std::string& key, Value value) {
  const auto [place, isNew] = values_.try_emplace(key);
  // A new key counts as changed whatever its value: try_emplace fills in the whole number 0, so
  // storing 0 would otherwise look like no change.
  if (!isNew && place->second == value) return;
  place->second = std::move(value);
  changed_.insert(key);
  due_ = true;
}

void StoredValues::Delete(const std::string& key) {
  if (values_.erase(key) == 0) return;
  changed_.insert(key);
  due_ = true;
}

void StoredValues::DeleteAll() {
  // The keys must be noted before the map is cleared, or Write wouldn't know which rows to delete.
  for (const auto& [key, value] : values_) changed_.insert(key);
  values_.clear();
  due_ = true;
}

void StoredValues::KeepCopy() {
  if (data_) data_->KeepCopy();
}

void StoredValues::Write() {
  if (!due_ || !data_) return;
  due_ = false;  // if it fails, try again after the next change, not in every frame
  try {
    Database::Transaction change(*data_);
    for (const std::string& key : changed_) {
      // A changed key that is no longer in memory was deleted.
      if (const Value* value = Find(key)) {
        std::visit([&](const auto& v) { data_->Run("REPLACE INTO stored VALUES (?, ?)", key, v); }, *value);
      } else {
        data_->Run("DELETE FROM stored WHERE key = ?", key);
      }
    }
    change.Commit();
    // Only after the commit: if that fails, the keys remain for the next attempt.
    changed_.clear();
  } catch (const DatabaseError& error) {
    Log::Warning(error.what());
  }
}

// The rows or tiles of a list, one for each record.
//
//   rows.Fit(friends, [](FriendItem& row, const FriendInfo& one) { row.UpdateView(one); });
#pragma once

#include "engine/scene/template.h"

template <class Item>
class Rows {
 public:
  std::shared_ptr<Template> row;  // must have an Item component
  Ref<SceneObject> content;       // parent of the rows
  Ref<SceneObject> empty;         // shown while there are no rows; may be null

  // Shows one row for each record. Reuses existing rows, so that the list keeps its scroll position and
  // doesn't flicker. New rows are filled before they become active.
  template <class Records, class Fill>
  void Fit(const Records& records, Fill fill) {
    std::erase(items_, nullptr);
    std::size_t count = 0;
    for (const auto& record : records) {
      if (count == items_.size()) {
        const auto fillNew = [&](SceneObject& made) { fill(*made.Get<Item>(), record); };
        items_.emplace_back(Instantiate(*row, content.Get(), fillNew).template Get<Item>());
      } else {
        fill(*items_[count], record);
        items_[count]->Owner().SetActive(true);
      }
      ++count;
    }
    for (std::size_t i = count; i < items_.size(); ++i) items_[i]->Owner().SetActive(false);
    items_shown_ = count;
    if (empty) empty->SetActive(count == 0);
  }
  std::span<const Ref<Item>> Shown() const { return std::span(items_).first(items_shown_); }

 private:
  std::vector<Ref<Item>> items_;
  std::size_t items_shown_ = 0;
};

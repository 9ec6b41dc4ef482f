// A list whose items can be added and removed while Each is running, even by the item being visited.
#pragma once

template <class T>
class LiveList {
 public:
  void Add(T& item) { items_.push_back(&item); }
  void Remove(T& item) {
    // Newer items are removed most often, so search from the end.
    const auto found = std::find(items_.rbegin(), items_.rend(), &item);
    if (found == items_.rend()) return;
    if (walks_ == 0) {
      items_.erase(std::next(found).base());
    } else {
      *found = nullptr, gaps_ = true;
    }
  }

  // Visits items in the order they were added. Skips those added during the loop.
  template <class F>
  void Each(F&& use) {
    const Walk walk(*this);
    const std::size_t count = items_.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (items_[i]) use(*items_[i]);
    }
  }

 private:
  struct Walk {
    explicit Walk(LiveList& list) : list(list) { ++list.walks_; }
    ~Walk() {
      if (--list.walks_ > 0 || !list.gaps_) return;
      std::erase(list.items_, nullptr);
      list.gaps_ = false;
    }
    LiveList& list;
  };
  std::vector<T*> items_;
  int walks_ = 0;
  bool gaps_ = false;
};

// A map that keeps the order of insertion, even if a value is replaced.
#pragma once

template <class K, class V>
class OrderedMap {
 public:
  using value_type = std::pair<K, V>;
  using Items = std::vector<value_type>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> items) {
    for (const auto& [key, value] : items) Set(key, value);
  }

  // Null if absent. The pointer is valid until the map changes.
  template <class Key>
  V* Find(const Key& key) {
    const auto index = IndexOf(key);
    return index == items_.size() ? nullptr : &items_[index].second;
  }
  template <class Key>
  const V* Find(const Key& key) const {
    return const_cast<OrderedMap*>(this)->Find(key);
  }
  template <class Key>
  V Get(const Key& key, V otherwise = {}) const {
    const V* found = Find(key);
    return found ? *found : otherwise;
  }
  template <class Key>
  bool Contains(const Key& key) const {
    return Find(key) != nullptr;
  }
  V& Set(const K& key, V value) { return (*this)[key] = std::move(value); }
  V& operator[](const K& key) {  // adds the key if it is missing
    if (V* found = Find(key)) return *found;
    if (!index_.empty() || items_.size() >= kIndexedFrom) IndexNew(key);
    return items_.emplace_back(key, V{}).second;
  }
  template <class Key>
  bool Erase(const Key& key) {
    const auto index = IndexOf(key);
    if (index == items_.size()) return false;
    items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(index));
    index_.clear();
    if (items_.size() >= kIndexedFrom) IndexAll();
    return true;
  }
  void Clear() { items_.clear(), index_.clear(); }

  bool Empty() const { return items_.empty(); }
  std::size_t Size() const { return items_.size(); }
  auto begin() { return items_.begin(); }
  auto end() { return items_.end(); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  bool operator==(const OrderedMap& other) const { return items_ == other.items_; }

 private:
  // Small maps are searched linearly; larger ones also have an index.
  static constexpr std::size_t kIndexedFrom = 24;

  static const K& KeyOf(const K& key) { return key; }  // avoids a copy: pages look up values in every frame
  template <class Key>
  static K KeyOf(const Key& key) {
    return K(key);
  }
  template <class Key>
  std::size_t IndexOf(const Key& key) const {
    if (!index_.empty()) {
      const auto found = index_.find(KeyOf(key));
      return found == index_.end() ? items_.size() : found->second;
    }
    std::size_t index = 0;
    while (index < items_.size() && !(items_[index].first == key)) ++index;
    return index;
  }
  void IndexAll() {
    for (std::size_t i = 0; i < items_.size(); ++i) index_[items_[i].first] = i;
  }
  void IndexNew(const K& key) {
    if (index_.empty()) IndexAll();
    index_[key] = items_.size();
  }
  Items items_;
  std::unordered_map<K, std::size_t> index_;
};

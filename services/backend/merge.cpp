#include "services/backend/merge.h"

namespace {

const Json kAbsent;

// The members of an object, indexed by name. Json itself searches them one after another.
class Members {
 public:
  explicit Members(const Json& object) {
    if (!object.is_object()) return;
    for (const auto& [name, value] : object.get_ref<const Json::object_t&>()) places_.emplace(name, &value);
  }
  const Json* Find(std::string_view name) const {  // null if it is missing
    const auto found = places_.find(name);
    return found == places_.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<std::string_view, const Json*> places_;
};

// What an integer means. If two writers have changed it, both changes are added to a count, the higher level
// is kept, and the latest choice wins.
enum class NumberKind { Count, Level, Choice };

NumberKind KindOfNumber(std::string_view name) {
  if (name == "UpgradeLevel" || name == "CurrentLevel") return NumberKind::Level;
  if (name == "GunID" || name == "CurrentLoadout" || name == "careerLoadout") return NumberKind::Choice;
  return NumberKind::Count;
}

const Json& ValueOf(const Json* member) {
  return member ? *member : kAbsent;
}

Json Merge(const Json& held, const Json& stored, const Json& written, NumberKind kind);

Json MergeObjects(const Json& heldObject, const Json& storedObject, const Json& writtenObject) {
  const Members held(heldObject), stored(storedObject), written(writtenObject);
  Json::object_t merged;
  const auto take = [&](const std::string& name) {
    const Json *before = held.Find(name), *ours = stored.Find(name), *theirs = written.Find(name);
    const bool removedByGame = before && !theirs && SameValue(*before, ValueOf(ours));
    const bool removedByService = before && !ours && SameValue(*before, ValueOf(theirs));
    if (removedByGame || removedByService) return;
    merged.emplace_back(name, ours && theirs ? Merge(ValueOf(before), *ours, *theirs, KindOfNumber(name))
                              : ours         ? *ours
                                             : *theirs);
  };
  for (const auto& item : storedObject.items()) take(item.key());
  for (const auto& item : writtenObject.items()) {
    if (!stored.Find(item.key())) take(item.key());
  }
  return merged;
}

// Clamped, so that sums and differences can't overflow.
std::int64_t Whole(const Json& number) {
  constexpr std::int64_t kFurthest = INT64_MAX / 4;
  return std::clamp(number.get<std::int64_t>(), -kFurthest, kFurthest);
}

// The initial value of the same type, for a member that didn't exist before.
Json Nothing(const Json& value) {
  return value.is_number()    ? Json(0)
         : value.is_boolean() ? Json(false)
         : value.is_string()  ? Json("")
                              : Json();
}

Json Merge(const Json& held, const Json& stored, const Json& written, NumberKind kind) {
  if (held.is_null() && written.is_primitive() && !written.is_null())
    return Merge(Nothing(written), stored, written, kind);
  if (SameValue(written, held)) return stored;
  if (SameValue(stored, held)) return written;
  if (stored.is_object() && written.is_object()) {
    return MergeObjects(held.is_object() ? held : Json::object(), stored, written);
  }
  if (held.is_number_integer() && stored.is_number_integer() && written.is_number_integer()) {
    if (kind == NumberKind::Level) return std::max(Whole(stored), Whole(written));
    if (kind == NumberKind::Count)
      return std::max<std::int64_t>(0, Whole(stored) + Whole(written) - Whole(held));
  }
  return written;
}

// Converts the list of weapons into an object by GunID, so that each weapon is merged separately.
Json ByGun(const Json& weapons) {
  Json result = Json::object();
  if (weapons.is_array()) {
    for (const Json& weapon : weapons) result[weapon.value("GunID", Json(0)).dump()] = weapon;
  }
  return result;
}

}

bool SameValue(const Json& a, const Json& b) {
  if (a.is_object() && b.is_object()) {
    if (a.size() != b.size()) return false;
    const auto &ours = a.get_ref<const Json::object_t&>(), &theirs = b.get_ref<const Json::object_t&>();
    const auto isSame = [](const auto& x, const auto& y) {
      return x.first == y.first && SameValue(x.second, y.second);
    };
    // Usually, the members are in the same order.
    if (std::equal(ours.begin(), ours.end(), theirs.begin(), isSame)) return true;
    const Members members(b);
    return std::all_of(ours.begin(), ours.end(), [&](const auto& one) {
      const Json* other = members.Find(one.first);
      return other && SameValue(one.second, *other);
    });
  }
  if (a.is_array() && b.is_array()) return std::equal(a.begin(), a.end(), b.begin(), b.end(), SameValue);
  return a == b;
}

Json MergeUserData(std::string_view key, const Json& held, const Json& stored, const Json& written) {
  if (key != "Weapons") return Merge(held, stored, written, KindOfNumber(key));
  Json merged = Json::array();
  const Json byGun = Merge(ByGun(held), ByGun(stored), ByGun(written), NumberKind::Count);
  for (const auto& item : byGun.items()) merged.push_back(item.value());
  return merged;
}

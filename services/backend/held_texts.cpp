#include "services/backend/held_texts.h"

namespace {

constexpr double kForgetAfterSeconds = 6 * 3600;
constexpr std::size_t kGamesOfAccount = 3;
constexpr std::ptrdiff_t kTextsOnTheirWay = 2;  // of one key: a game may be asking for the next one already

const Json kAbsent;

// The members of an object by name. Json itself searches them one after another.
class Members {
 public:
  explicit Members(const Json& object) {
    if (!object.is_object()) return;
    for (const auto& [name, value] : object.get_ref<const Json::object_t&>()) places_.emplace(name, &value);
  }
  const Json* Find(std::string_view name) const {  // null: it has none
    const auto found = places_.find(name);
    return found == places_.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<std::string_view, const Json*> places_;
};

const Json& ValueOf(const Json* member) {
  return member ? *member : kAbsent;
}

Json Merge(const Json& held, const Json& stored, const Json& written);

Json MergeObjects(const Json& heldObject, const Json& storedObject, const Json& writtenObject) {
  const Members held(heldObject), stored(storedObject), written(writtenObject);
  Json::object_t merged;
  const auto take = [&](const std::string& name) {
    const Json *before = held.Find(name), *ours = stored.Find(name), *theirs = written.Find(name);
    const bool removedByGame = before && !theirs && SameValue(*before, ValueOf(ours));
    const bool removedByService = before && !ours && SameValue(*before, ValueOf(theirs));
    if (removedByGame || removedByService) return;
    merged.emplace_back(name, ours && theirs ? Merge(ValueOf(before), *ours, *theirs)
                              : ours         ? *ours
                                             : *theirs);
  };
  for (const auto& item : storedObject.items()) take(item.key());
  for (const auto& item : writtenObject.items()) {
    if (!stored.Find(item.key())) take(item.key());
  }
  return merged;
}

// Cut so that sums and differences stay whole numbers.
std::int64_t Whole(const Json& number) {
  constexpr std::int64_t kFurthest = INT64_MAX / 4;
  return std::clamp(number.get<std::int64_t>(), -kFurthest, kFurthest);
}

Json Merge(const Json& held, const Json& stored, const Json& written) {
  if (SameValue(written, held)) return stored;
  if (SameValue(stored, held)) return written;
  if (stored.is_object() && written.is_object()) {
    return MergeObjects(held.is_object() ? held : Json::object(), stored, written);
  }
  if (held.is_number_integer() && stored.is_number_integer() && written.is_number_integer()) {
    return std::max<std::int64_t>(0, Whole(stored) + Whole(written) - Whole(held));
  }
  return written;
}

// The weapons as an object by gun, so that they merge one by one.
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
    if (std::equal(ours.begin(), ours.end(), theirs.begin(), isSame))
      return true;  // mostly in the same order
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
  if (key != "Weapons") return Merge(held, stored, written);
  Json merged = Json::array();
  const Json byGun = Merge(ByGun(held), ByGun(stored), ByGun(written));
  for (const auto& item : byGun.items()) merged.push_back(item.value());
  return merged;
}

const HeldTexts::Game* HeldTexts::Search(Owner game) const {
  const auto account = places_.find(game.account);
  if (account == places_.end()) return nullptr;
  const auto& games = account->second->games;
  const auto found =
      std::find_if(games.begin(), games.end(), [&](const Game& one) { return one.process == game.process; });
  return found == games.end() ? nullptr : &*found;
}

HeldTexts::Game& HeldTexts::Known(Owner game) {
  if (const Game* known = Search(game)) return const_cast<Game&>(*known);
  if (!places_.contains(game.account)) {
    accounts_.push_back({game.account, {}, now_});
    places_[accounts_.back().id] = std::prev(accounts_.end());
  }
  Account& account = *places_[game.account];
  if (account.games.size() == kGamesOfAccount) account.games.erase(account.games.begin());
  return account.games.emplace_back(Game{game.process, {}, {}});
}

void HeldTexts::Delivered(Owner game, int answer, const std::string& key, const std::string& text) {
  if (game.process.empty()) return;
  auto& waiting = Known(game).onTheirWay;
  const auto isOfKey = [&](const Delivery& one) { return one.key == key; };
  const auto last = std::find_if(waiting.rbegin(), waiting.rend(), isOfKey);
  if (last != waiting.rend() && last->text == text) return;  // seen with the first of its answers
  if (std::count_if(waiting.begin(), waiting.end(), isOfKey) == kTextsOnTheirWay)
    waiting.erase(std::find_if(waiting.begin(), waiting.end(), isOfKey));
  waiting.push_back({answer, key, text});
  Count(game.account);
}

void HeldTexts::Seen(Owner game, int answer, double now) {
  now_ = now;
  ForgetSilentAccounts();
  const auto account = places_.find(game.account);
  if (account == places_.end()) return;
  account->second->lastSeen = now;
  accounts_.splice(accounts_.end(), accounts_, account->second);
  if (!Search(game)) return;
  Game& known = Known(game);
  std::erase_if(known.onTheirWay, [&](Delivery& delivery) {
    if (delivery.answer > answer) return false;
    known.held.Set(delivery.key, std::move(delivery.text));
    return true;
  });
  Count(game.account);
}

void HeldTexts::Written(Owner game, const std::string& key, std::string text) {
  if (game.process.empty()) return;
  Known(game).held.Set(key, std::move(text));
  Count(game.account);
}

const std::string* HeldTexts::Find(Owner game, const std::string& key) const {
  const Game* known = Search(game);
  return known ? known->held.Find(key) : nullptr;
}

void HeldTexts::Count(const std::string& id) {
  Account& account = *places_[id];
  bytes_ -= std::exchange(account.bytes, 0);
  for (const Game& game : account.games) {
    for (const auto& [key, text] : game.held) account.bytes += text.size();
    for (const Delivery& delivery : game.onTheirWay) account.bytes += delivery.text.size();
  }
  bytes_ += account.bytes;
  ForgetSilentAccounts();
}

void HeldTexts::ForgetSilentAccounts() {
  while (accounts_.size() > 1 &&
         (bytes_ > mostBytes_ || std::abs(now_ - accounts_.front().lastSeen) > kForgetAfterSeconds)) {
    bytes_ -= accounts_.front().bytes;
    places_.erase(accounts_.front().id);
    accounts_.pop_front();
  }
}

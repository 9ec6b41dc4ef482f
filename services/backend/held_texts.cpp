#include "services/backend/held_texts.h"

namespace {

constexpr double kForgetAfterSeconds = 6 * 3600;

const Json kAbsent;

const Json& MemberOf(const Json& object, const std::string& name) {
  const auto found = object.find(name);
  return found == object.end() ? kAbsent : *found;
}

Json Merge(const Json& held, const Json& stored, const Json& written);

Json MergeObjects(const Json& held, const Json& stored, const Json& written) {
  Json merged = Json::object();
  const auto take = [&](const std::string& name) {
    if (merged.contains(name)) return;
    const bool isStored = stored.contains(name), isWritten = written.contains(name),
               wasHeld = held.contains(name);
    const bool removedByGame =
        wasHeld && !isWritten && SameValue(MemberOf(held, name), MemberOf(stored, name));
    const bool removedByService =
        wasHeld && !isStored && SameValue(MemberOf(held, name), MemberOf(written, name));
    if (removedByGame || removedByService) return;
    if (isStored && isWritten) {
      merged[name] = Merge(MemberOf(held, name), stored[name], written[name]);
    } else {
      merged[name] = isStored ? stored[name] : written[name];
    }
  };
  for (const auto& item : stored.items()) take(item.key());
  for (const auto& item : written.items()) take(item.key());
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
    return a.size() == b.size() && std::all_of(a.items().begin(), a.items().end(), [&](const auto& item) {
             const auto found = b.find(item.key());
             return found != b.end() && SameValue(item.value(), *found);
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

// Only what an account was given or wrote is kept: a stranger's request leaves nothing behind.
HeldTexts::Game& HeldTexts::Known(const std::string& process) {
  Game& game = games_[process];
  game.lastSeen = now_;
  return game;
}

void HeldTexts::Delivered(const std::string& process, int answer, const std::string& key, std::string text) {
  if (!process.empty()) Known(process).onTheirWay.push_back({answer, key, std::move(text)});
}

void HeldTexts::Seen(const std::string& process, int answer, double now) {
  now_ = now;
  ForgetSilentGames();
  const auto found = games_.find(process);
  if (found == games_.end()) return;
  Game& game = found->second;
  game.lastSeen = now;
  std::erase_if(game.onTheirWay, [&](Delivery& delivery) {
    if (delivery.answer > answer) return false;
    game.held.Set(delivery.key, std::move(delivery.text));
    return true;
  });
}

void HeldTexts::Written(const std::string& process, const std::string& key, std::string text) {
  if (!process.empty()) Known(process).held.Set(key, std::move(text));
}

const std::string* HeldTexts::Find(const std::string& process, const std::string& key) const {
  const auto game = games_.find(process);
  return game == games_.end() ? nullptr : game->second.held.Find(key);
}

void HeldTexts::ForgetSilentGames() {
  if (std::abs(now_ - lastForgetting_) < kForgetAfterSeconds) return;
  lastForgetting_ = now_;
  std::erase_if(games_,
                [this](const auto& game) { return now_ - game.second.lastSeen > kForgetAfterSeconds; });
}

// Shows one of a player's statistics.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/scene/scene_object.h"

class Text;

class ItemStatistics : public Component {
 public:
  enum class Type {
    RatingKD,
    NumOfWins,
    NumOfLesions,
    NumOfKills,
    NumOfBattles,
    TimeInBattle,
    BestScore,
    MaxKills
  };
  using Statistics = OrderedMap<std::string, int>;

  Ref<Text> countText;
  Type type = Type::RatingKD;

  // Shows another player's statistics. Without this call, shows those of the local player.
  void InitCustom(std::optional<Statistics> stats, std::int64_t timeInBattle);
  void UpdateView();

 protected:
  void WhenEnabled() override { UpdateView(); }

 private:
  int GetStatistics(const std::string& name) const;
  std::int64_t SecondsInBattle() const;

  std::optional<Statistics> Stats;
  std::optional<std::int64_t> TimeInBattle;
};

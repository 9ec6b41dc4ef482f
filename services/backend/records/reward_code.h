// A match reward as one number, sent by the game and read by the service: kind × 1,000,000 + amount.
#pragma once

enum class RewardKind { ArmorKit = 1, WeaponKit, Blueprint, Parts, Credits, Golds, Grenade, MedKit };

struct Reward {
  RewardKind kind = RewardKind::ArmorKit;
  int amount = 0;
  bool operator==(const Reward&) const = default;
};

inline constexpr int kRewardKindFactor = 1'000'000;

inline int EncodeReward(Reward reward) {
  return static_cast<int>(reward.kind) * kRewardKindFactor + reward.amount;
}

// Returns nothing if the kind is unknown or the amount is below 1.
inline std::optional<Reward> DecodeReward(int code) {
  const int kind = code / kRewardKindFactor, amount = code % kRewardKindFactor;
  if (kind < static_cast<int>(RewardKind::ArmorKit) || kind > static_cast<int>(RewardKind::MedKit) ||
      amount < 1)
    return {};
  return Reward{static_cast<RewardKind>(kind), amount};
}

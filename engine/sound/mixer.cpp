/*
 * Loads mixers from JSON and computes the volume factors of their groups. A group names its level
 * and the group around it, and Gain() looks both names up at each call, so a new level takes
 * effect at the next call.
 */
#include "engine/sound/mixer.h"

std::shared_ptr<Mixer> Mixer::FromJson(const Json& file, const std::string&) {
  auto mixer = std::make_shared<Mixer>();
  if (file.contains("levels")) file.at("levels").get_to(mixer->levels_);
  for (const auto& [name, group] : file.at("groups").items()) {
    mixer->groups_.push_back(
        {name, group.value("in", std::string()), group.value("level", std::string()), mixer.get()});
  }
  return mixer;
}

bool Mixer::SetLevel(std::string_view name, float decibels) {
  float* level = levels_.Find(name);
  if (!level || !IsFinite(decibels)) return false;
  *level = decibels;
  return true;
}
std::optional<float> Mixer::Level(std::string_view name) const {
  const float* level = levels_.Find(name);
  return level ? std::optional(*level) : std::nullopt;
}

std::shared_ptr<const MixerGroup> Mixer::Group(std::string_view name) const {
  const auto found = std::find_if(groups_.begin(), groups_.end(),
                                  [&](const MixerGroup& group) { return group.name == name; });
  if (found == groups_.end()) return nullptr;
  // Points to the group but shares ownership of the whole mixer.
  return {shared_from_this(), &*found};
}

float MixerGroup::Gain() const {
  float decibels = 0;
  const MixerGroup* group = this;
  // The limit also ends the walk if groups contain each other. Decibels add up: levels of -6 and
  // -14 make -20, a factor of 0.1.
  for (int depth = 0; group && depth < Mixer::kDeepest; ++depth) {
    const float level = mixer->Level(group->level).value_or(0);
    if (level <= Mixer::kSilence) return 0;
    decibels += level;
    group = group->in.empty() ? nullptr : mixer->Group(group->in).get();
  }
  return std::pow(10.0f, decibels / 20);
}

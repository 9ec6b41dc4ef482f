/*
 * Turns a controller's JSON into a state machine and a list of loaded clips. MachineReader
 * replaces the names of states, parameters and clips with indices, so what is referred to has to
 * be read first: parameters before layers, states before the start and the transitions. FromJson
 * loads the clips in the order in which the states first named them, so a state's clip index fits
 * both clips_ and clipNames_. A file that names another controller goes to ReadOverrides instead,
 * which copies that controller and swaps single clips without moving any index.
 */
#include "engine/animation/animator_controller.h"

#include "engine/base/text.h"

namespace {

using Machine = AnimatorMachine;
using Test = Machine::Condition::Test;
using Kind = Machine::Parameter::Kind;

// A name without a folder refers to a file next to this one.
std::string Beside(const std::string& path, const std::string& name) {
  // Next to "Animators/Rifle", "idle" becomes "Animators/idle". If the path has no slash, rfind
  // gives npos, and adding 1 wraps to 0, so the name stays as it is.
  return name.find('/') == name.npos ? path.substr(0, path.rfind('/') + 1) + name : name;
}

std::shared_ptr<AnimationClip> LoadClip(const std::string& controller, const std::string& name) {
  const std::string path = Beside(controller, name);
  if (auto clip = Resources::Load<AnimationClip>(path)) return clip;
  Log::Error(controller + ": there is no clip " + path);
  // An empty clip takes the place of a missing one, so that the indices of the clips after it stay
  // right. Its length of 0 makes its state end at once.
  auto missing = std::make_shared<AnimationClip>();
  missing->SetPath(path);
  return missing;
}

// Reads a controller's file. Logs parts with errors, and leaves them out.
class MachineReader {
 public:
  explicit MachineReader(const std::string& path) : path_(path) {}

  Machine Read(const Json& file) {
    // Needs a variable of its own: items() only refers to its object, and a temporary one would be
    // gone before the loop ran.
    const Json parameters = file.value("parameters", Json::object());
    for (const auto& [name, start] : parameters.items()) {
      machine_.parameters.push_back(ReadParameter(name, start));
    }
    for (const Json& layer : file.at("layers")) machine_.layers.push_back(ReadLayer(layer));
    return std::move(machine_);
  }
  std::vector<std::string> TakeClipNames() { return std::move(clips_); }

 private:
  static Machine::Parameter ReadParameter(const std::string& name, const Json& start) {
    if (start.is_string()) return {name, Kind::Trigger, 0};
    if (start.is_boolean()) return {name, Kind::Bool, start.get<bool>() ? 1.0f : 0.0f};
    // The way the number is written decides: 0 makes an Int, 0.0 a Float.
    return {name, start.is_number_integer() ? Kind::Int : Kind::Float, start.get<float>()};
  }

  Machine::Layer ReadLayer(const Json& file) {
    Machine::Layer layer;
    layer.name = file.value("name", std::string());
    for (const auto& [name, state] : file.at("states").items())
      layer.states.push_back(ReadState(name, state));
    if (file.contains("start")) layer.start = StartOf(layer, file.at("start").get<std::string>());
    for (const Json& transition : file.value("transitions", Json::array())) {
      if (const auto read = ReadTransition(layer, transition)) layer.transitions.push_back(*read);
    }
    return layer;
  }

  int StartOf(const Machine::Layer& layer, const std::string& name) const {
    const int start = Machine::IndexOf(layer.states, name);
    if (start < 0) Log::Error(Format("{0}: layer {1} can't start with {2}", path_, layer.name, name));
    // An unknown start falls back to the first state. In a layer without states, 0 refers to
    // nothing, so AnimatorStep::Begin checks for that before it enters one.
    return std::max(start, 0);
  }

  Machine::State ReadState(const std::string& name, const Json& file) {
    Machine::State state;
    state.name = name;
    state.tag = file.value("tag", std::string());
    state.speed = file.value("speed", 1.0f);
    if (file.contains("clip")) state.clip = IndexOfClip(file.at("clip").get<std::string>());
    if (file.contains("speedBy")) state.speedBy = Parameter(file.at("speedBy").get<std::string>());
    return state;
  }
  // States that name the same clip share one entry: idle, stab, idle give 0, 1, 0. One override
  // therefore changes all of them.
  int IndexOfClip(const std::string& name) {
    const auto found = std::find(clips_.begin(), clips_.end(), name);
    if (found != clips_.end()) return static_cast<int>(found - clips_.begin());
    clips_.push_back(name);
    return static_cast<int>(clips_.size()) - 1;
  }

  std::optional<Machine::Transition> ReadTransition(const Machine::Layer& layer, const Json& file) {
    const auto from = file.at("from").get<std::string>(), to = file.at("to").get<std::string>();
    Machine::Transition transition;
    transition.from = Machine::IndexOf(layer.states, from);
    transition.to = Machine::IndexOf(layer.states, to);
    transition.after = file.value("after", 0.0f);
    transition.fade = file.value("fade", 0.0f);
    // IndexOf gives -1 for an unknown name, but -1 also means any state, so only "*" may leave it
    // there. Otherwise a misspelt state would let the transition start from everywhere.
    bool usable = (transition.from >= 0 || from == "*") && transition.to >= 0;
    for (const Json& text : file.value("when", Json::array())) {
      transition.when.push_back(ReadCondition(text.get<std::string>()));
      // One condition without a known parameter drops the whole transition, which would fire too
      // easily without it. This also keeps -1 away from AnimatorStep::Holds, which uses the
      // parameter as an index.
      usable = usable && transition.when.back().parameter >= 0;
    }
    if (usable) return transition;
    Log::Error(
        Format("{0}: the transition from {1} to {2} in layer {3} is invalid", path_, from, to, layer.name));
    return std::nullopt;
  }

  // Reads conditions such as "Reload", "!Reload", "MeleeType = 2" and "Z > 0.1".
  Machine::Condition ReadCondition(const std::string& text) const {
    // Signs of two characters come first: with "=" ahead of ">=", "Z >= 2" would be split into "Z
    // >" and 2.
    static constexpr std::array<std::pair<std::string_view, Test>, 6> kTests{{{">=", Test::AtLeast},
                                                                              {"<=", Test::AtMost},
                                                                              {"!=", Test::Unequal},
                                                                              {"=", Test::Equal},
                                                                              {">", Test::Greater},
                                                                              {"<", Test::Less}}};
    for (const auto& [sign, test] : kTests) {
      const auto place = text.find(sign);
      if (place == text.npos) continue;
      const auto value = ToFloat(text.substr(place + sign.size()));
      return {value ? Parameter(Trim(text.substr(0, place))) : -1, test, value.value_or(0)};
    }
    if (text.starts_with('!')) return {Parameter(Trim(text.substr(1))), Test::Equal, 0};
    return {Parameter(Trim(text)), Test::Unequal, 0};
  }
  int Parameter(const std::string& name) const { return Machine::IndexOf(machine_.parameters, name); }

  const std::string& path_;
  Machine machine_;
  std::vector<std::string> clips_;
};

}

std::shared_ptr<AnimatorController> AnimatorController::FromJson(const Json& file, const std::string& path) {
  if (file.contains("controller")) return ReadOverrides(file, path);
  auto controller = std::make_shared<AnimatorController>();
  MachineReader reader(path);
  controller->machine_ = std::make_shared<const AnimatorMachine>(reader.Read(file));
  controller->clipNames_ = reader.TakeClipNames();
  for (const std::string& name : controller->clipNames_) controller->clips_.push_back(LoadClip(path, name));
  return controller;
}

std::shared_ptr<AnimatorController> AnimatorController::ReadOverrides(const Json& file,
                                                                      const std::string& path) {
  const std::string basePath = Beside(path, file.at("controller").get<std::string>());
  // A file that names itself would ask for itself again while it is being read, so it counts as
  // having no base.
  const auto base = basePath == path ? nullptr : Resources::Load<AnimatorController>(basePath);
  if (!base) {
    Log::Error(path + ": there is no controller " + basePath);
    return nullptr;
  }
  // The copy shares the machine but has its own list of clips, so the base keeps playing its own.
  auto controller = std::make_shared<AnimatorController>(*base);
  const Json clips = file.value("clips", Json::object());
  for (const auto& [name, clip] : clips.items()) {
    const auto& names = base->clipNames_;
    const auto index = std::find(names.begin(), names.end(), name) - names.begin();
    if (index < std::ssize(names)) {
      controller->clips_[index] = LoadClip(path, clip.get<std::string>());
    } else {
      Log::Error(path + ": " + basePath + " plays no clip " + name);
    }
  }
  return controller;
}

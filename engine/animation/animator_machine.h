// The states of an animator as they are read from its file: see animator_controller.h.
#pragma once

struct AnimatorMachine {
  struct Parameter {
    enum class Kind : std::uint8_t { Trigger, Bool, Int, Float };
    std::string name;
    Kind kind = Kind::Bool;
    float start = 0;
  };
  struct Condition {
    enum class Test : std::uint8_t { Equal, Unequal, Less, Greater, AtMost, AtLeast };
    int parameter = 0;
    Test test = Test::Unequal;
    float value = 0;
  };
  struct State {
    std::string name, tag;
    int clip = -1;  // its place among the controller's clips, or none
    float speed = 1;
    int speedBy = -1;  // the parameter that it is multiplied with, or none
  };
  struct Move {
    int from = -1;  // -1: any state
    int to = 0;
    std::vector<Condition> when;
    float after = 0;  // passes
    float fade = 0;   // seconds; of the pose alone
  };
  struct Layer {
    std::string name;
    int start = 0;
    std::vector<State> states;
    std::vector<Move> moves;
  };
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;

  template <class T>
  static int PlaceOf(const std::vector<T>& named, std::string_view name) {  // -1: none has this name
    const auto found =
        std::find_if(named.begin(), named.end(), [&](const T& one) { return one.name == name; });
    return found == named.end() ? -1 : static_cast<int>(found - named.begin());
  }
};

// The contents of a controller's file, which animator_controller.h describes.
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
    int clip = -1;  // index in the controller's clips, or -1
    float speed = 1;
    int speedBy = -1;  // the parameter by which the speed is multiplied, or -1
  };
  struct Transition {
    int from = -1;  // -1: any state
    int to = 0;
    std::vector<Condition> when;
    float after = 0;  // passes of the clip
    float fade = 0;   // seconds during which the poses are blended
  };
  struct Layer {
    std::string name;
    int start = 0;
    std::vector<State> states;
    std::vector<Transition> transitions;
  };
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;

  template <class T>
  static int IndexOf(const std::vector<T>& named, std::string_view name) {  // -1 if there is none
    const auto found =
        std::find_if(named.begin(), named.end(), [&](const T& one) { return one.name == name; });
    return found == named.end() ? -1 : static_cast<int>(found - named.begin());
  }
};

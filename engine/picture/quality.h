// How much time drawing may take. There is one for the whole process, which the window follows.
#pragma once

#include "engine/picture/material.h"

// A number that is clamped to its limits when assigned.
template <class T, int lowest, int highest = std::numeric_limits<int>::max()>
class Within {
 public:
  constexpr Within(T value) : value_(Kept(value)) {}
  constexpr operator T() const { return value_; }

 private:
  static constexpr T Kept(T value) {
    // Also for values that aren't numbers.
    if (!(value > static_cast<T>(lowest))) return static_cast<T>(lowest);
    return value > static_cast<T>(highest) ? static_cast<T>(highest) : value;
  }
  T value_;
};

class Quality {
 public:
  enum class Anisotropic { Off, On, Forced };
  enum class Shadows { Off, HardOnly, All };

  Within<int, 1, 1000> frameRate = 60;
  Within<int, 1, 3> graphicsTier = 1;
  Anisotropic anisotropic = Anisotropic::Off;
  Within<int, 0> pixelLights = 4;

  Shadows shadows = Shadows::All;
  Within<int, 0, 3> shadowResolution = 1;  // low to very high
  Within<float, 0> shadowDistance = 50;    // metres
  Within<float, 0> shadowNearOffset = 0;

  Within<int, 0, 3> textureLimit = 0;      // how many times textures are halved
  Within<float, 0, 100> detailBias = 1;    // higher values show fine details for longer
  Within<float, 0> detailFadeTime = 0.5f;  // seconds, for all detail groups
  Within<int, 0> shaderLevel = 1000;       // shaders above this level are replaced by simpler ones

  // The size in pixels at which the world is drawn. By default, it is the size of the screen.
  Vec2 Resolution() const;
  void SetResolution(int width, int height);
  void FollowScreen() { resolution_ = Vec2(0); }  // back to the default
  bool HasOwnResolution() const { return resolution_.x > 0; }

  void SetKeyword(std::string_view name, bool on);  // for all shaders
  bool HasKeyword(std::string_view name) const;
  MaterialValues globals;  // textures and values for all shaders

  // Compiles a set of shaders before they are needed.
  void WarmUp(std::string_view shaderSet);
  bool IsWarmedUp(std::string_view shaderSet) const;

  // Set by the window.
  float screenDensity = 96;        // dots per inch
  int graphicsMemory = 1024;       // megabytes
  bool shadowsEverywhere = false;  // drawn in the whole level, whatever shadowDistance is

  static Quality& Shared();

 private:
  Vec2 resolution_{0};
  std::set<std::string, std::less<>> keywords_, warmedUp_;
};

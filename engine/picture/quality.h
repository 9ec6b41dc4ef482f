// How much the picture may cost. One for the whole process; the window draws by it.
#pragma once

#include "engine/picture/material.h"

// A number that stays within its limits, whatever is assigned.
template <class T, int lowest, int highest = std::numeric_limits<int>::max()>
class Within {
 public:
  constexpr Within(T value) : value_(Kept(value)) {}
  constexpr operator T() const { return value_; }

 private:
  static constexpr T Kept(T value) {
    if (!(value > static_cast<T>(lowest))) return static_cast<T>(lowest);  // what is no number, too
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

  Within<int, 0, 3> textureLimit = 0;      // how often textures are halved
  Within<float, 0, 100> detailBias = 1;    // above 1 fine detail stays longer
  Within<float, 0> detailFadeTime = 0.5f;  // seconds, for all detail groups
  Within<int, 0> shaderLevel = 1000;       // shaders above it are replaced by simpler ones

  // What the world is drawn with, in pixels; the screen's size while nothing else is set.
  Vec2 Resolution() const;
  void SetResolution(int width, int height);
  void FollowScreen() { resolution_ = Vec2(0); }  // from now on again
  bool HasOwnResolution() const { return resolution_.x > 0; }

  void SetKeyword(std::string_view name, bool on);  // for all shaders
  bool HasKeyword(std::string_view name) const;
  MaterialValues globals;  // textures and values that every shader gets

  // Shader sets are compiled before they are needed.
  void WarmUp(std::string_view shaderSet);
  bool IsWarmedUp(std::string_view shaderSet) const;

  // Set by the window.
  float screenDensity = 96;   // dots per inch
  int graphicsMemory = 1024;  // megabytes

  static Quality& Shared();

 private:
  Vec2 resolution_{0};
  std::set<std::string, std::less<>> keywords_, warmedUp_;
};

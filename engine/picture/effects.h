// Particles, lines and birds.
#pragma once

#include "engine/picture/listed.h"
#include "engine/picture/renderers.h"

// Sparks, smoke and rain. Restarts each time it is enabled.
class Particles : public Component {
 public:
  struct Look {
    Color color;
    float size = 0.1f, sizeAtEnd = 0.1f;         // metres
    float lifetime = 1, speed = 1, gravity = 0;  // seconds, metres per second, share of the world's gravity
    float perSecond = 10;
    int atOnce = 0;      // emitted at the start
    float duration = 1;  // seconds of emitting; ignored if it loops
    bool loops = true;
    Vec3 area{0};          // metres around the object where particles start
    float spread = 25;     // degrees to each side of the object's forward direction
    float sway = 0;        // metres that particles swing to each side on their way
    float streak = 0;      // seconds of a particle's path that are drawn at once
    bool weather = false;  // falls from the sky, and therefore not under roofs
    FIELDS(Look, color, size, sizeAtEnd, lifetime, speed, gravity, perSecond, atOnce, duration, loops, area,
           spread, sway, streak, weather)
  };
  Look look;
  int maximum = 1000;  // limit for the particles that exist at the same time
  bool playsAtStart = true;
  bool isOld = false;  // starts as if it had already been playing for a while

  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void StopEmitting(bool withChildren = true);  // existing particles remain until their end

  bool IsPlaying() const { return CurrentState() == State::Playing; }
  bool IsPaused() const { return state_ == State::Paused; }
  int Starts() const { return starts_; }  // the picture restarts the effect when this has changed
  float Age() const;                      // seconds played since the start

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  enum class State { Stopped, Playing, Paused, Ceasing };
  State CurrentState() const;  // becomes Stopped when the last particle has disappeared
  void GoOnAs(State state);    // keeps its age
  template <class F>
  void OnAll(bool withChildren, F&& use);
  void PlayAlone();
  State state_ = State::Stopped;
  int starts_ = 0;
  double begunAt_ = 0;  // Age() is calculated from this: cheaper than updating effects that nobody sees
  float age_ = 0;       // the age while it isn't playing
  float ceasedAt_ = 0;
};

// Draws the particles of the same object while it is enabled.
class ParticleRenderer : public Renderer {
 public:
  Bounds WorldBounds() const override;
};

class Line : public Renderer {
 public:
  float width = 0.02f, widening = 0;  // metres: at the first point, and how much wider it is at the last one
  Color color;
  bool glows = false;  // adds its light to the background, and fades towards its first point

  int PointCount() const { return static_cast<int>(points_.size()); }
  void SetPointCount(int count);
  Vec3 Point(int index) const;              // in world space
  void SetPoint(int index, Vec3 position);  // ignored if there is no such point
  Bounds WorldBounds() const override;

 private:
  std::vector<Vec3> points_;
};

// Birds that circle over an area and rest on its landing places.
class BirdFlock : public Listed<BirdFlock> {
 public:
  int birds = 0;
  Vec3 area{25, 10, 25};  // metres
  std::vector<Ref<SceneObject>> landingPlaces;

  // Makes resting birds fly up, each after a random delay between these limits in seconds.
  void Scare(float shortest, float longest);
  struct Fright {
    int count = 0;  // how often they have been scared
    float shortest = 0, longest = 0;
  };
  const Fright& LastFright() const { return fright_; }

 private:
  Fright fright_;
};

// Particles, lines and birds.
#pragma once

#include "engine/picture/listed.h"
#include "engine/picture/renderers.h"

// Sparks, smoke and rain. It begins anew whenever it is switched on.
class Particles : public Component {
 public:
  struct Look {
    Color color;
    float size = 0.1f, sizeAtEnd = 0.1f;         // metres
    float lifetime = 1, speed = 1, gravity = 0;  // seconds, metres a second, shares of the world's gravity
    float perSecond = 10;
    int atOnce = 0;      // made at the start
    float duration = 1;  // seconds of emitting, unless it loops
    bool loops = true;
    Vec3 area{0};          // metres around the object where they begin
    float spread = 25;     // degrees to each side of the object's forward direction
    float sway = 0;        // metres it swings to each side on its way
    float streak = 0;      // seconds of its way that are seen at once
    bool weather = false;  // falls from the sky: none below a roof
    FIELDS(Look, color, size, sizeAtEnd, lifetime, speed, gravity, perSecond, atOnce, duration, loops, area,
           spread, sway, streak, weather)
  };
  Look look;
  int maximum = 1000;  // alive at once
  bool playsAtStart = true;
  bool isOld = false;  // begins as if it had played for long

  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void StopEmitting(bool withChildren = true);  // those in the air live on

  bool IsPlaying() const { return CurrentState() == State::Playing; }
  bool IsPaused() const { return state_ == State::Paused; }
  int Starts() const { return starts_; }  // the picture begins anew when this has changed
  float Age() const;                      // seconds played since the start

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  enum class State { Stopped, Playing, Paused, Ceasing };
  State CurrentState() const;  // it stops by itself when its last particle has gone
  void GoOnAs(State state);    // at the same age
  template <class F>
  void OnAll(bool withChildren, F&& use);
  void PlayAlone();
  State state_ = State::Stopped;
  int starts_ = 0;
  double begunAt_ = 0;  // what its age follows from while it plays: most effects are never looked at
  float age_ = 0;       // while it stands still
  float ceasedAt_ = 0;
};

// Draws the particles of the same object while it is enabled.
class ParticleRenderer : public Renderer {
 public:
  Bounds WorldBounds() const override;
};

class Line : public Renderer {
 public:
  float width = 0.02f, widening = 0;  // metres: at its first point, and what it gains up to the last one
  Color color;
  bool glows = false;  // adds its light, and fades towards its first point

  int PointCount() const { return static_cast<int>(points_.size()); }
  void SetPointCount(int count);
  Vec3 Point(int index) const;              // in the world
  void SetPoint(int index, Vec3 position);  // one beyond the count is passed over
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

  // Those that rest fly up, each after a delay between these seconds.
  void Scare(float shortest, float longest);
  struct Fright {
    int count = 0;  // how often they were scared
    float shortest = 0, longest = 0;
  };
  const Fright& LastFright() const { return fright_; }

 private:
  Fright fright_;
};

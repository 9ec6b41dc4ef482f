// The cover that a level offers to units, and how they choose it. The game's own bots don't use it, and its
// levels have no CoverNode.
#pragma once

#include "game/framework/core/singletons.h"

enum class CoverType { None, Low, Medium, High };
enum class DamageType { Direct, Splash };

// Describes who has damaged a unit, and how.
struct Attacker {
  std::string type = {};  // the attacker's class
  Ref<SceneObject> transform = {};
  std::string weaponType = {};  // the weapon's class
  DamageType damageType = DamageType::Direct;
  Ref<SceneObject> hitTransform = {};  // the part of the victim
};

// One piece of cover, with places for several units around it.
class CoverNode : public Component {
 public:
  // Set by the level.
  CoverType _type = CoverType::Low;
  std::vector<Ref<SceneObject>> _coverPoints;

  float GetDamageRatio() const;  // fraction of the damage that gets through

  // Reserves the place farthest from the target. Returns null if all places are taken.
  SceneObject* GetControlPoint(const SceneObject* target);
  void ReleasePoint(const SceneObject& point);
  bool IsContainEmptyPoint() const { return _occupiedPoints.size() < _coverPoints.size(); }

  // These use the places as a patrol path, even if they are reserved. They return the next place, the nearest
  // one, or a random one within the radius.
  SceneObject* GetNextPathPoint();
  SceneObject* GetNextPathPoint(Vec3 position);
  SceneObject* GetNextPathPoint(Vec3 position, float radius);

 private:
  std::size_t curPoint = 0;
  std::vector<Ref<SceneObject>> _occupiedPoints;
};

// Uses the cover that existed in the scene when this object was created.
class CoverSystem : public MonoSingleton<CoverSystem> {
 public:
  // Prefers cover that is near the unit and far from the target, but at most optimalDistance from the target.
  CoverNode* GetOptimalNode(const SceneObject& base, const SceneObject* target, float optimalDistance) const;
  // Among the cover within `distance` of the unit, returns the piece farthest from the target.
  CoverNode* GetNearestNode(const SceneObject& base, const SceneObject* target, float distance) const;

 protected:
  void OnCreate() override;

 private:
  std::vector<Ref<CoverNode>> _nodes;
};

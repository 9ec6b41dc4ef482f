// Cover that a level offers to units, and which of it suits a fight.
#pragma once

#include "game/framework/core/singletons.h"

enum class CoverType { None, Low, Medium, High };
enum class DamageType { Direct, Splash };

// Who has done harm to a unit.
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

  float GetDamageRatio() const;  // what gets through

  // Reserves the place farthest from the target; none: all are taken.
  SceneObject* GetControlPoint(const SceneObject* target);
  void ReleasePoint(const SceneObject& point);
  bool IsContainEmptyPoint() const { return _occupiedPoints.size() < _coverPoints.size(); }

  // As a patrol path, whoever stands there: the next place, the nearest one, any within the radius.
  SceneObject* GetNextPathPoint();
  SceneObject* GetNextPathPoint(Vec3 position);
  SceneObject* GetNextPathPoint(Vec3 position, float radius);

 private:
  std::size_t curPoint = 0;
  std::vector<Ref<SceneObject>> _occupiedPoints;
};

// Knows the cover that the scene had when it was first asked.
class CoverSystem : public MonoSingleton<CoverSystem> {
 public:
  // Near the unit, far from the target, and at most so far from him.
  CoverNode* GetOptimalNode(const SceneObject& base, const SceneObject* target, float optimalDistance) const;
  // The farthest from the target of those within the distance of the unit.
  CoverNode* GetNearestNode(const SceneObject& base, const SceneObject* target, float distance) const;

 protected:
  void OnCreate() override;

 private:
  std::vector<Ref<CoverNode>> _nodes;
};

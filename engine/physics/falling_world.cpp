#include "engine/physics/falling_world.h"

#include "engine/physics/physics.h"

namespace {

constexpr float kTouching = 0.01f;    // metres; contacts farther apart than this don't count as touches
constexpr float kSinking = 0.005f;    // metres that a swept body enters what it hits, so that the two touch
constexpr float kFallsAsleep = 0.5f;  // seconds after which a slow body falls asleep
constexpr int kStill = 1, kFalling = 2;

Solid& SolidOf(const btCollisionObject& object) {
  return *static_cast<Solid*>(object.getUserPointer());
}

bool MayTouch(const Solid& one, const Solid& other) {
  for (const Collider* a : one.colliders) {
    for (const Collider* b : other.colliders) {
      if (ColliderSpace::MayBlock(*a, *b)) return true;
    }
  }
  return false;
}

// Checks the pair in every step, because layers and other settings may have changed since the two came close.
void Collide(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
  const auto* one = static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
  const auto* other = static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
  if (MayTouch(SolidOf(*one), SolidOf(*other))) {
    btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
  } else if (pair.m_algorithm) {  // discard the contacts that the pair had before
    pair.m_algorithm->~btCollisionAlgorithm();
    dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
    pair.m_algorithm = nullptr;
  }
}

// What is swept in place of a collider: its core, or for a box the largest ball inside it.
struct Swept {
  Segment core;
  float radius;

  explicit Swept(const WorldShape& shape) {
    const bool box = shape.radius == 0;
    const Vec3 reach = box ? Vec3{0} : shape.axes * shape.half;
    core = {shape.centre - reach, shape.centre + reach};
    radius = box ? std::min({shape.half.x, shape.half.y, shape.half.z}) : shape.radius;
  }
};

// By default, the library reserves 4 MB for 4,096 touches. If there are more than these, it still allocates
// memory for them.
btDefaultCollisionConstructionInfo RoomForFewTouches() {
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
  return info;
}

}

class FallingWorld::World : public btDiscreteDynamicsWorld {
 public:
  using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
  std::vector<ColliderTouch>* touches = nullptr;

  bool AllSleep() const {
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
      if (m_nonStaticRigidBodies[i]->isActive()) return false;
    }
    return true;
  }

 protected:
  void integrateTransforms(btScalar seconds) override {
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
      btRigidBody& rigid = *m_nonStaticRigidBodies[i];
      if (!rigid.isActive() || rigid.isStaticOrKinematicObject()) continue;
      btTransform next;
      rigid.predictIntegratedTransform(seconds, next);
      const btVector3& from = rigid.getWorldTransform().getOrigin();
      const Vec3 way = FromBullet(next.getOrigin() - from);
      next.setOrigin(from + ToBullet(way * FreeShare(rigid, way)));
      rigid.proceedToTransform(next);
    }
  }

 private:
  // Returns how much of its path a fast body can move before it hits something. The next step handles the
  // collision.
  float FreeShare(const btRigidBody& rigid, Vec3 way) {
    const float length = Length(way);
    float free = length;
    std::optional<ColliderTouch> strike;
    for (Collider* collider : SolidOf(rigid).colliders) {
      const WorldShape& shape = ColliderSpace::Shared().Of(*collider).shape;
      const Swept swept(shape);
      if (length <= swept.radius * 0.5f) continue;
      const Vec3 direction = way / length;
      const float radius = std::max(swept.radius * 0.5f, swept.radius - kSinking);
      const auto meet = [&](const ColliderSpace::Entry& entry) {
        if (!entry.solid->rigid || entry.solid->rigid.get() == &rigid) return free;
        if (!ColliderSpace::MayBlock(*collider, *entry.collider)) return free;
        if (!rigid.checkCollideWith(entry.solid->rigid.get())) return free;
        const auto hit = Sweep(entry.shape, swept.core, radius, direction, free);
        if (!hit) return free;
        free = hit->distance;
        strike = ColliderTouch{collider, entry.collider, hit->point, hit->point, hit->normal};
        return free;
      };
      const Vec3 bounds = shape.HalfBounds();
      ColliderSpace::Shared().SolidsOnWay(shape.centre, std::max({bounds.x, bounds.y, bounds.z}), direction,
                                          length, meet);
    }
    if (strike) touches->push_back(*strike);
    return length > 0 ? free / length : 1;
  }
};

FallingWorld::FallingWorld()
    : configuration_(RoomForFewTouches()),
      dispatcher_(&configuration_),
      world_(std::make_unique<World>(&dispatcher_, &broadphase_, &solver_, &configuration_)) {
  world_->setGravity(ToBullet(Physics::Gravity()));
  world_->setForceUpdateAllAabbs(false);
  gDeactivationTime = kFallsAsleep;
  dispatcher_.setNearCallback(Collide);
}

FallingWorld::~FallingWorld() = default;

void FallingWorld::Add(Solid& solid) {
  btRigidBody& rigid = *solid.rigid;
  if (solid.Falls()) {
    world_->addRigidBody(&rigid, kFalling, solid.colliders.empty() ? 0 : kStill | kFalling);
  } else if (!rigid.isStaticObject()) {
    world_->addRigidBody(&rigid, kStill, kFalling);
  } else {  // a level has hundreds, so they are only found by position and not visited in each step
    btVector3 low, high;
    rigid.getAabb(low, high);
    rigid.setActivationState(ISLAND_SLEEPING);
    rigid.setBroadphaseHandle(broadphase_.createProxy(low, high, rigid.getCollisionShape()->getShapeType(),
                                                      &rigid, kStill, kFalling, &dispatcher_));
  }
}

void FallingWorld::Remove(Solid& solid) {
  btRigidBody& rigid = *solid.rigid;
  if (!rigid.isStaticObject()) return world_->removeRigidBody(&rigid);
  broadphase_.destroyProxy(rigid.getBroadphaseHandle(), &dispatcher_);
  rigid.setBroadphaseHandle(nullptr);
}

void FallingWorld::LetMove(Solid& solid) {
  Remove(solid);
  solid.rigid->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
  Add(solid);
}

void FallingWorld::Add(btTypedConstraint& joint) {
  world_->addConstraint(&joint, true);
}

void FallingWorld::Remove(btTypedConstraint& joint) {
  world_->removeConstraint(&joint);
}

void FallingWorld::Step(float seconds, std::vector<ColliderTouch>& touches) {
  world_->touches = &touches;
  if (!world_->AllSleep()) world_->stepSimulation(seconds, 0);
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) {
    const btPersistentManifold& contacts = *dispatcher_.getManifoldByIndexInternal(i);
    for (int j = 0; j < contacts.getNumContacts(); ++j) {
      const btManifoldPoint& contact = contacts.getContactPoint(j);
      if (contact.getDistance() > kTouching) continue;
      touches.push_back({&SolidOf(*contacts.getBody0()).Part(contact.m_index0),
                         &SolidOf(*contacts.getBody1()).Part(contact.m_index1),
                         FromBullet(contact.getPositionWorldOnA()), FromBullet(contact.getPositionWorldOnB()),
                         FromBullet(contact.m_normalWorldOnB)});
    }
  }
}

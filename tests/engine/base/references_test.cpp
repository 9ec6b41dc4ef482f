// References to destroyed objects, and maps that use references as keys.
#include "engine/base/ref.h"

#include <gtest/gtest.h>

#include "engine/base/names.h"
#include "engine/base/ordered_map.h"

namespace arena {

// Doesn't derive from Object, yet a reference to it can be made from one to a Turret and becomes
// empty together with it.
struct Shooter {
  virtual ~Shooter() = default;
  int shots = 5;
};
class Turret : public Object, public Shooter {
 public:
  // Empties the references while the object stays in memory, so the tests can go on using it.
  void End() { EndReferences(); }
};
template <class T>
class Holder : public Object {
 public:
  struct Place {};
};

}

namespace {

using arena::Turret;

TEST(References, AreEmptyEverywhereOnceTheTargetIsDestroyed) {
  // Static, so it outlives the turret it refers to.
  static Ref<Turret> kept;
  Turret turret, other;
  kept = &turret;
  const Ref<arena::Shooter> shooter = kept;
  std::vector<Ref<Turret>> list{&other, &turret};
  OrderedMap<Ref<Turret>, int> byTurret{{&other, 1}, {&turret, 2}};
  EXPECT_EQ(shooter->shots, 5);
  EXPECT_NE(kept, nullptr);

  turret.End();
  EXPECT_FALSE(kept);
  EXPECT_EQ(shooter, nullptr);
  EXPECT_THROW(kept->End(), EmptyReference);
  // Both entries were compared with an empty reference, and the living one must not match.
  // References to the same destroyed object stay equal to each other although they also equal
  // null; the map lookup below relies on this too.
  EXPECT_EQ(std::find(list.begin(), list.end(), kept), list.begin() + 1)
      << "lists must still find references to destroyed objects";
  EXPECT_EQ(byTurret.Get(kept), 2);
  // Removes just the dead turret; the reference to the other one stays.
  EXPECT_EQ(std::erase(list, nullptr), 1u);
  EXPECT_EQ(Ref<Turret>(&turret), nullptr) << "a new reference to a destroyed object must be null";
}

TEST(References, AnOldOneNeverFindsANewObjectInItsSlot) {
  auto first = std::make_unique<Turret>();
  const Ref<Turret> old = first.get();
  first.reset();
  // Two objects give the freed slot more than one chance to be taken again.
  const Turret second, third;
  EXPECT_EQ(old, nullptr);
}

TEST(References, ACallbackDoesNothingOnceItsOwnerIsDestroyed) {
  int calls = 0;
  Turret turret;
  // The wrapper checks the owner at each call, so the second call adds nothing and the sum stays 2
  // instead of 4.
  std::function<void(int)> callback = IfAlive(&turret, [&calls](int by) { calls += by; });
  callback(2);
  turret.End();
  callback(2);
  EXPECT_EQ(calls, 2);
}

TEST(References, ObjectsKnowTheNameOfTheirRealClass) {
  const arena::Holder<Turret> holder;
  const Turret turret;
  // The name has to come from the object itself, since the static type here is just the base.
  const Object& object = turret;
  EXPECT_EQ(object.TypeName(), "Turret");
  EXPECT_EQ(holder.TypeName(), "Holder<Turret>");
  EXPECT_EQ(TypeName<Turret>(), "Turret");
  // The short name leaves out the enclosing class as well as the namespace.
  EXPECT_EQ(TypeName<arena::Holder<Turret>::Place>(), "Place");
  EXPECT_EQ(FullTypeName<Turret>(), "arena.Turret");
  EXPECT_EQ(FullTypeName<arena::Holder<int>>(), "arena.Holder<int>");
}

}

// How weapons are held: the places in a character's hands and what is hung into them. The same for the own
// hands, others' avatars and bots.
#pragma once

#include "engine/scene/scene_object.h"

class kv_Gun;

// One hand's places. A missing one is empty.
struct GunHand {
  Ref<SceneObject> body, breechblock, magazine;
};

struct GunHands {
  GunHand right, left;

  // Looked for by name below the character, hidden ones too.
  static GunHands Find(const SceneObject& character, const std::string& characterName = {});
  // Some hold their gun in the left hand and a saw in the right one: for them the sides are swapped.
  static bool AreSwapped(const std::string& characterName);
};

// The two pieces of a pair; both empty for a weapon of one piece.
struct GunHalves {
  Ref<SceneObject> right, left;
  explicit operator bool() const { return right || left; }
};
GunHalves HalvesOf(const SceneObject& model);

// Hangs a weapon with all its parts into the hands: a pair into both, any other into the given one.
void PutIntoHands(SceneObject& model, const GunHands& hands, const GunHand& hand);
void PutIntoHands(kv_Gun& gun, const GunHands& hands);  // a blade into the left one
// Hangs one part in, at its place in the hand. Either may be missing.
void HangInto(Ref<SceneObject> place, Ref<SceneObject> part);

// Exchanges the materials below the object for those of a skin, where there are any. The folder is named
// after the weapon's type. False: nothing below it could wear one.
bool ChangeGunSkin(SceneObject& model, const std::string& skinPrefix, const std::string& weaponType);

// How weapons are held. Finds the places for them in a character's hands, and attaches them. Used for the
// local player's hands, other players' avatars and bots.
#pragma once

#include "engine/scene/scene_object.h"

class kv_Gun;

// The objects in one hand to which a gun's parts are attached. Null if the character doesn't have them.
struct GunHand {
  Ref<SceneObject> body, breechblock, magazine;
};

struct GunHands {
  GunHand right, left;

  // Searches below the character by name, including inactive objects.
  static GunHands Find(const SceneObject& character, const std::string& characterName = {});
  // Some characters hold their gun in the left hand and a saw in the right one. For them, both sides are
  // swapped.
  static bool AreSwapped(const std::string& characterName);
};

// The two parts of a weapon for both hands. Both are null for other weapons.
struct GunHalves {
  Ref<SceneObject> right, left;
  explicit operator bool() const { return right || left; }
};
GunHalves HalvesOf(const SceneObject& model);

// Attaches a weapon with all its parts to the hands. A weapon with two halves uses both hands, any other the
// given one.
void PutIntoHands(SceneObject& model, const GunHands& hands, const GunHand& hand);
void PutIntoHands(kv_Gun& gun, const GunHands& hands);  // blades go to the left hand, all others to the right
// Attaches a part to a place in the hand. Does nothing if either is null.
void AttachTo(Ref<SceneObject> place, Ref<SceneObject> part);

// Replaces the materials below the object with those of a skin, if they exist. They are in a folder named
// after the weapon's type. Returns false if there is nothing with a material.
bool ChangeGunSkin(SceneObject& model, const std::string& skinPrefix, const std::string& weaponType);

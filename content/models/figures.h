// The characters' templates: "Prefabs/Character/Character_01/p_Character_01_Network" and, for the player's
// own eyes, "…_Local".
#pragma once

#include "engine/scene/scene_object.h"

class Texture;

void RegisterFigures();

// The strip from which players choose the tones of hair and beard: white at its beginning, brown in its
// middle, green at its end.
std::shared_ptr<Texture> HairTones();

// A skeleton whose bones carry hit boxes, joined for the ragdoll, and one skinned child for each piece:
// "body", "chest", "legs", "hair", "beard" and "accessory". The root is the avatar's pivot, 0.95 above the
// ground.
void BuildFigure(SceneObject& root, const std::string& character);
// The bones of the own arms or of a figure, with nothing on them, as they are at rest.
void BuildBareBones(SceneObject& root, bool ownArms);
// The arms alone, seen from the eyes: the root.
void BuildOwnArms(SceneObject& root, const std::string& character);

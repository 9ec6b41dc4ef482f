// Registers the characters' templates: "Prefabs/Character/Character_01/p_Character_01_Network" is the figure,
// and "…_Local" the arms that players see of themselves.
#pragma once

#include "engine/scene/scene_object.h"

class Texture;

void RegisterFigures();

// The colours that players can choose for hair and beard, from white through brown to green.
std::shared_ptr<Texture> HairTones();

// Builds a skeleton with hit boxes on its bones, joined for the ragdoll, and a skinned child for each piece:
// "body", "chest", "legs", "hair", "haircrown", "beard" and "accessory". The root is the avatar's pivot, 0.95
// m above the ground.
void BuildFigure(SceneObject& root, const std::string& character);
// Builds only the bones of a figure, or of the player's own arms, in their rest pose.
void BuildBareBones(SceneObject& root, bool ownArms);
// Builds only the arms, as the player sees them. The root is at the eyes.
void BuildOwnArms(SceneObject& root, const std::string& character);

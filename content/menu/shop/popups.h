// The store's popups. Matches show them, too.
#pragma once

class SceneObject;

void AddNotEnoughCurrency(SceneObject& popups);
void AddYourReward(SceneObject& popups);
void AddCrate(SceneObject& popups);
void AddPackInfo(SceneObject& popups);
void AddOffer(SceneObject& popups);

// What the menu's screen is put together from. Each subsystem makes its pages first, hidden and bare, and
// fills them when all are there, since they lead to each other in circles. Only menu.cpp includes this, so
// that a new page compiles no other one anew.
#pragma once

#include "content/menu/menu.h"

class Camera;

// The pages of each subsystem, and what stands on them with their popups.
void MakeHome(const Menu& menu);
void FillHome(const Menu& menu);
void MakeSquad(const Menu& menu);  // with the player's own matches
void FillSquad(const Menu& menu);
void MakeOptions(const Menu& menu);  // with the side panel
void FillOptions(const Menu& menu);
void FillRewards(const Menu& menu);   // the daily gift, new levels
void FillUpgrades(const Menu& menu);  // of weapons and armour, and supplies
void MakeEquipment(const Menu& menu);
void FillEquipment(const Menu& menu);
void MakeStore(const Menu& menu);
void FillStore(const Menu& menu);
void MakeSocial(const Menu& menu);
void FillSocial(const Menu& menu);
void MakeTournaments(const Menu& menu);
void FillTournaments(const Menu& menu);

// The rest of the screen, from back to front.
BackgroundView& AddBackgrounds(SceneObject& screen, Camera& yard);  // which they cover
MenuHUDView& AddHud(MainSceneConnection& hub);                      // the bar, and room for the pages
SceneObject& AddPopups(MainSceneConnection& hub);                   // those of the way into the menu
void AddLoaders(MainSceneConnection& hub);
void AddGuide(MainSceneConnection& hub);      // after the others
void AddNewUpdate(MainSceneConnection& hub);  // the popup that nobody gets past

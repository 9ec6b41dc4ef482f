// The subsystems of the menu's screen. The Make functions create empty, hidden pages; the Fill functions add
// their contents once all pages exist, because pages link to each other. Only menu.cpp includes this header,
// so that adding a page doesn't recompile the others.
#pragma once

#include "content/menu/menu.h"

class Camera;

// The pages of each subsystem, with their contents and popups:
void MakeHome(const Menu& menu);
void FillHome(const Menu& menu);
void MakeSquad(const Menu& menu);  // includes the page for matches that the player hosts
void FillSquad(const Menu& menu);
void MakeOptions(const Menu& menu);  // includes the side panel
void FillOptions(const Menu& menu);
void FillRewards(const Menu& menu);   // the daily gift, and the rewards for new levels
void FillUpgrades(const Menu& menu);  // popups for upgrading weapons and armour, and for buying supplies
void MakeEquipment(const Menu& menu);
void FillEquipment(const Menu& menu);
void MakeStore(const Menu& menu);
void FillStore(const Menu& menu);
void MakeSocial(const Menu& menu);
void FillSocial(const Menu& menu);
void MakeTournaments(const Menu& menu);
void FillTournaments(const Menu& menu);

// The rest of the screen, from back to front. The backgrounds cover the yard while they are shown.
BackgroundView& AddBackgrounds(SceneObject& screen, Camera& yard);
MenuHUDView& AddHud(MainSceneConnection& hub);     // the bar, and the parent of all pages
SceneObject& AddPopups(MainSceneConnection& hub);  // popups that can appear while the menu is opening
void AddLoaders(MainSceneConnection& hub);
void AddGuide(MainSceneConnection& hub);      // call it after the others
void AddNewUpdate(MainSceneConnection& hub);  // the popup for outdated games, which can't be closed

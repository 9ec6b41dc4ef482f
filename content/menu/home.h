// The parts of the first page that have a file of their own.
#pragma once

class HomeController;
class SceneObject;
struct Menu;

// What it tells during a tournament: score and place, a prize, and the ways to all about it.
void AddTournament(SceneObject& block, HomeController& home);
// What the menu tells by itself: notices, what this version has brought, and where to get more.
void AddNotices(const Menu& menu);

// The parts of the first page that have a file of their own.
#pragma once

class HomeController;
class SceneObject;
struct Menu;
struct Place;

// For what comes by itself over the open page: there it covers nothing that is pressed on the first one.
Place BetweenColumns();

// During a tournament: score and place, a prize, and the buttons that lead to more about it.
void AddTournament(SceneObject& block, HomeController& home);
// What the menu tells by itself: notices, what this version has brought, and where to get more.
void AddNotices(const Menu& menu);

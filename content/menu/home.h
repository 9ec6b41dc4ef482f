// The parts of the menu's first page that have their own files.
#pragma once

class HomeController;
class SceneObject;
struct Menu;
struct Place;

// The area between the two columns of the first page. Notices and invitations appear here, so that they don't
// cover any of its buttons.
Place BetweenColumns();

// Shown during a tournament: the player's score and rank, a prize, and buttons that lead to more information.
void AddTournament(SceneObject& block, HomeController& home);
// Messages that appear on their own: notices, the news of this version, and where to get more supplies.
void AddNotices(const Menu& menu);

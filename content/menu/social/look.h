// Parts shared by the profile, friends and leaderboard pages.
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/parts/item_statistics.h"

class TournamentBadge;

namespace SocialLook {

// A player's kill sign in a frame. If they have a profile picture, it is shown instead.
struct Sign {
  Image &killSign, &picture;
  SceneObject& frame;  // holds the profile picture, and hides it until it has loaded
};
Sign AddSign(SceneObject& parent, const Place& place, float margin);

// An icon followed by text. Right-to-left languages have the icon on the right.
struct SignedWords {
  SceneObject& line;
  Image& sign;
  Text& words;
};
SignedWords AddSignedWords(SceneObject& parent, const std::string& name, const Place& place,
                           const std::string& sign, float side, const std::string& key, float size);
// Says where a player is at the moment, in text of the given colour.
Ref<SceneObject> AddState(SceneObject& parent, const char* name, const Place& place, const char* key,
                          Color color);
inline constexpr Color kInSquad{0.49f, 0.72f, 1, 1};

// The area to the right of a column of this width.
Place Rest(float column, float top = MenuLook::kTop);

// Adds an icon, a number and what it counts. The text's key follows from the type: "stat_NumOfWins".
ItemStatistics& AddStatistics(SceneObject& parent, const Place& place, ItemStatistics::Type type,
                              const char* icon);

// A player's rank: a cup for the first three, else a number or a percentage.
TournamentBadge& AddRank(SceneObject& parent, const Place& place, float size);

// Adds arrows that show in which directions a long list continues.
inline constexpr Vec2 kArrow{64, 64};
void AddScrollHints(SceneObject& parent, ScrollView& list, const Place& up, const Place& down);

Button& AddBattleButton(SceneObject& page);  // at the bottom left

// Rows of player lists are 102 units high, with gaps of 8.
inline constexpr float kRow = 102, kRowGap = 8;
void BuildBoardRow(SceneObject& row, bool hasLeague);  // includes its LeaderboardItem

}

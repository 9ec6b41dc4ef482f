// What the pages of players, friends and boards share.
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/social/item_statistics.h"

class TournamentBadge;

namespace SocialLook {

// A kill sign in its frame; a profile picture takes its place.
struct Sign {
  Image &killSign, &picture;
  SceneObject& frame;  // of the picture
};
Sign AddSign(SceneObject& parent, const Place& place, float margin);

// A sign and its words, which begin at the sign in every language.
struct SignedWords {
  SceneObject& line;
  Image& sign;
  Text& words;
};
SignedWords AddSignedWords(SceneObject& parent, const std::string& name, const Place& place,
                           const std::string& sign, float side, const std::string& key, float size);
// Where a player is, told in words of its colour.
Ref<SceneObject> AddState(SceneObject& parent, const char* name, const Place& place, const char* key,
                          Color color);
inline constexpr Color kInSquad{0.49f, 0.72f, 1, 1};

// Right of a column of this width.
Place Rest(float column, float top = MenuLook::kTop);

// An icon, the figure and what it tells. The type names the text: "stat_NumOfWins".
ItemStatistics& AddStatistics(SceneObject& parent, const Place& place, ItemStatistics::Type type,
                              const char* icon);

// The first three have cups, others their number or share.
TournamentBadge& AddRank(SceneObject& parent, const Place& place, float size);

// Where a long list says that it goes on.
inline constexpr Vec2 kArrow{64, 64};
void AddScrollHints(SceneObject& parent, ScrollView& list, const Place& up, const Place& down);

Button& AddBattleButton(SceneObject& page);  // at the lower left

// Rows for lists of players: 102 high, in steps of 110.
inline constexpr float kRow = 102, kRowGap = 8;
void BuildBoardRow(SceneObject& row, bool hasLeague);  // with a LeaderboardItem

}

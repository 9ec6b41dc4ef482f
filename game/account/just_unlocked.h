#pragma once

struct PlayerSettingsData;

// Marks the items unlocked by these levels as new, so that the menu announces them. Call this where the level
// rises: players may close the game on the results. Returns true if it has changed any mark; the account must
// then be sent.
bool MarkJustUnlocked(PlayerSettingsData& profile, int oldLevel, int curLevel);

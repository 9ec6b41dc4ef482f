// What the last match tells the menu. These values survive scene changes.
#pragma once

struct LastMatch {
  inline static bool IsDisconnected = false;   // the connection dropped during a match
  inline static int LastDisconnectCause = 0;   // 0: the backend failed
  inline static bool playersNotFound = false;  // a tournament match didn't find enough players
  inline static int nextMatchId = 0;           // the map to request again in the lobby; 0: none
};

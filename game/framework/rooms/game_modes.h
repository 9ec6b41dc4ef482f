// The modes of a match and its teams. Room and player properties store both by name.
#pragma once

enum class GameMode {
  TDM,  // two teams
  FFA,  // every player for themselves
  GV,   // all players together against waves of monsters
  CTF
};

enum class Team { None, Delta, Recon, All, Players, Morkins };

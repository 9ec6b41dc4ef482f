// How a match is played, and who stands on which side. Both travel by name in the room's and the players'
// properties.
#pragma once

enum class GameMode {
  TDM,  // two teams
  FFA,  // each against all
  GV,   // together against waves of monsters
  CTF
};

enum class Team { None, Delta, Recon, All, Players, Morkins };

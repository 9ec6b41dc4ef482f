// Registers the templates of computer-controlled characters: bots ("Prefabs/AI/Bot_Easy_Team_1" and "..._2"),
// the weaker "Bot_Beginner", monsters ("Bot_Morkin"), and "Bot_Tutor", which the tutorial controls. Also
// registers their behaviour trees.
#pragma once

void RegisterOpponents();

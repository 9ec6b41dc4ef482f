// The bots of players' matches, "Prefabs/AI/Bot_Easy_Team_1" and "..._2", the monsters, "Bot_Morkin", and the
// trees that drive them.
#pragma once

void RegisterOpponents();

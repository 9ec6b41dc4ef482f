// The bots of players' matches, "Prefabs/AI/Bot_Easy_Team_1" and "..._2", the weaker "Bot_Beginner", the
// monsters, "Bot_Morkin", the trees that drive them, and "Bot_Tutor", whom a scene leads.
#pragma once

void RegisterOpponents();

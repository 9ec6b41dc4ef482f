// The bots of players' matches, "Prefabs/AI/Bot_Easy_Team_1" and "..._2", and the trees that drive them.
#pragma once

void RegisterOpponents();

// Looks for what would break or spoil the game: numbers that make no sense, ids that lead nowhere, offers
// that a screen couldn't show.
#pragma once

#include "content/economy/economy.h"

std::vector<Complaint> CheckEconomy(const EconomyContent& content);

// Items that the code asks for by name, and that are not in the catalogue.
std::vector<std::string> MissingItems(const Economy& economy);

// Finds mistakes that would break or spoil the game: impossible numbers, ids of unknown items, offers that a
// page couldn't display.
#pragma once

#include "content/economy/economy.h"

std::vector<Complaint> CheckEconomy(const EconomyContent& content);

// Returns the ids of items that the code refers to but that aren't in the catalogue.
std::vector<std::string> MissingItems(const Economy& economy);

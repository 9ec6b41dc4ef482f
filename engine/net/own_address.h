// The address at which other machines in the network can reach this one.
#pragma once

#include <string>

std::string OwnAddress();  // such as "192.168.1.5"; empty without a network

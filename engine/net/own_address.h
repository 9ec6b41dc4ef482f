// Where others in the network find this machine.
#pragma once

#include <string>

std::string OwnAddress();  // "192.168.1.5"; empty without a network

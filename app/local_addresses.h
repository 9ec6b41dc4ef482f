// Answers in the game's process what no server of ours answers: the pages that show whether the internet can
// be reached, the makers' web API, and the pictures of the social network.
#pragma once

void MountLocalAddresses(bool withProbes);  // the probes ask a server, when there is one

// Answers the web requests that no server of ours handles inside the game's process: pages for testing the
// internet connection, the studio's web API, and the social network's pictures.
#pragma once

// WithProbes: false if there is a server, which answers the probes.
void MountLocalAddresses(bool withProbes);

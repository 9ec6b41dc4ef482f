// Answers the web requests that no server of ours handles inside the game's process: pages for testing the
// internet connection, the studio's web API, and the social network's pictures.
#pragma once

// Pass false if the game uses a server: it answers the probes itself.
void MountLocalAddresses(bool withProbes);

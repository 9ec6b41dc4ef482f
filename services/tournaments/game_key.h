// The key by which the tournament service recognises the game before there is a session. It is a setting of
// the deployment: "TournamentGameKey" in content/Configs/Services.json, 36 characters.
#pragma once

std::string TournamentGameKey();

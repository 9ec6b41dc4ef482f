// Checks whether the start or end of a tournament has been reached. As for the service, the tournament
// includes the moment of its start, but not that of its end.
#pragma once

namespace TournamentTime {

bool HasCome(double milliseconds);  // since 1970, as stored by the service and the profile

}

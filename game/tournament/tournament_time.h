// Whether a tournament's start or end has come. The moment itself counts, as at the service: the first one
// belongs to the tournament, the last one no more.
#pragma once

namespace TournamentTime {

bool HasCome(double milliseconds);  // since 1970, as the service and the profile keep it

}

// Things that levels place: "Props/Ladder".
#pragma once

void RegisterProps();

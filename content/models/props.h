// Registers the props that levels can place, such as "Props/Ladder".
#pragma once

void RegisterProps();

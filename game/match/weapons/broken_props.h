// Breaks the level's props in all games when one game breaks them. Belongs on the match's root object.
#pragma once

#include "services/rooms/network_component.h"

class BrokenProps : public NetworkComponent {
 public:
  void Report(Vec3 place);  // the position of a prop that this game has just broken

 protected:
  void ListCalls(CallList& calls) override;

 private:
  void BreakProp(Vec3 place);
};

// Who leads while the match runs, and the pages after it: they stand between the verdict above and the
// buttons that lead through them below.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

void AddResults(SceneObject& screen);

// A page of the results: 1800 x 760 units, hidden, with an animator. The container turns it on and sends
// "LeftIn" or "RightIn", later "LeftOut" or "RightOut". The moment "FadedOut" is the last of both exits: the
// page's controller hides it then.
//
//   WidgetAnimator& page = AddResultPage(pages, "Boxes");
//   page.At("FadedOut").Add(&controller, &MatchResultsRewardsController::OnFadeOut);
WidgetAnimator& AddResultPage(SceneObject& pages, const std::string& name);

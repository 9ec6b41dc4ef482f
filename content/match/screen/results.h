// The score during the match, and the pages after it. These are between the verdict at the top and the
// buttons for changing pages at the bottom.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

void AddResults(SceneObject& screen);

// Adds a results page: 1800 x 760 units, hidden, with an animator. MatchResultsController activates the page
// and triggers "LeftIn" or "RightIn", and later "LeftOut" or "RightOut". Both exits end with the moment
// "FadedOut", when the page's own controller must hide it:
//
//   WidgetAnimator& page = AddResultPage(pages, "Boxes");
//   page.At("FadedOut").Add(&controller, &MatchResultsRewardsController::OnFadeOut);
WidgetAnimator& AddResultPage(SceneObject& pages, const std::string& name);

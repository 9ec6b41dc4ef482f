/*
 * The methods defined here have empty bodies, so calling them changes nothing.
 */
#include "game/match/loading_match.h"

void LoadingMatch::ShowLoading(const std::shared_ptr<Sprite>&) {}
void LoadingMatch::HideLoading() {}
void LoadingMatch::Close() {}
void LoadingMatch::WhenEnabled() {}
void LoadingMatch::WhenDisabled() {}
void LoadingMatch::EachFrame() {}

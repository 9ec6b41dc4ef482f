/*
 * OnKillFeed stores no line, so the per-frame step has nothing to age, and ListCalls adds no
 * calls.
 */
#include "game/match_ui/kill_feed.h"

void kv_KillFeed::OnKillFeed(const std::string&, const std::string&, const std::string&, const std::string&,
                             int, float, bool) {}
void kv_KillFeed::WhenCreated() {}
void kv_KillFeed::WhenEnabled() {}
void kv_KillFeed::WhenDisabled() {}
void kv_KillFeed::EachFrame() {}
void kv_KillFeed::ListCalls(CallList&) {}

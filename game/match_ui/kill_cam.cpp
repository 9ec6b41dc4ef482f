/*
 * Send_Target drops its ten arguments, and the creation, enabling and per-frame steps leave the
 * camera as it is.
 */
#include "game/match_ui/kill_cam.h"

void kv_KillCam::Send_Target(const std::string&, float, const std::string&, int, int, std::int64_t, int,
                             const std::string&, const std::string&, const std::string&) {}
void kv_KillCam::WhenCreated() {}
void kv_KillCam::WhenEnabled() {}
void kv_KillCam::WhenDisabled() {}
void kv_KillCam::AfterFrame() {}

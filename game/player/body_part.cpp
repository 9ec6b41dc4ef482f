#include "game/player/body_part.h"

void kv_BodyPart::GetDamage(float, const std::string&, const std::string&, const std::string&, Vec3, Vec3,
                            int, int, int) {}

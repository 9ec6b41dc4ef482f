// Chests that can be opened, named as the picture that shows them closed: "Crates/image_crate_weapon". Light
// fills them, and the child "Lid" turns on its hinge.
#pragma once

void RegisterCrates();

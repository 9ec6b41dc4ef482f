// Registers chests that can be opened. Each is named after the picture that shows it closed:
// "Crates/image_crate_weapon". They are filled with light, and their child "Lid" turns on its hinge.
#pragma once

void RegisterCrates();

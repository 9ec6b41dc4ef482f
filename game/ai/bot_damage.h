// How hard bots hit humans.
#pragma once

// The factor on a gun's damage: newcomers who lose are spared, winners are not.
float DamageFactorOfPlayer();

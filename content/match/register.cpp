/*
 * Runs the four registration functions of the match content in one fixed order.
 */
#include "content/register.h"

#include "content/match/avatars.h"
#include "content/match/kits.h"
#include "content/match/opponents.h"
#include "content/match/weapons.h"

void RegisterMatch() {
  RegisterKits();
  RegisterAvatars();
  RegisterWeapons();
  RegisterOpponents();
}

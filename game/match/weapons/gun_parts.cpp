/*
 * Hides a gun half's flash and light at the start, and hands a dropped part over to physics,
 * enabling its collider even without a body.
 */
#include "game/match/weapons/gun_parts.h"

#include "engine/physics/colliders.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/light.h"
#include "engine/picture/renderers.h"

void DoubleGunHelper::WhenStarted() {
  if (muzzleFlash) muzzleFlash->Owner().SetActive(false);
  if (lightFlash) lightFlash->SetEnabled(false);
}

void NetworkGunPart::RagdolledGun() {
  if (_bodyGunColl) _bodyGunColl->SetEnabled(true);
  if (!_bodyGun) return;
  _bodyGun->kinematic = false;
  _bodyGun->sleepThreshold = 0;
}

/*
 * Creates one bullet from a template, gives it fixed settings and keeps turning it towards the
 * target in both update steps of each frame.
 */
#include "game/match/arena/guns_fire.h"

#include "engine/scene/template.h"
#include "game/match/weapons/bullet.h"

void GunsFire::WhenStarted() {
  t_info.m_damage = 990;
  t_info.m_minDamage = 900;
  t_info.m_range = 100;
  t_info.m_effectiveRange = 90;
  t_info.m_ImpactForce = 100;
  t_info.m_MaxPenetration = 1;
  t_info.m_spread = 0.1f;
  t_info.m_speed = 100;
  t_info.m_position = Owner().Root().Position();
  t_info.m_weapinID = 1;
  t_info.m_ownername = "Player 1";
  if (!bullet) return;
  clone = &Instantiate(*bullet, Owner().Position(), kNoTurn);
  // The bullet has to face the target before SetUp() starts it off.
  Aim();
  clone->Get<kv_Bullet>()->SetUp(t_info);
}

void GunsFire::Aim() {
  if (clone && target) clone->LookAt(target->Position());
}

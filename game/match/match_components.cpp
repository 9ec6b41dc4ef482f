#include "game/match/match_components.h"

void kv_AFKDectect::WhenStarted() {}
void kv_AFKDectect::EachFrame() {}

void kv_DeathZone::WhenCreated() {}
void kv_DeathZone::WhenTriggerEntered(Collider&) {}
void kv_DeathZone::WhenTriggerLeft(Collider&) {}

void kv_CTFPlayerLogic::WhenStarted() {}

void kv_FrameRate::WhenStarted() {}
void kv_FrameRate::EachFrame() {}

std::string kv_ApplicationDataManager::FrameRate() {
  return {};
}
bool kv_ApplicationDataManager::IsDesktop() {
  return true;
}
bool kv_ApplicationDataManager::IsMobile() {
  return false;
}

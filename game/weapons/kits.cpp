/*
 * Touching a kit changes nothing here, and ListCalls() adds no calls to the list.
 */
#include "game/weapons/kits.h"

void kv_ItemManager::DisableNew(int) {}
void kv_ItemManager::DestroyGO(std::string) {}
void kv_ItemManager::ListCalls(CallList&) {}

void kv_MedicalKit::WhenTriggerEntered(Collider&) {}

void kv_AmmoKit::WhenTriggerEntered(Collider&) {}

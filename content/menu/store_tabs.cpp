/*
 * Defines the five functions for the shop's tabs with empty bodies, leaving their panels
 * unchanged.
 */
#include "content/menu/store_tabs.h"

void AddBlackMarketTab(SceneObject&, ShopView&) {}
void AddCurrencyTab(SceneObject&, ShopView&) {}
void AddBoostsTab(SceneObject&, ShopView&) {}
void AddCratesTab(SceneObject&, ShopView&) {}
void AddPacksTab(SceneObject&, ShopView&) {}

// What stands in the shop's tabs. Each function fills the panel of one.
#pragma once

class SceneObject;
class ShopView;

void AddBlackMarketTab(SceneObject& panel, ShopView& shop);
void AddCurrencyTab(SceneObject& panel, ShopView& shop);
void AddBoostsTab(SceneObject& panel, ShopView& shop);
void AddCratesTab(SceneObject& panel, ShopView& shop);
void AddPacksTab(SceneObject& panel, ShopView& shop);

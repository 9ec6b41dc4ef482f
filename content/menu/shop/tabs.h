// The contents of the shop's tabs. Each function fills the panel of one tab.
#pragma once

class SceneObject;
class ShopView;

void AddBlackMarketTab(SceneObject& panel, ShopView& shop);
void AddCurrencyTab(SceneObject& panel);
void AddBoostsTab(SceneObject& panel);
void AddCratesTab(SceneObject& panel);
void AddPacksTab(SceneObject& panel);

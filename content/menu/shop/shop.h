/*
 * Declares the function that fills the shop's page through its controller.
 */
#pragma once

class ShopController;

void AddShop(ShopController& shop);

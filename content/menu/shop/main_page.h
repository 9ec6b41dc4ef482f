/*
 * Declares one function, which takes the store's controller by reference.
 */
#pragma once

class StoreMainPageController;

void AddMainPage(StoreMainPageController& store);

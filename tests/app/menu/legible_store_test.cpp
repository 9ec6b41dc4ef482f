// All texts of the store, its popups and the tournament page can be read in every language.
#include "content/menu/visit_popups.h"
#include "game/account/purchases/purchase_context.h"
#include "game/menu/paying/offer.h"
#include "game/menu/paying/store_popups.h"
#include "tests/app/menu/legible.h"

namespace {

class LegibleStoreTest : public LegibleTest {};

TEST_P(LegibleStoreTest, EverythingCanBeRead) {
  Page("Home").SetActive(false);
  for (const char* page : {"Store", "Shop", "LeaderboardsTournament"}) ReadPage(page);
  ReadPopup<PopupPackInfoView>([](auto& popup) { FillPopup(popup.Owner()); });
  ReadPopup<PopupYourRewardView>([](auto& popup) { FillPopup(popup.Owner()); });
  OrvantaPurchaseContext::Instance();  // opens the store
  Play(0.1f);
  ReadPopup<PopupOfferView>([](auto& popup) { FillPopup(popup.Owner()); });
  EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Languages, LegibleStoreTest, kLanguages);

}

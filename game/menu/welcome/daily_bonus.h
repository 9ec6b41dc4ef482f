// A gift for each day on which the player returns, in a series of 14 days. By the server's clock, the next
// gift is available one day after the last. If the player doesn't return within two days, the series starts
// again.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "services/backend/records/player_settings_data.h"

class Button;
class ScrollView;
class Text;

// The tile of one day.
class ItemDailyBonusView : public Component {
 public:
  enum ItemDailyBonusStatus { Ready, NotReady };
  std::array<Ref<SceneObject>, 2> Status;  // shown if the gift has been claimed, or hasn't
  Ref<SceneObject> FX;                     // marks today's gift

  void UpdateView(int day, int today);
};

class PopupDailyBonusView : public HidingPopupView {
 public:
  Ref<Button> ClaimBtn;
  // Shown instead of ClaimBtn: the next gift comes when the player next starts the game, only in the career,
  // or after a countdown.
  Ref<SceneObject> onNextVisit, inCareer, nextGift;
  Ref<Text> timeToNext;
  Ref<ScrollView> ItemsScroll;
  std::vector<Ref<ItemDailyBonusView>> ItemsDailyBonus;  // starts with day 1
  Event<> OnBtnClaimClickEvent, OnUpdateViewEvent;

  void OnBtnClaimClick() { OnBtnClaimClickEvent.Raise(); }
  void OnUpdateView() { OnUpdateViewEvent.Raise(); }
};

class PopupDailyBonusController : public UIController<PopupDailyBonusView> {
 public:
  using Streak = PlayerSettingsData::DailyBonusData;
  static constexpr int kDays = 14;

  void Initialize();  // shows the popup if a gift is available; checked only once each time the game is run

  // The next day of the series, or nothing if less than a day has passed since `last`.
  static std::optional<Streak> NextDay(const Streak& last, std::int64_t now);

 protected:
  void _OnEnable() override;

 private:
  static std::optional<std::int64_t> ServerTime();  // in Unix seconds; empty until the server has answered
  void TakeStored();
  void UpdateView();
  void ShowWhatToDo();
  Routine ScrollToItemDailyBonus(int day);
  void OnBtnClaim();

  std::optional<Streak> dailyBonusData;  // the gift that the player can claim or has claimed
};

// A gift for every day on which the player comes back, on a way of fourteen days. By the server's clock: a
// day later the next one waits, after two days the way begins anew.
#pragma once

#include "game/menu/shell/shell_popups.h"
#include "services/backend/records/player_settings_data.h"

class Button;
class ScrollView;
class Text;

// One of the days.
class ItemDailyBonusView : public Component {
 public:
  enum ItemDailyBonusStatus { Ready, NotReady };
  std::array<Ref<SceneObject>, 2> Status;  // taken already, and not yet
  Ref<SceneObject> FX;                     // today's

  void UpdateView(int day, int today);
};

class PopupDailyBonusView : public HidingPopupView {
 public:
  Ref<Button> ClaimBtn;
  // In its place: the next gift comes with the next visit, only in the career, or when its time has come.
  Ref<SceneObject> onNextVisit, inCareer, nextGift;
  Ref<Text> timeToNext;
  Ref<ScrollView> ItemsScroll;
  std::vector<Ref<ItemDailyBonusView>> ItemsDailyBonus;  // day 1 first
  Event<> OnBtnClaimClickEvent, OnUpdateViewEvent;

  void OnBtnClaimClick() { OnBtnClaimClickEvent.Raise(); }
  void OnUpdateView() { OnUpdateViewEvent.Raise(); }
};

class PopupDailyBonusController : public UIController<PopupDailyBonusView> {
 public:
  using Streak = PlayerSettingsData::DailyBonusData;
  static constexpr int kDays = 14;

  void Initialize();  // shows the popup when a gift is due; decided once in each run of the game

  // None: the day isn't over yet.
  static std::optional<Streak> NextDay(const Streak& last, std::int64_t now);

 protected:
  void _OnEnable() override;

 private:
  static std::optional<std::int64_t> ServerTime();  // Unix seconds; none before the first answer
  void TakeStored();
  void UpdateView();
  void ShowWhatToDo();
  Routine ScrollToItemDailyBonus(int day);
  void OnBtnClaim();

  std::optional<Streak> dailyBonusData;  // that he may claim, or has
};

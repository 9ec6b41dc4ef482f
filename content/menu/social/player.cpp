// The profile of another player, and the questions before blocking or removing them.
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "content/menu/tournament/tournaments.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/confirm_popups.h"
#include "game/menu/parts/player_profile.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;
using namespace SocialLook;

namespace {

constexpr float kMargin = 48, kThird = 362, kBetween = 16;

// Columns count from 0 at the left, and top is measured downwards, hence the minus. Box(1, 300,
// 150) starts at 48 + 378 = 426 and covers 300 to 450 below the card's top.
Place Box(int column, float top, float height) {
  return {
      Anchor::TopLeft, {kMargin + static_cast<float>(column) * (kThird + kBetween), -top}, {kThird, height}};
}

void AddIdentity(SceneObject& card, PopupPlayerProfileView& view) {
  const Sign sign = AddSign(card, {Anchor::TopLeft, {kMargin, -kMargin}, {220, 220}}, 20);
  view.CurrentKillsign = &sign.killSign;
  view.fbImage = &sign.picture;
  view.fbMask = &sign.frame;
  view.Nickname = &PlayerName(card, "Nickname", {Anchor::TopLeft, {300, -44}, {640, 76}}, 60);
  // All four states share this place, so the view has to show one at a time. The width can be 0
  // because AddSignedWords fits the line to its text.
  const Place state{Anchor::TopLeft, {300, -132}, {0, 46}};
  view.onlineStatus = AddState(card, "onlineStatus", state, "state_online", Look::kGood);
  view.offlineStatus = AddState(card, "offlineStatus", state, "state_offline", Look::kFaintText);
  view.inLobbyStatus = AddState(card, "inLobbyStatus", state, "state_lobby", kInSquad);
  view.inMatchStatus = AddState(card, "inMatchStatus", state, "state_match", Look::kGold);
  view.Country =
      &Caption(card, "Country", {Anchor::TopRight, {-kMargin, -196}, {420, 44}}, "", 34, Anchor::Right);
  view.Country->color = Look::kFaintText;
  view.SystemTag =
      &Caption(card, "SystemTag", {Anchor::TopLeft, {300, -196}, {420, 44}}, "", kSmallest, Anchor::Left);
  view.SystemTag->color = Look::kFaintText;
  // Straddles the frame's lower right corner: the frame ends at 48 + 220 = 268 in both directions,
  // and the icon covers 232 to 280.
  view.fbIcon =
      &Picture(card, "fbIcon", {Anchor::TopLeft, {232, -232}, {48, 48}}, "Sprites/friends", Look::kGood)
           .Owner();
  Button& copy = BareButton(card, "btnCopyNickname", {Anchor::TopRight, {-150, -20}, {kFinger, kFinger}});
  Picture(copy.Owner(), "Icon", {Anchor::Center, {0, 0}, {48, 48}}, "Sprites/copy", Look::kFaintText);
  copy.OnClick.Add(&view, &PopupPlayerProfileView::OnBtnCopyNicknameClick);
}

// The three plates share the columns of Box with the deeds below, and end at 300 + 150 = 450, 20
// above the first row of those.
void AddStanding(SceneObject& card, PopupPlayerProfileView& view) {
  SceneObject& level = Plate(card, "Level", Box(0, 300, 150), Look::kInset).Owner();
  view.CurLevelText =
      &Caption(level, "CurLevelText", {Anchor::TopLeft, {24, -14}, {120, 70}}, "", 60, Anchor::Left);
  view.CurLevelText->color = Look::kAccent;
  view.CurTotalProgressText = &Caption(level, "CurTotalProgressText",
                                       {Anchor::TopRight, {-24, -26}, {180, 44}}, "", 34, Anchor::Right);
  view.progressBar = &Child<ScrollBar>(level, "progressBar");
  view.progressBar->place = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 28}, {-48, 14}};
  // The bar only displays progress, so it must not react to the pointer.
  view.progressBar->catchesPointer = false;

  SceneObject& league = Plate(card, "League", Box(1, 300, 150), Look::kInset).Owner();
  view.iconImage = &Picture(league, "iconImage", {Anchor::Left, {8, 0}, {96, 96}}, "Sprites/league");
  // The view gets the localizer and not the text, so that it can name the league by key once the
  // player is known.
  view.leagueName =
      &Localized(league, "leagueName", {Anchor::Left, {110, 28}, {244, 44}}, "", 34, Anchor::Left)
           .With<LocalizationTextUI>();
  view.ratingText =
      &Caption(league, "ratingText", {Anchor::Left, {110, -26}, {200, 52}}, "", 44, Anchor::Left);

  SceneObject& rank = Plate(card, "World", Box(2, 300, 150), Look::kInset).Owner();
  view.rank = &AddRank(rank, {Anchor::Left, {20, 0}, {110, 110}}, 52);
  ExplainShare(*view.rank, {-55, -46});
  Localized(rank, "Word", {Anchor::Left, {140, 28}, {210, 44}}, "profile_world_rank", kSmallest,
            Anchor::Left);
}

void AddDeeds(SceneObject& card, PopupPlayerProfileView& view) {
  using enum ItemStatistics::Type;
  constexpr std::array<std::pair<ItemStatistics::Type, const char*>, 6> kDeeds{
      {{NumOfBattles, "flag"},
       {NumOfWins, "trophy"},
       {ItemStatistics::Type::TimeInBattle, "clock"},
       {NumOfKills, "skull"},
       {RatingKD, "crosshair"},
       {BestScore, "star"}}};
  int number = 0;
  for (const auto& [type, icon] : kDeeds) {
    // Integer division picks the row and the remainder the column. RatingKD is number 4: row 1,
    // column 1, so its top is 470 + 140 = 610. Tiles 128 high leave 12 between rows.
    const float top = 470 + static_cast<float>(number / 3) * 140;
    view.stats.emplace_back(&AddStatistics(card, Box(number % 3, top, 128), type, icon));
    // AddStatistics makes a tile in Plate's default colour; on this card the tiles are tinted like
    // the three plates above them.
    view.stats.back()->Get<Image>()->tint = Look::kInset;
    ++number;
  }
}

void AddFriendship(SceneObject& card, PopupPlayerProfileView& view) {
  using View = PopupPlayerProfileView;
  const auto add = [&](const char* name, const char* key, const Place& place, Color color,
                       void (View::*press)()) {
    Button& button = PlainButton(card, name, place, key, color);
    button.OnClick.Add(&view, press);
    return Ref<SceneObject>(&button.Owner());
  };
  // Block and unblock share the left place, add and remove the right one. All four are created
  // active, and the view keeps their objects so that it can show one of each pair.
  const Place left{Anchor::BottomLeft, {kMargin, kMargin}, {kThird, kFinger}};
  const Place right{Anchor::BottomRight, {-kMargin, kMargin}, {2 * kThird + kBetween, kFinger}};
  view.BlockFriendButton =
      add("BlockFriendButton", "player_block", left, Look::kButton, &View::OnBtnBlockFriendClick);
  view.UnblockFriendButton =
      add("UnblockFriendButton", "player_unblock", left, Look::kButton, &View::OnBtnUnblockFriendClick);
  view.AddToFriendsButton =
      add("AddToFriendsButton", "player_add", right, Look::kAccent, &View::OnBtnAddToFriendsClick);
  view.RemoveFromFriendsButton = add("RemoveFromFriendsButton", "player_remove", right, Look::kButton,
                                     &View::OnBtnRemoveFromFriendsClick);
  // Read back from the button just stored, so this has to follow the assignment above.
  view.removeText = view.RemoveFromFriendsButton->GetBelow<LocalizationTextUI>(true);
}

// View needs no common base class, but must have the sign, picture, mask and name fields set
// below, with these names, and the methods Close and Agree.
template <class View>
void AddQuestion(SceneObject& popups, const char* titleKey, const char* textKey, const char* buttonKey) {
  const auto [view, card] = AddPopup<View>(popups, {900, 480}, titleKey);
  const Sign sign = AddSign(card, {Anchor::TopLeft, {kMargin, -140}, {150, 150}}, 14);
  view.killsignIcon = &sign.killSign;
  view.fbProfilePicture = &sign.picture;
  view.fbProfilePictureMask = &sign.frame;
  view.nickNameText = &PlayerName(card, "nickNameText", {Anchor::TopLeft, {224, -140}, {620, 60}}, 44);
  Text& text =
      Localized(card, "Text", {Anchor::TopLeft, {224, -204}, {620, 90}}, textKey, kSmallest, Anchor::TopLeft);
  text.wraps = true;
  text.color = Look::kFaintText;
  Answer(card, Anchor::BottomLeft, "btnCancel", "player_cancel").OnClick.Add(&view, &View::Close);
  Answer(card, Anchor::BottomRight, "btnConfirm", buttonKey).OnClick.Add(&view, &View::Agree);
}

}

void AddPlayerProfile(SceneObject& popups) {
  const auto [view, card] = AddPopup<PopupPlayerProfileView>(popups, {1212, 920}, "");
  // Everything about the player hangs under this one object, so the view can hide it as a whole
  // while the loading sign on the card stays visible.
  SceneObject& list = card.AddChild("list");
  PlaceOf(list) = Place();
  view.list = &list;
  view.loading = &Busy(card);
  AddIdentity(list, view);
  AddStanding(list, view);
  AddDeeds(list, view);
  AddFriendship(list, view);
  // The questions are popups of their own beside the profile, not parts of its card. Each title
  // reuses the key of the profile button that it belongs to.
  AddQuestion<PopupBlockPlayerView>(popups, "player_block", "player_block_text", "player_block");
  AddQuestion<PopupDeleteFriendView>(popups, "player_remove", "player_remove_text", "player_remove_short");
}

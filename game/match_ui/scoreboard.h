// The table of all players: one looks at it during the match, and it is the first page after it, where it
// also tells who has won.
#pragma once

#include "engine/storage/picture.h"
#include "game/framework/core/ui_controller.h"
#include "game/match/game_modes.h"
#include "services/rooms/player.h"

class Image;
class Template;
class Text;
class kv_RoomMenu;

// One player's row.
class PopupResultsItemView : public UIView {
 public:
  int Team = 0;  // 0: there are none; 1: one's own, also against the monsters; 2: the other one
  Ref<Text> _posNumber, _name, _curLevel, _kills, _score;
  Ref<Text> _deaths, _assistScore, time, wave;  // each mode lacks some of them
  Ref<Image> _killSign, _fbImage;
  Ref<SceneObject> _fbMask;   // the frame of the profile picture
  Ref<SceneObject> _youGO;    // marks one's own row
  Ref<SceneObject> BadgeMVP;  // may be absent
  std::string AvatarUrl, PlayFabId;

  void SetCurLevel(int level);  // negative: it isn't shown
  void UpdateView(const std::string& killSign, const std::string& killSignColor, const std::string& avatarUrl,
                  const std::string& playFabId);
  void OnMoreOptionsClick();  // the player's profile

 protected:
  void WhenCreated() override;

 private:
  void OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);
};

// They only mark the layouts of the table.
class DeathMatchResults : public Component {};
class TeamDeathMatchResults : public Component {};
class GravemoorMatchResults : public Component {};

class PopupResultsView : public UIView {
 public:
  struct Rows {  // what they are made from, and below what; the first stands one step below the template
    std::shared_ptr<Template> row;
    Ref<SceneObject> table;
  };
  Ref<DeathMatchResults> _deathMatchResults;
  Ref<TeamDeathMatchResults> _teamDeathMatchResults;
  Ref<GravemoorMatchResults> _gravemoorMatchResults;
  Rows itemView;                   // without teams
  Rows redItemView, blueItemView;  // the other team, and one's own
  Rows itemViewGravemoor;
  Ref<Text> redScoreText, blueScoreText, playersScoreText, morkinsScoreText;  // may be absent, as all below
  Ref<SceneObject> firstPlace_DM, secondPlace_DM, thirdPlace_DM;
  Ref<SceneObject> GvRecordWorld, GvRecordPersonal;

  void SwitchView(GameMode mode);
};

class PopupResultsController : public UIController<PopupResultsView> {
 public:
  enum class PlayerStatus { Boss, Loser, Man };  // won, lost, a draw

  bool MatchResults = false;  // the page after the match, which judges it
  int posYdY = 120;           // from row to row, in units; negative: downwards
  int maxPlayers = 8;
  Ref<kv_RoomMenu> _roomMenu;  // none: the one of the scene

  PlayerStatus UpdateView();  // fills the table anew
  void OnFadeOut();

 protected:
  void OnCreate() override;
  void _OnEnable() override;

 private:
  using PlayerList = std::vector<PlayerPtr>;

  Routine FollowMatch();
  kv_RoomMenu* RoomMenu();
  bool IsTournament();
  void JudgeTeams();
  void JudgeMonsterMatch();
  void JudgeDeathMatch();
  int LocalPlace() const;
  void SetPlayersList();
  void CreateRows(const PopupResultsView::Rows& rows, int team, int count);
  void UpdatePlayersList();
  void UpdateItems(const PlayerList& list, int team);
  void UpdateItem(PopupResultsItemView& row, const Player& player);

  std::vector<Ref<PopupResultsItemView>> _itemsPopup;
  PlayerList _sortedPlayerlist;                       // everybody
  PlayerList _sortedPlayerlist1, _sortedPlayerlist2;  // one's own team and the other one
  GameMode mode = GameMode::FFA;
  PlayerStatus playerStatus = PlayerStatus::Man;
  std::optional<bool> isTournament;  // the room that tells it is gone before the pages are
};

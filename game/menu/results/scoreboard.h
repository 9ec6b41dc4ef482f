// The table of all players. It can be opened during a match, and is the first page after it. There, it also
// shows who has won.
#pragma once

#include "engine/storage/picture.h"
#include "game/framework/core/ui_controller.h"
#include "game/framework/rooms/game_modes.h"
#include "services/rooms/player.h"

class Image;
class Template;
class Text;
class kv_RoomMenu;

// The row of one player.
class PopupResultsItemView : public UIView {
 public:
  int Team = 0;  // 0: no teams; 1: own team, also against monsters; 2: the other team
  Ref<Text> _posNumber, _name, _curLevel, _kills, _score;
  Ref<Text> _deaths, _assistScore, time, wave;  // each mode uses only some of them
  Ref<Image> _killSign, _fbImage;
  Ref<SceneObject> _fbMask;   // the frame of the profile picture
  Ref<SceneObject> _youGO;    // marks the local player's row
  Ref<SceneObject> BadgeMVP;  // may be null
  std::string AvatarUrl, PlayFabId;

  void SetCurLevel(int level);  // hides a negative level
  void UpdateView(const std::string& killSign, const std::string& killSignColor, const std::string& avatarUrl,
                  const std::string& playFabId);
  void OnMoreOptionsClick();  // opens the player's profile

 protected:
  void WhenCreated() override;

 private:
  void OnProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);
};

// These components only mark the layouts of the table.
class DeathMatchResults : public Component {};
class TeamDeathMatchResults : public Component {};
class GravemoorMatchResults : public Component {};

class PopupResultsView : public UIView {
 public:
  // The template of the rows and their parent; the first row is one step below the template's position.
  struct Rows {
    std::shared_ptr<Template> row;
    Ref<SceneObject> table;
  };
  Ref<DeathMatchResults> _deathMatchResults;
  Ref<TeamDeathMatchResults> _teamDeathMatchResults;
  Ref<GravemoorMatchResults> _gravemoorMatchResults;
  Rows itemView;                   // for matches without teams
  Rows redItemView, blueItemView;  // for the other team, and for the player's own
  Rows itemViewGravemoor;
  // May be null, like all widgets below.
  Ref<Text> redScoreText, blueScoreText, playersScoreText, morkinsScoreText;
  Ref<SceneObject> firstPlace_DM, secondPlace_DM, thirdPlace_DM;
  Ref<SceneObject> GvRecordWorld, GvRecordPersonal;

  void SwitchView(GameMode mode);
};

class PopupResultsController : public UIController<PopupResultsView> {
 public:
  enum class PlayerStatus { Boss, Loser, Man };  // victory, defeat, draw

  bool MatchResults = false;  // true on the page after the match, which shows who has won
  int posYdY = 120;           // distance between rows, in canvas units; negative: downwards
  int maxPlayers = 8;
  Ref<kv_RoomMenu> _roomMenu;  // null: the scene's

  PlayerStatus UpdateView();  // updates the table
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
  PlayerList _sortedPlayerlist;                       // all players
  PlayerList _sortedPlayerlist1, _sortedPlayerlist2;  // the player's own team, and the other one
  GameMode mode = GameMode::FFA;
  PlayerStatus playerStatus = PlayerStatus::Man;
  std::optional<bool> isTournament;          // stored, because the room is left before the pages are closed
  std::set<std::string> requestedPictures_;  // addresses, including failed ones
};

// A player's row on a leaderboard. The level and the kill sign appear later, because RequestNext loads the
// details of one player at a time.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/backend/records.h"

class Image;
class Text;
class Texture;
class TournamentBadge;
struct AnotherPlayerInfo;

class LeaderboardItem : public Component {
 public:
  enum class Status { None, Waiting, Loading, Loaded };

  Ref<TournamentBadge> rank;  // may be null; positionText then shows the rank
  Ref<Text> positionText;
  Ref<SceneObject> Player, Separator;  // only one of them is shown
  Ref<Image> killsign, photoImg;       // photoImg: their profile picture, which replaces the kill sign
  Ref<SceneObject> photo;
  Ref<Image> leagueIcon;  // may be null
  Ref<Text> nickname, rating, currentLevel;
  Ref<SceneObject> bgMe;  // highlights the local player's row

  // `score25` is the 25th player's score, or 0 if there is none. For players further down, the row shows
  // their score as a percentage of it instead of a rank.
  void SetData(const LeaderboardEntry& entry, int score25);
  void SetSeparator();
  bool IsMe() const { return me; }
  const std::string& PlayFabId() const { return playFabId; }

  // Requests the details of the first row that has none yet. Called every 2 seconds.
  static void RequestNext(std::span<const Ref<LeaderboardItem>> rows);

  void OnMoreOptionsClick();  // opens the player's profile

 protected:
  void WhenEnabled() override;

 private:
  bool RequestData();  // returns true if it sent a request
  void ShowRank(const LeaderboardEntry& entry, int score25);
  void UpdateView(const std::string& sign, const std::string& color, int level);
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  std::string playFabId, avatarUrl;
  Status CurrentStatus = Status::None;
  bool me = false;
};

// A player's row on the boards of the best. His level and kill sign come later, since one question is asked
// every two seconds, whatever the number of rows.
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

  Ref<TournamentBadge> rank;           // his place; none: it is written into
  Ref<Text> positionText;              // this
  Ref<SceneObject> Player, Separator;  // one of them is shown
  Ref<Image> killsign, photoImg;       // his picture takes the sign's place
  Ref<SceneObject> photo;
  Ref<Image> leagueIcon;  // may be none
  Ref<Text> nickname, rating, currentLevel;
  Ref<SceneObject> bgMe;  // behind the player's own row

  // The 25th one's points tell what share the player has, if he stands further down. A position below 0: he
  // has none.
  void SetData(const LeaderboardEntry& entry, int score25);
  void SetSeparator();
  bool IsMe() const { return me; }
  const std::string& PlayFabId() const { return playFabId; }

  // Asks for the details of the first rows that lack them, up to one question.
  static void RequestNext(std::span<const Ref<LeaderboardItem>> rows);

  void OnMoreOptionsClick();  // shows his profile

 protected:
  void WhenEnabled() override;

 private:
  bool RequestData();  // whether a question was sent
  void ShowRank(const LeaderboardEntry& entry, int score25);
  void UpdateView(const std::string& sign, const std::string& color, int level);
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& picture);

  std::string playFabId, avatarUrl;
  Status CurrentStatus = Status::None;
  bool me = false;
};

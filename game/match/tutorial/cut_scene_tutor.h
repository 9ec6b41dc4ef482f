// Directs a new player's first match: a film, then lessons in looking around, walking and shooting, then back
// to the menu. The player is alone in an offline room.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

class AudioSource;
class BirdFlock;
class CameraFade;
class Canvas;
class LocalizationTextUI;
class OffScreenTargetCanvas;
class OnScreenTargetCanvas;
class PerRendererData;
class PlayVideoClip;
class SkinnedMeshManager;
class SkinnedRenderer;
class TouchButton;
class TouchPad;
class TouchStick;
class WidgetAnimator;
class kv_Crosshair;
class kv_GameManager;
class kv_GunManager;
class kv_PlayerMovement;
class kv_RoomMenu;

class CutScene_Tutor : public Component {
 public:
  // Part_0: looking around. Part_1: walking. Part_2: shooting. Part_3: the end.
  enum class CutScenePart { Part_WeitPlayer, Part_0, Part_1, Part_2, Part_3 };

  // Set when the scene is built.
  struct part_Base_Source {
    Ref<BirdFlock> LandingSpotScene;  // birds that fly up when the player first aims at a target; may be null
    Ref<kv_Crosshair> Crosshair;
    Ref<OnScreenTargetCanvas> target1, target2;  // marks on the visible targets
    Ref<OffScreenTargetCanvas> target0;          // the arrow at the screen's edge, for a target out of view
    Ref<CameraFade> FadeBlack;
    Ref<SceneObject> BaseTargetGlow;             // marks the place to walk to
    Ref<SceneObject> PlayerControlPanel;         // the root of the touch controls
    Ref<Canvas> PlayerControlCamera;             // the canvas of the touch controls
    Ref<TouchStick> PlayerControlJoystick_Left;  // the stick for walking
    Ref<TouchPad> PlayerControlJoystick_Right;   // the area for looking around
    Ref<SkinnedMeshManager> BannetDecal;         // shows bullet holes on the cloth banner; may be null
    Ref<SkinnedRenderer> BannetMesh;
    Ref<PerRendererData> BannetTatoo;
    Ref<SceneObject> GameAIM, GameHUD_Weapons, ResultPanel;
    Ref<WidgetAnimator> TopHint;  // the banner with the current task; has the triggers "Switch" and "Ending"
    Ref<LocalizationTextUI> TopHintText;
    Ref<SceneObject> MoveHelp, RotationHelp, ShowDevice;  // show which keys or gestures to use
    Ref<SceneObject> Endscreen;                           // congratulates the player
  };
  struct part0_Source {
    Ref<SceneObject> MoveTarget_01;  // the place to walk to
    std::string CurTopHint;          // the text key of the task
  };
  struct part1_Source {
    std::string CurTopHint;
  };
  struct part2_Source {
    std::string CurTopHint;
    Ref<SceneObject> target1, target2;  // the targets to shoot
  };
  Ref<PlayVideoClip> KSZone;
  float EndTimeIntroClip = 30;  // seconds until the controls appear: the film's length
  Ref<kv_GameManager> gameManager;
  Ref<Canvas> GUICamera;  // the match's interface
  Ref<AudioSource> MusicSource;
  part_Base_Source Part_Source;
  part0_Source Part0_Source;
  part1_Source Part1_Source;
  part2_Source Part2_Source;

  CutScenePart Step() const { return _cutScenePart; }

  void OnFinishIntro();           // called when the film has ended
  void MoveHelp(bool shown);      // shows or hides the help for walking
  void RotationHelp(bool shown);  // shows or hides the help for looking around
  void HideDivice();              // hides the first picture, so that Part_0 can begin

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void EachFrame() override;
  void WhenDestroyed() override;

 private:
  Routine AfterStart(float t);
  Routine MusicSourcePlay(float t);
  Routine TopHint(float t, std::string hint);
  Routine Fade(float in, float hold, float out);
  Routine _part_0_start(float t);
  Routine _part_1_start(float t);
  Routine _part_2_start(float t);
  Routine _part_3_start(float t);

  void PrepareCloth() const;
  bool FindAvatar();
  void GiveGun() const;
  void SetVolume(float volume) const;  // sets the volume of the avatar's sounds
  void LetWalk(bool can) const;
  void HideButtons() const;
  bool FacesMarker() const;
  void FollowWalk();
  void FollowShots();

  CutScenePart _cutScenePart = CutScenePart::Part_WeitPlayer;
  CutScenePart _oldPart = CutScenePart::Part_0;                         // where to continue with a new avatar
  bool Part_0 = false, Part_1 = false, Part_2 = false, Part_3 = false;  // whether each part has started
  bool part_0 = false, part_1 = false, part_2 = false;                  // whether each part is fully set up
  bool useRotation = false;  // whether the player has looked around
  Ref<kv_RoomMenu> roomMenu;
  Ref<kv_PlayerMovement> m_movement;
  Ref<kv_GunManager> m_gunManager;
  std::vector<Ref<AudioSource>> temp;  // the avatar's sounds
  std::vector<Ref<TouchButton>> PlayerControlButton;
};

// Directs a newcomer's first match: a film, then to look around, to walk and to shoot, and home. He is alone
// in a room of his own.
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
  // Parts 0 to 2: he looks around, walks and shoots.
  enum class CutScenePart { Part_WeitPlayer, Part_0, Part_1, Part_2, Part_3 };

  // Set when the scene is put together.
  struct part_Base_Source {
    Ref<BirdFlock> LandingSpotScene;  // flies up at the first aim; may be none
    Ref<kv_Crosshair> Crosshair;
    Ref<OnScreenTargetCanvas> target1, target2;  // marks
    Ref<OffScreenTargetCanvas> target0;          // the pointer at the screen's edge
    Ref<CameraFade> FadeBlack;
    Ref<SceneObject> BaseTargetGlow;             // shines where he shall go
    Ref<SceneObject> PlayerControlPanel;         // the root of the touch controls
    Ref<Canvas> PlayerControlCamera;             // on which they lie
    Ref<TouchStick> PlayerControlJoystick_Left;  // walks
    Ref<TouchPad> PlayerControlJoystick_Right;   // looks around
    Ref<SkinnedMeshManager> BannetDecal;         // a cloth that keeps the marks of shots; may be none
    Ref<SkinnedRenderer> BannetMesh;
    Ref<PerRendererData> BannetTatoo;
    Ref<SceneObject> GameAIM, GameHUD_Weapons, ResultPanel;
    Ref<WidgetAnimator> TopHint;  // the banner; knows "Switch" and "Ending"
    Ref<LocalizationTextUI> TopHintText;
    Ref<SceneObject> MoveHelp, RotationHelp, ShowDevice;  // which keys or fingers do it
    Ref<SceneObject> Endscreen;                           // praises him
  };
  struct part0_Source {
    Ref<SceneObject> MoveTarget_01;  // where he shall go
    std::string CurTopHint;          // the text's key, as for the other steps
  };
  struct part1_Source {
    std::string CurTopHint;
  };
  struct part2_Source {
    std::string CurTopHint;
    Ref<SceneObject> target1, target2;  // what he shall shoot
  };
  Ref<PlayVideoClip> KSZone;
  float EndTimeIntroClip = 30;  // seconds until the controls can be seen: as long as the film
  Ref<kv_GameManager> gameManager;
  Ref<Canvas> GUICamera;  // the match's interface
  Ref<AudioSource> MusicSource;
  part_Base_Source Part_Source;
  part0_Source Part0_Source;
  part1_Source Part1_Source;
  part2_Source Part2_Source;

  CutScenePart Step() const { return _cutScenePart; }

  void OnFinishIntro();           // the film is over
  void MoveHelp(bool shown);      // false: he walks
  void RotationHelp(bool shown);  // false: he looks around
  void HideDivice();              // the first picture, which holds up the first step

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
  void SetVolume(float volume) const;  // of the avatar
  void LetWalk(bool can) const;
  void HideButtons() const;
  bool FacesMarker() const;
  void FollowWalk();
  void FollowShots();

  CutScenePart _cutScenePart = CutScenePart::Part_WeitPlayer;
  CutScenePart _oldPart = CutScenePart::Part_0;                         // where the next avatar goes on
  bool Part_0 = false, Part_1 = false, Part_2 = false, Part_3 = false;  // the step has begun
  bool part_0 = false, part_1 = false, part_2 = false;                  // it is prepared
  bool useRotation = false;                                             // he has looked around
  Ref<kv_RoomMenu> roomMenu;
  Ref<kv_PlayerMovement> m_movement;
  Ref<kv_GunManager> m_gunManager;
  std::vector<Ref<AudioSource>> temp;  // the avatar's
  std::vector<Ref<TouchButton>> PlayerControlButton;
};

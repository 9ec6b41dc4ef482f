// How the player looks around and aims. Every change is stored.
#pragma once

#include "game/framework/core/observable.h"

class InputSettings : public DomainObject {
 public:
  float SensivityX() const { return _sensivityX; }
  float SensivityY() const { return _sensivityY; }
  void SetSensivityX(float value) { Set(_sensivityX, value); }
  void SetSensivityY(float value) { Set(_sensivityY, value); }
  // Tournaments allow no aids.
  bool AutoAim() const { return lessonAids.value_or(_autoAim && !isTournament); }
  bool AutoAttack() const { return lessonAids.value_or(_autoAttack && !isTournament); }
  void SetAutoAim(bool value) { Set(_autoAim, value); }
  void SetAutoAttack(bool value) { Set(_autoAttack, value); }
  bool InvAxisX() const { return _invAxisX; }
  bool InvAxisY() const { return _invAxisY; }
  void SetInvAxisX(bool value) { Set(_invAxisX, value); }
  void SetInvAxisY(bool value) { Set(_invAxisY, value); }
  bool IsTournament() const { return isTournament; }
  void SetIsTournament(bool value) { isTournament = value; }  // neither stored nor told
  std::optional<bool> lessonAids;  // both, in place of what he has chosen; neither stored nor told
  bool AidsAreGiven() const { return isTournament || lessonAids; }

  // On a touch screen the game helps to aim and fire. With a mouse the first click would do nothing, so there
  // it doesn't, unless the player has chosen. Before the settings are first loaded.
  static void StartWithoutAids();
  void Save();
  void Load();

 private:
  template <class T>
  void Set(T& field, T value) {
    field = value;
    CommitAndNotify();
  }
  float _sensivityX = 30, _sensivityY = 30;
  bool _autoAim = true, _autoAttack = true;
  bool isTournament = true;  // until the profile or the tutorial says otherwise
  bool _invAxisX = false, _invAxisY = false;
};

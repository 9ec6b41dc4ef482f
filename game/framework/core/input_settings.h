// How the player looks around and aims. Every change is saved.
#pragma once

#include "game/framework/core/observable.h"

class InputSettings : public DomainObject {
 public:
  float SensivityX() const { return _sensivityX; }
  float SensivityY() const { return _sensivityY; }
  void SetSensivityX(float value) { Set(_sensivityX, value); }
  void SetSensivityY(float value) { Set(_sensivityY, value); }
  // The player's choice of aim assists. Tournaments disable both. If tutorialAssists is set, it overrides
  // all this.
  bool AutoAim() const { return tutorialAssists.value_or(_autoAim && !isTournament); }
  bool AutoAttack() const { return tutorialAssists.value_or(_autoAttack && !isTournament); }
  void SetAutoAim(bool value);
  void SetAutoAttack(bool value);
  bool InvAxisX() const { return _invAxisX; }
  bool InvAxisY() const { return _invAxisY; }
  void SetInvAxisX(bool value) { Set(_invAxisX, value); }
  void SetInvAxisY(bool value) { Set(_invAxisY, value); }
  bool IsTournament() const { return isTournament; }
  void SetIsTournament(bool value) { isTournament = value; }  // neither saved nor reported to observers
  std::optional<bool> tutorialAssists;  // turns both on or off; neither saved nor reported to observers
  bool AssistsAreFixed() const { return isTournament || tutorialAssists; }

  // Turns each assist on or off, unless the player has already chosen. They are meant for touch screens:
  // with auto-attack, guns fire only at targets, so the first click of a player with a mouse would seem to do
  // nothing. Call this before the settings are first loaded.
  static void ProposeAssists(bool on);
  void ResetAssists(bool on);  // turns both on or off, and forgets what the player has chosen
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
  bool isTournament = true;  // true until the profile or the tutorial sets it
  bool _invAxisX = false, _invAxisY = false;
};

/*
 * Loads both settings on construction and saves whichever one reports a change. Loading notifies
 * nobody, so it doesn't cause a save.
 */
#include "game/framework/core/app_model.h"

AppModel::AppModel() {
  _inputSetting.AddObserver(*this);
  _audioSettings.AddObserver(*this);
  _inputSetting.Load();
  _audioSettings.Load();
}

void AppModel::Apply() {
  _inputSetting.CommitAndNotify();
  _audioSettings.CommitAndNotify();
}

void AppModel::OnObjectChanged(Observable& observable) {
  if (&observable == &_inputSetting) _inputSetting.Save();
  if (&observable == &_audioSettings) _audioSettings.Save();
}

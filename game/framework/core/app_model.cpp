#include "game/framework/core/app_model.h"

#include "game/backend/inventory/wallet.h"

AppModel::AppModel() : _wallet(std::make_shared<::Wallet>()) {
  _inputSetting.AddObserver(*this);
  _audioSettings.AddObserver(*this);
  _wallet->AddObserver(*this);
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

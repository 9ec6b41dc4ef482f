// The picture quality.
#pragma once

#include "game/framework/core/observable.h"

// Notifies its observers at each set, even if the value is unchanged. Values aren't checked, and
// the class itself doesn't store them.
class GraphicSettings : public DomainObject {
 public:
  int Quality() const { return _quality; }
  int Anisotropic() const { return _anisotropic; }
  void SetQuality(int value) { _quality = value, CommitAndNotify(); }
  void SetAnisotropic(int value) { _anisotropic = value, CommitAndNotify(); }

 private:
  int _quality = 1, _anisotropic = 0;
};

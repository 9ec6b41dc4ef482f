/*
 * Caches the shared parent, and prefers an existing object of that name to a new one.
 */
#include "game/framework/core/singletons.h"

SceneObject& SharedBaseObject() {
  static Ref<SceneObject> base;
  if (!base) base = Ref<SceneObject>(FindByName(COMPANY_NAME));
  if (!base) {
    base = Ref<SceneObject>(&Create(COMPANY_NAME));
    KeepAcrossScenes(*base);
  }
  return *base;
}

#include "content/content.h"

#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"

void RegisterContent() {
  Scenes::Register(Application::Name(), [] { Create(Application::Name()); });
}

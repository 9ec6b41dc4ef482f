#include "content/content.h"

#include "content/models/effects.h"
#include "content/models/figures.h"
#include "content/models/guns.h"
#include "content/models/model_book.h"
#include "content/models/props.h"
#include "content/widgets_page.h"
#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"

void RegisterContent() {
  RegisterModels();
  RegisterFigures();
  RegisterGuns();
  RegisterProps();
  RegisterEffects();
  Scenes::Register(Application::Name(), [] { Create(Application::Name()); });
  Scenes::Register("Widgets", BuildWidgetsPage);
}

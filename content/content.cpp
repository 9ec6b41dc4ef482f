#include "content/content.h"

#include "content/models/model_book.h"
#include "content/register.h"
#include "content/texts.h"

void RegisterContent() {
  RegisterTexts();
  RegisterScenes();  // The first registered scene is the one that the game starts with.
  RegisterModels();
  RegisterMatch();
  RegisterMatchScreens();
  ModelBook::Shared().CheckPaths();
}

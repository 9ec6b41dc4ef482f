#include "content/content.h"

#include "content/models/model_book.h"
#include "content/register.h"
#include "content/texts.h"

void RegisterContent() {
  RegisterTexts();
  RegisterScenes();  // the game begins in the first one
  RegisterModels();
  RegisterMatch();
  RegisterMatchScreens();
  ModelBook::Shared().CheckPaths();
}

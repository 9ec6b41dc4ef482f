/*
 * Asks the application to quit when Escape is pressed.
 */
#include "game/framework/scene/helpers/marks.h"

#include "engine/input/input.h"
#include "engine/scene/application.h"

void QuitOnEscapeOrBack::EachFrame() {
  if (Input::Pressed(Key::Escape)) Application::Quit();
}

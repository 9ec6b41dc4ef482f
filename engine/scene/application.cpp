/*
 * Keeps the pause and quit state. While a frame runs, Quit only notes the wish, and QuitIfDue at
 * the frame's end carries it out; otherwise it happens at once.
 */
#include "engine/scene/application.h"

#include "engine/scene/frame.h"
#include "engine/scene/life.h"

namespace {

bool paused = false, quitAsked = false, hasQuit = false;

void EndEverything() {
  Application::SetPaused(true);
  // Set before the quitting and destroying hooks run, so a call of Quit in one of them doesn't end
  // everything again.
  hasQuit = true;
  Life::TellQuitting();
  Life::EndScene();
  Life::EndPersistent();
  Application::OnStoresDue.Raise();
}

}

namespace Application {

Event<> OnLoaded, OnStoresDue;

const std::string& Name() {
  static const std::string name = ROOKFALL_NAME;
  return name;
}
const std::string& VersionText() {
  static const std::string text = ROOKFALL_VERSION;
  return text;
}
const ::Version& Version() {
  static const ::Version version = ::Version::From(VersionText()).value();
  return version;
}

void SetPaused(bool nowPaused) {
  if (std::exchange(paused, nowPaused) != nowPaused) Life::TellPaused(nowPaused);
}
bool IsPaused() {
  return paused;
}

void Quit() {
  quitAsked = true;
  if (!Frame::IsRunning()) QuitIfDue();
}
bool HasQuit() {
  return hasQuit;
}
void QuitIfDue() {
  if (quitAsked && !hasQuit) EndEverything();
}

}

// What players may be called, apart from what the service decides: the length, and that a name is free.
#pragma once

#include <string>

class SceneObject;

// No bot's name, since hits and kills are counted by name, and no insult.
bool MayBeCalled(const std::string& name);

// In the words of a hint. The error is the service's, 0 without one.
void TellWhyRefused(SceneObject& hint, const std::string& name, int error);

/*
 * Keeps a list of the enabled lights, in the order of enabling.
 */
#include "engine/picture/light.h"

namespace {

std::vector<Light*> lights;  // the enabled ones

}

const std::vector<Light*>& Light::All() {
  return lights;
}
void Light::WhenEnabled() {
  lights.push_back(this);
}
void Light::WhenDisabled() {
  std::erase(lights, this);
}

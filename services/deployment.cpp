/*
 * Reads the settings from one file, or gives empty ones instead.
 */
#include "services/deployment.h"

#include "engine/storage/json_kind.h"

Deployment ReadDeployment() {
  return Resources::ReadFile<Deployment>("Configs/Services").value_or(Deployment());
}

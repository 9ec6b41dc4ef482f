/*
 * Equips a figure as a preview: its look and its guns work with the same settings storage and the
 * same body.
 */
#include "content/own_figure.h"

#include "content/models/figures.h"
#include "game/account/character/customization.h"
#include "game/account/character/player_settings_storage.h"
#include "game/match/weapons/gun_manager.h"

Customization& AddOwnFigure(SceneObject& figure, SceneObject& body, PlayerSettingsStorage* storage) {
  // Without a given storage, the figure gets its own, which belongs to its object.
  if (!storage) {
    storage = &figure.Add<PlayerSettingsStorage>();
    // Disabled, because it would otherwise take data that is meant for other objects.
    storage->SetEnabled(false);
  }
  auto& look = figure.Add<Customization>();
  look.isPreview = true;
  look.hairGradient = look.beardGradient = HairTones();
  look.playerSettingsStorage = storage;
  look.networkModelContainer = &body;
  // Added after the look, because it needs a pointer to it.
  auto& guns = figure.Add<kv_GunManager>();
  guns.isPreview = true;
  guns.animatorContainer = &body;
  guns.customization = &look;
  guns.settingsStorage = storage;
  return look;
}

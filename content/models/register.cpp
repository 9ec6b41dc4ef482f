/*
 * Runs the registration of each kind of model in turn, so that callers need only one function; a
 * new kind has to be added here.
 */
#include "content/register.h"

#include "content/models/crates.h"
#include "content/models/effects.h"
#include "content/models/figures.h"
#include "content/models/gun_moves.h"
#include "content/models/guns.h"
#include "content/models/model_book.h"
#include "content/models/paintings.h"
#include "content/models/props.h"

void RegisterModels() {
  RegisterClothes();
  RegisterFigures();
  RegisterGuns();
  RegisterGunMoves();
  RegisterProps();
  RegisterCrates();
  RegisterPaintings();
  RegisterEffects();
}

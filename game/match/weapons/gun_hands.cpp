/*
 * Finds the places in a character's hands by name and hangs weapon models there. PutIntoHands()
 * splits a model for both hands into halves and sends each to its own side; anything else goes to
 * the hand given. The places come from GunHands::Find(), which also swaps the sides where needed.
 */
#include "game/match/weapons/gun_hands.h"

#include "engine/base/text.h"
#include "engine/picture/renderers.h"
#include "game/match/weapons/gun.h"
#include "game/widgets/scene_tools.h"

namespace {

GunHand FindHand(const SceneObject& character, const std::string& side) {
  const auto find = [&side](const SceneObject* above, const char* place) {
    return TransformDeepChildExtension::FindDeepChild(above, place + side);
  };
  SceneObject* body = find(&character, "additional_facilities_test_");
  return {body, find(body, "breechblock_test_"), find(body, "magazine_test_")};
}

}

GunHands GunHands::Find(const SceneObject& character, const std::string& characterName) {
  GunHands hands{FindHand(character, "R"), FindHand(character, "L")};
  if (AreSwapped(characterName)) std::swap(hands.right, hands.left);
  return hands;
}
bool GunHands::AreSwapped(const std::string& characterName) {
  return characterName == "Character_13" || characterName == "Character_14";
}

GunHalves HalvesOf(const SceneObject& model) {
  GunHalves halves;
  for (SceneObject* piece : model.Children()) {
    // The left mark is tested first, so a name with both marks counts as left. If several children
    // match one side, the last one wins.
    if (piece->name.find("_L") != std::string::npos) {
      halves.left = piece;
    } else if (piece->name.find("_R") != std::string::npos) {
      halves.right = piece;
    }
  }
  return halves;
}

void AttachTo(Ref<SceneObject> place, Ref<SceneObject> part) {
  if (!place || !part) return;
  part->SetParent(place.Get(), Keep::LocalPose);
  part->SetLocalPose(Vec3(0), kNoTurn);
}

namespace {

void AttachPiece(SceneObject& piece, const GunHand& hand) {
  piece.SetParent(hand.body.Get(), Keep::LocalPose);
  AttachTo(hand.breechblock, piece.FindChild("breechblock"));
  AttachTo(hand.magazine, piece.FindChild("magazine"));
}

}

void PutIntoHands(SceneObject& model, const GunHands& hands, const GunHand& hand) {
  const GunHalves halves = HalvesOf(model);
  if (!halves) return AttachPiece(model, hand);
  if (halves.right) AttachPiece(*halves.right, hands.right);
  if (halves.left) AttachPiece(*halves.left, hands.left);
}
void PutIntoHands(kv_Gun& gun, const GunHands& hands) {
  PutIntoHands(gun.Owner(), hands, gun.Is(kv_Gun::weaponType::Knife) ? hands.left : hands.right);
}

bool ChangeGunSkin(SceneObject& model, const std::string& skinPrefix, const std::string& weaponType) {
  const auto renderers = model.GetAllBelow<MeshRenderer>(true);
  for (MeshRenderer* const renderer : renderers) {
    const auto worn = renderer->SharedMaterial();
    if (!worn) continue;
    std::string name = Replace(worn->Name(), Material::kCopyMark, "");
    // Cuts off the suffix of the present skin before adding the new one: with "_skin2",
    // "Rifle_skin1" becomes "Rifle_skin2". A name without "_skin" stays whole, because find() then
    // returns npos.
    name = name.substr(0, name.find("_skin")) + skinPrefix;
    const auto skin = Resources::Load<Material>("Materials/Weapons/" + weaponType + "/" + name);
    if (skin) renderer->SetMaterial(skin);
  }
  // True as soon as there is a renderer, even if no skin was found and the old materials stay.
  return !renderers.empty();
}

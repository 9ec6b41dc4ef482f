#include "content/match_ui/match_look.h"

#include "engine/storage/picture.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/services/localization_text.h"
#include "game/match_ui/gameplay_timer.h"
#include "game/menu/equipment/item_widgets.h"

Image& MatchLook::Plate(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  Image& plate = Pieces::Panel(parent, name, place, color);
  plate.catchesPointer = false;
  return plate;
}

Text& MatchLook::Caption(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                         float size, Anchor alignment) {
  Text& caption = Pieces::Label(parent, name, place, std::move(text), std::max(size, kSmallest), alignment);
  caption.shadow = Color::Black.WithAlpha(0.8f);
  return caption;
}

Text& MatchLook::PlayerName(SceneObject& parent, const std::string& name, const Place& place, float size,
                            Anchor alignment) {
  Text& text = Caption(parent, name, place, "", size, alignment);
  text.rich = false;
  return text;
}

Text& MatchLook::Localized(SceneObject& parent, const std::string& name, const Place& place,
                           const std::string& key, float size, Anchor alignment) {
  Text& text = Caption(parent, name, place, "", size, alignment);
  text.With<LocalizationTextUI>().SetLocalizationKey(key);
  return text;
}

Button& MatchLook::PlainButton(SceneObject& parent, const std::string& name, const Place& place,
                               const std::string& key, Color color, const std::string& control) {
  Button& button = Pieces::TextButton(parent, name, place, {}, color);
  button.Child<Text>("Label").With<LocalizationTextUI>().SetLocalizationKey(key);
  if (!control.empty()) button.With<TouchButton>().Name = control;
  return button;
}

Image& MatchLook::Picture(SceneObject& parent, const std::string& name, const Place& place,
                          const std::string& path, Color tint) {
  Image& picture = Plate(parent, name, place, tint);
  picture.sprite = Resources::Load<Sprite>("Textures/GUI/" + path);
  return picture;
}

Image& MatchLook::Bar(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  Image& groove = Plate(parent, name, place, WithOpacity(Look::kInset, 0.8f));
  return Plate(groove.Owner(), "Fill", Place(), color);
}

RarityView& MatchLook::Rarity(SceneObject& parent, const std::string& name, const Place& place) {
  constexpr std::array kColors{Look::kFaintText, Color{0.3f, 0.6f, 1}, Color{0.7f, 0.4f, 1}, Look::kGold};
  SceneObject& object = parent.AddChild(name);
  PlaceOf(object) = place;
  auto& rarity = object.Add<RarityView>();
  for (std::size_t i = 0; i < kColors.size(); ++i)
    rarity.rarityFXes.emplace_back(&Plate(object, std::to_string(i), Place(), kColors[i]).Owner());
  rarity.UpdateView(0);
  return rarity;
}

GameplayTimer& MatchLook::RingTimer(SceneObject& parent, const std::string& name, const Place& place,
                                    int seconds, Color color) {
  Image& ring = Picture(parent, name, place, "Sprites/ring", color);
  ring.fillFrom = Image::Fill::Around;
  auto& timer = ring.With<GameplayTimer>();
  timer.progressImage = &ring;
  timer.InitialValue = seconds;
  ring.Owner().SetActive(false);
  return timer;
}

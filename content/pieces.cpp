/*
 * Builds interface parts in layers, each adding a few settings to a simpler one. Panel leads to
 * Ground, and that to pictures, bars and rarity stripes; Label leads to Caption, and that to
 * player names and translated texts; TextButton leads to PlainButton. Nothing is kept between
 * calls: the parts belong to the scene objects, and callers adjust them through the returned
 * references. Sounds come from one folder through InterfaceSound, for taps as well as for separate
 * sources.
 */
#include "content/pieces.h"

#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/ui_audio_trigger.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/item_widgets.h"

SceneObject& Pieces::NewScreen(const std::string& name) {
  SceneObject& screen = Create(name);
  screen.Add<Canvas>().SetReference({1920, 1080});
  return screen;
}

Image& Pieces::Panel(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  Image& panel = Child<Image>(parent, name);
  panel.place = place;
  panel.tint = color;
  return panel;
}

Image& Pieces::Ground(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  Image& ground = Panel(parent, name, place, color);
  // Decoration would otherwise take presses from a button below it.
  ground.catchesPointer = false;
  return ground;
}

Text& Pieces::Label(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                    float size, Anchor alignment) {
  Text& label = Child<Text>(parent, name);
  label.place = place;
  label.text = std::move(text);
  label.size = size;
  label.color = Look::kText;
  label.alignment = alignment;
  return label;
}

Button& Pieces::TextButton(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                           Color color) {
  Button& button = Child<Button>(parent, name);
  button.place = place;
  button.With<Image>().tint = color;
  Label(button.Owner(), "Label", Place::Fill({.left = 16, .right = 16}), std::move(text), Look::kBody,
        Anchor::Center);
  // Comes after the button has its name, which decides the sound.
  GiveSound(button);
  return button;
}

Text& Pieces::Caption(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                      float size, Anchor alignment) {
  // A size of 20 becomes 30 here, also for the functions built on Caption; Label keeps any size.
  Text& caption = Label(parent, name, place, std::move(text), std::max(size, kSmallest), alignment);
  caption.shadow = Color::Black.WithAlpha(0.8f);
  return caption;
}

Text& Pieces::PlayerName(SceneObject& parent, const std::string& name, const Place& place, float size,
                         Anchor alignment) {
  // Empty until the caller sets the name on the result.
  Text& text = Caption(parent, name, place, "", size, alignment);
  text.rich = false;
  return text;
}

Text& Pieces::Localized(SceneObject& parent, const std::string& name, const Place& place,
                        const std::string& key, float size, Anchor alignment) {
  Text& text = Caption(parent, name, place, "", size, alignment);
  // The key supplies the text, so the caption itself starts empty.
  text.With<LocalizationTextUI>().SetLocalizationKey(key);
  return text;
}

Text& Pieces::Beside(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                     float size) {
  Text& text = Localized(parent, name, place, key, size, Anchor::Left);
  // Relies on Localized having given the text this component.
  text.Get<LocalizationTextUI>()->StayLeft();
  return text;
}

Button& Pieces::PlainButton(SceneObject& parent, const std::string& name, const Place& place,
                            const std::string& key, Color color, const std::string& control) {
  Button& button = TextButton(parent, name, place, {}, color);
  // Finds the text that TextButton made, so both must use the name "Label".
  Text& label = button.Child<Text>("Label");
  label.size = kButtonText;
  label.With<LocalizationTextUI>().SetLocalizationKey(key);
  // Buttons without a control get no TouchButton here and act only through their own handlers.
  if (!control.empty()) button.With<TouchButton>().Name = control;
  return button;
}

Image& Pieces::Picture(SceneObject& parent, const std::string& name, const Place& place,
                       const std::string& path, Color tint) {
  Image& picture = Ground(parent, name, place, tint);
  picture.sprite = Resources::Load<Sprite>("Textures/GUI/" + path);
  return picture;
}

Image& Pieces::Bar(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  Image& groove = Ground(parent, name, place, Look::kInset.WithAlpha(0.8f));
  // The fill is a child of the groove: to move or hide the whole bar, change the parent of the
  // returned image's object.
  return Ground(groove.Owner(), "Fill", Place(), color);
}

RarityView& Pieces::Rarity(SceneObject& parent, const std::string& name, const Place& place) {
  constexpr std::array kColors{Look::kFaintText, Color{0.3f, 0.6f, 1}, Color{0.7f, 0.4f, 1}, Look::kGold};
  SceneObject& object = parent.AddChild(name);
  PlaceOf(object) = place;
  auto& rarity = object.Add<RarityView>();
  // The position in the list is the rarity, so the colours must stay in order: index 3 is gold.
  for (std::size_t i = 0; i < kColors.size(); ++i)
    rarity.rarityFXes.emplace_back(&Ground(object, std::to_string(i), Place(), kColors[i]).Owner());
  // Needs the complete list; the lowest rarity is shown until the caller sets another.
  rarity.UpdateView(0);
  return rarity;
}

static std::shared_ptr<AudioClip> InterfaceSound(const std::string& name) {
  return Resources::Load<AudioClip>("Sounds/Interface/" + name);
}

void Pieces::GiveSound(Widget& widget, std::string name) {
  const std::string& object = widget.Owner().name;
  // A widget called "ShopBack" gets "back". Case counts, so "Feedback" gets "click".
  if (name.empty()) name = object.ends_with("Back") || object.ends_with("Close") ? "back" : "click";
  widget.With<UIAudioTrigger>().onPointerClickAudio = InterfaceSound(name);
}

AudioSource& Pieces::Sounding(SceneObject& object, const std::string& name) {
  // Each call adds another source, so one object can have several sounds.
  auto& source = object.Add<AudioSource>();
  source.clip = InterfaceSound(name);
  source.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group("Signals");
  // Heard equally loud wherever the object is.
  source.spatial = false;
  return source;
}

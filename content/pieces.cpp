#include "content/pieces.h"

#include "engine/scene/find.h"
#include "game/framework/core/ui_audio_trigger.h"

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
  GiveSound(button);
  return button;
}

static std::shared_ptr<AudioClip> InterfaceSound(const std::string& name) {
  return Resources::Load<AudioClip>("Sounds/Interface/" + name);
}

void Pieces::GiveSound(Widget& widget, std::string name) {
  const std::string& object = widget.Owner().name;
  if (name.empty()) name = object.ends_with("Back") || object.ends_with("Close") ? "back" : "click";
  widget.With<UIAudioTrigger>().onPointerClickAudio = InterfaceSound(name);
}

AudioSource& Pieces::Sounding(SceneObject& object, const std::string& name) {
  auto& source = object.Add<AudioSource>();
  source.clip = InterfaceSound(name);
  source.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group("SoundFX");
  source.spatial = false;
  return source;
}

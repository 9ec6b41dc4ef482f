/*
 * Registers a template for each effect in the model book and builds it on demand from optional
 * particles, a lamp and solid parts. BuildEffect gives each cloud of particles and the lamp a
 * child of their own, while solid parts go on the root. The records stay in the book, and both the
 * templates and the mesh cache rely on their addresses.
 */
#include "content/models/effects.h"

#include "content/models/model_book.h"
#include "engine/picture/effects.h"
#include "engine/picture/light.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "game/framework/scene/particle_culling.h"
#include "game/framework/scene/particle_manager.h"

namespace {

// Makes a lamp flash whenever it is activated, and fade within `seconds`.
class Flash : public Component {
 public:
  // The time must be above 0, as the intensity is divided by it; the book's check ensures this.
  float seconds = 0, brightest = 0;

 private:
  void WhenEnabled() override { left_ = seconds; }
  void EachFrame() override {
    // Fades evenly: with a brightest value of 4 and half the time left, the intensity is 2. It is
    // set before time is subtracted, so the first frame is the brightest.
    Get<Light>()->intensity = brightest * left_ / seconds;
    left_ = std::max(0.0f, left_ - Time::FrameTime());
  }
  float left_ = 0;
};

// Saves time for effects that levels show permanently: they pause while out of view, and have fewer particles
// at a distance. The minimum is reached at `metres`.
void AddBudget(SceneObject& object, std::uint8_t metres) {
  constexpr float kLeast = 0.3f;  // minimum share of particles
  // Needs the particles with their look and the renderer, so AddParticles calls this last.
  Particles& particles = *object.Get<Particles>();
  particles.isOld = true;
  // Estimates how many particles live at once: 20 per second for 2 seconds give 41, with a minimum
  // of 12. The cap of 255 keeps the count within its 8 bits.
  const float alive = std::min(particles.look.perSecond * particles.look.lifetime + 1, 255.0f);
  auto& group = object.Add<ParticleManager>().ParticlesGroup.emplace_back();
  group.particleSystem = &particles;
  group.maxCountParticle = static_cast<std::uint8_t>(alive);
  group.minCountParticle = static_cast<std::uint8_t>(alive * kLeast);
  group.maxDistanceParticle = metres;
  auto& culling = object.Add<CustomParticleCulling>();
  culling.target = &particles;
  culling.cullingRadius = Length(object.Get<ParticleRenderer>()->WorldBounds().reach);
}

void AddParticles(SceneObject& object, const Json& record) {
  object.SetLocalPose(record.value("at", Vec3(0)), Euler(record.value("turn", Vec3(0))));
  object.Add<Particles>().look = record.get<Particles::Look>();
  auto material = std::make_shared<Material>();
  material->SetFloat("_Glow", record.value("glow", 0.0f));
  object.Add<ParticleRenderer>().SetMaterial(std::move(material));
  if (record.contains("budget")) AddBudget(object, record["budget"]);
}

void AddLamp(SceneObject& object, const Json& record) {
  Light& lamp = object.Add<Light>();
  lamp.color = record.value("color", Color::White);
  lamp.intensity = record.value("intensity", 1.0f);
  lamp.range = record.value("range", 5.0f);
  // Without a time, the lamp shines steadily.
  if (!record.contains("seconds")) return;
  auto& flash = object.Add<Flash>();
  flash.seconds = record["seconds"];
  flash.brightest = lamp.intensity;
}

// Returns the mesh of an effect. All copies share it, because shots leave many.
std::shared_ptr<Mesh> ShapeOf(const Json& record) {
  // The key is the record's address, so callers must pass the book's own record; a temporary copy
  // would get a mesh of its own.
  static std::map<const Json*, std::shared_ptr<Mesh>> shapes;
  auto& shape = shapes[&record];
  if (!shape) shape = ModelBook::Shared().Build(record.at("parts"), record.value("colours", Json::object()));
  return shape;
}

void AddSolid(SceneObject& object, const Json& record) {
  auto& renderer = object.Add<MeshRenderer>();
  renderer.mesh = ShapeOf(record);
  renderer.castsShadows = Renderer::Shadows::Off;
  auto material = std::make_shared<Material>();
  material->SetFloat("_Glow", record.value("glow", 0.0f));
  renderer.SetMaterial(std::move(material));
}

void BuildEffect(SceneObject& root, const Json& record) {
  const Json particles = record.value("particles", Json::array());
  for (const Json& each : particles) AddParticles(root.AddChild("Particles"), each);
  if (record.contains("lamp")) AddLamp(root.AddChild("Lamp"), record["lamp"]);
  if (record.contains("parts")) AddSolid(root, record);
}

}

void RegisterEffects() {
  for (const auto& [name, record] : ModelBook::Shared().All("effects").items()) {
    const Json* effect = &record;  // safe to keep: the book is never destroyed
    Template::Register("Effects/" + name, [effect](SceneObject& root) { BuildEffect(root, *effect); });
  }
}

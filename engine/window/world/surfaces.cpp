#include "engine/window/world/surfaces.h"

#include "engine/time/time.h"
#include "engine/window/world/solid_shaders.h"

namespace {

constexpr int kShadowUnit = 2, kFirstPicture = 3, kGridUnit = 5, kGrainUnit = 7;
constexpr std::array kPictures{std::pair("_NoiseTex", "noiseTex"), std::pair("_DecalTex", "decalTex")};

// The lowest Quality::shaderLevel at which surfaces have a grain on a graphics card, and at which a processor
// draws them like a graphics card. The latter takes four times as long.
constexpr int kGrainFrom = 200, kLikeCardFrom = 300;

}

enum class Surfaces::Shading {
  Simple,  // for drawing with the processor
  SimpleWithSkins,
  Plain,  // for weak graphics cards: surfaces without grain
  Full
};

Surfaces::Surfaces() {
  glFrontFace(GL_CW);  // as seen from outside, because z increases away from the eye
  if (Gpu::IsProcessor()) grains_.Draw();
}

GpuProgram Surfaces::Make(Shading shading) {
  using namespace solid_shaders;
  const std::string corner = kCorner, skins = kSkins;
  const std::string simpleVertex = corner + Grains::kSize + kFlat + kSimpleVertex;
  const std::string quick = ShaderConstant("quick", true) + kColors + kAir;
  const std::string exact = ShaderConstant("quick", false) + kColors + kAir;
  const std::string surface = skins + kFlat + kGrain + kSurface;
  switch (shading) {
    case Shading::Simple:
      return {quick + simpleVertex, quick + ShaderConstant("painted", false) + skins + kSimple};
    case Shading::SimpleWithSkins:
      return {quick + simpleVertex, quick + ShaderConstant("painted", true) + skins + kSimple};
    case Shading::Plain:
      return {corner + kVertex, exact + ShaderConstant("plain", true) + surface};
    default:
      return {corner + kVertex, exact + ShaderConstant("plain", false) + surface};
  }
}

const GpuProgram* Surfaces::Ready(Shading shading) {
  GpuProgram& program = programs_[static_cast<std::size_t>(shading)];
  if (program) return &program;
  program = Make(shading);
  program.Use();
  program.Set("corners", 0);
  program.Set("objects", 1);
  program.Set("shadows", kShadowUnit);
  program.Set("lampLight", kGridUnit);
  program.Set("skyLight", kGridUnit + 1);
  program.Set("grains", kGrainUnit);
  for (std::size_t i = 0; i < pictures_.size(); ++i)
    program.Set(kPictures[i].second, kFirstPicture + static_cast<int>(i));
  return &program;
}

// Uses the textures that the game has set for all shaders. They are black until then.
void Surfaces::UsePictures() {
  for (std::size_t i = 0; i < pictures_.size(); ++i) {
    SharedPicture& picture = pictures_[i];
    const auto* now = Quality::Shared().globals.Textures().Find(kPictures[i].first);
    const auto source = now ? *now : nullptr;
    if (!picture.texture || source != picture.source) {
      constexpr std::uint32_t kBlack = 0;
      picture.source = source;
      picture.texture = source
                            ? GpuTexture(source->Width(), source->Height(), GL_RGBA8, source->Pixels().data())
                            : GpuTexture(1, 1, GL_RGBA8, &kBlack);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
    }
    picture.texture.Use(kFirstPicture + static_cast<int>(i));
  }
}

bool Surfaces::AreSimple() {
  return Gpu::IsProcessor() && Quality::Shared().shaderLevel < kLikeCardFrom;
}

void Surfaces::Begin(const Weather& weather, const Eye& eye, const ShadowMap* shadows,
                     const LightGrid* lamps) {
  UsePictures();
  const bool simple = AreSimple(), alone = !shadows;  // a single model: seen from close up, but small
  const Shading shading = simple && !alone                                         ? Shading::Simple
                          : !simple && Quality::Shared().shaderLevel >= kGrainFrom ? Shading::Full
                                                                                   : Shading::Plain;
  if (shading == Shading::Simple) grains_.Use(kGrainUnit);
  program_ = Ready(shading);
  // A processor calculates skins even where there are none, which would take a quarter of its time.
  forSkins_ = shading == Shading::Simple ? Ready(Shading::SimpleWithSkins) : program_;
  for (const GpuProgram* program : {forSkins_, program_}) {
    program->Use();
    weather.Set(*program);
    program->Set("toScreen", eye.toScreen);
    program->Set("eye", eye.place);
    program->Set("lamps", solids.Lamps());
    program->Set("seconds", static_cast<float>(Time::Now()));
    program->Set("shadowReach", Vec4(0));
    if (shadows) shadows->Set(*program, kShadowUnit);
    program->Set("gridSize", Vec3(0));
    program->Set("shadeSize", Vec3(0));
    if (lamps) lamps->Set(*program, kGridUnit);
  }
}

#include "engine/sound/audio_clip.h"

namespace {

std::uint32_t NumberAt(std::string_view bytes, std::size_t place) {  // the lowest byte first
  std::uint32_t number = 0;
  for (std::size_t i = 4; i-- > 0;) number = number << 8 | static_cast<std::uint8_t>(bytes[place + i]);
  return number;
}

}

// After "RIFF", a size and "WAVE" come chunks, each with a name and a size. "fmt " tells the bytes of a
// second.
std::shared_ptr<AudioClip> AudioClip::FromWav(std::string_view bytes) {
  constexpr std::size_t kHead = 12, kChunkHead = 8, kBytesPerSecond = 8;
  if (bytes.size() < kHead || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") return nullptr;
  std::uint32_t bytesPerSecond = 0;
  for (std::size_t at = kHead; at + kChunkHead <= bytes.size();) {
    const std::string_view name = bytes.substr(at, 4);
    const std::size_t size = std::min<std::size_t>(NumberAt(bytes, at + 4), bytes.size() - at - kChunkHead);
    if (name == "fmt " && size >= 16) bytesPerSecond = NumberAt(bytes, at + kChunkHead + kBytesPerSecond);
    if (name == "data" && bytesPerSecond > 0) {
      return std::make_shared<AudioClip>(static_cast<float>(size) / static_cast<float>(bytesPerSecond), size);
    }
    at += kChunkHead + size + size % 2;
  }
  return nullptr;
}

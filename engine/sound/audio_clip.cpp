#include "engine/sound/audio_clip.h"

namespace {

// Reads a number of two or four bytes, lowest byte first.
int NumberAt(std::string_view bytes, std::size_t offset, std::size_t size = 4) {
  std::uint32_t number = 0;
  for (std::size_t i = size; i-- > 0;) number = number << 8 | static_cast<std::uint8_t>(bytes[offset + i]);
  return static_cast<int>(number);
}

}

// The file starts with "RIFF", a size and "WAVE". Chunks follow, each with a name and a size. The "fmt "
// chunk describes the format of the samples.
std::optional<WavFile> ReadWav(std::string_view bytes) {
  constexpr std::size_t kHead = 12, kChunkHead = 8, kFormatSize = 16;
  if (bytes.size() < kHead || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") return {};
  WavFile file;
  for (std::size_t at = kHead; at + kChunkHead <= bytes.size();) {
    const std::string_view name = bytes.substr(at, 4);
    const auto told = static_cast<std::uint32_t>(NumberAt(bytes, at + 4));
    const std::string_view chunk = bytes.substr(at + kChunkHead, told);
    if (name == "fmt " && chunk.size() >= kFormatSize) {
      file.channels = NumberAt(chunk, 2, 2);
      file.samplesPerSecond = NumberAt(chunk, 4);
      file.bytesPerSecond = NumberAt(chunk, 8);
      file.bitsPerSample = NumberAt(chunk, 14, 2);
    }
    if (name == "data" && file.bytesPerSecond > 0) {
      file.samples = chunk;
      return file;
    }
    at += kChunkHead + chunk.size() + chunk.size() % 2;
  }
  return {};
}

std::shared_ptr<AudioClip> AudioClip::FromWav(std::string_view bytes) {
  const auto file = ReadWav(bytes);
  if (!file) return nullptr;
  const std::size_t size = file->samples.size();
  return std::make_shared<AudioClip>(static_cast<float>(size) / static_cast<float>(file->bytesPerSecond),
                                     size);
}

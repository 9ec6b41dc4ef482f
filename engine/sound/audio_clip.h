// Sounds and the files that hold them.
#pragma once

#include "engine/storage/resources.h"

// What a .wav file holds.
struct WavFile {
  int channels = 1, bitsPerSample = 16;
  int samplesPerSecond = 0, bytesPerSecond = 0;
  std::string_view samples;  // a part of the file's bytes
};
std::optional<WavFile> ReadWav(std::string_view bytes);  // none for what is no such file

// A sound in memory or in a file. Resources of this kind are the .wav files of the content folder.
class AudioClip : public Resource {
 public:
  AudioClip(float seconds, std::size_t bytes) : length_(seconds), memory_(bytes) {}

  float Length() const { return length_; }        // seconds
  std::size_t Memory() const { return memory_; }  // bytes of its samples

  // Reads the file's header; none for what is no such file.
  static std::shared_ptr<AudioClip> FromWav(std::string_view bytes);

 private:
  float length_;
  std::size_t memory_;
};

// Sound clips and .wav files.
#pragma once

#include "engine/storage/resources.h"

// The contents of a .wav file.
struct WavFile {
  int channels = 1, bitsPerSample = 16;
  int samplesPerSecond = 0, bytesPerSecond = 0;
  std::string_view samples;  // a part of the file's bytes
};
std::optional<WavFile> ReadWav(std::string_view bytes);  // empty if it isn't a .wav file

// A sound. Loaded as a resource from the .wav files in the content folder.
class AudioClip : public Resource {
 public:
  AudioClip(float seconds, std::size_t bytes) : length_(seconds), memory_(bytes) {}

  float Length() const { return length_; }        // seconds
  std::size_t Memory() const { return memory_; }  // bytes of its samples

  // Reads only the file's header. Null if it isn't a .wav file.
  static std::shared_ptr<AudioClip> FromWav(std::string_view bytes);

 private:
  float length_;
  std::size_t memory_;
};

// A sound in memory or in a file. Resources of this kind are the .wav files of the content folder.
#pragma once

#include "engine/storage/resources.h"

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

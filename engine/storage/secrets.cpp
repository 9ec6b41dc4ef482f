/*
 * Seals each secret with one key and keeps the result as Base64 text in Stores::secrets. The key
 * is only read or made when a secret is first sealed or unsealed, and then stays in
 * Stores::sealingKey. Sealing and unsealing both receive the secret's name.
 */
#include "engine/storage/secrets.h"

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/storage/crypto.h"
#include "engine/storage/files.h"
#include "engine/storage/stores_parts.h"

namespace Secrets {

namespace {

// Creates the file with permissions for its owner only, so that others can never read it.
bool WriteForOwnerOnly(const Files::Path& path, std::string_view bytes) {
  // O_EXCL makes this fail if the file exists, so a stored key is never overwritten.
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (file < 0) return false;
  // A short write counts as a failure, because part of a key is useless.
  const bool written =
      write(file, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size()) && fsync(file) == 0;
  // Closes the file even if writing failed.
  return close(file) == 0 && written;
}

std::string MakeKey(const Files::Path& path) {
  std::string key = Crypto::RandomBytes(Crypto::kSealingKeySize);
  if (!path.empty() && !WriteForOwnerOnly(path, key)) {
    Log::Warning("The key of the secrets can't be stored: they will be lost when the program ends.");
  }
  return key;
}

const std::string& Key() {
  auto& [file, key] = Stores::sealingKey;
  if (!key.empty()) return key;
  const auto stored = file.empty() ? std::nullopt : Files::Read(file);
  const bool usable = stored && stored->size() == Crypto::kSealingKeySize;
  // A file of the wrong size must leave this path, because MakeKey can only create a new file.
  if (stored && !usable) Files::SetAside(file);
  return key = usable ? *stored : MakeKey(file);
}

}

std::string Get(const std::string& name) {
  const auto* stored = Stores::secrets.FindAs<std::string>(name);
  if (!stored) return {};
  const auto sealed = Crypto::FromBase64(*stored);
  auto value = sealed ? Crypto::Unseal(Key(), *sealed, name) : std::nullopt;
  if (!value) Log::Warning("The secret " + name + " can't be decrypted, so it counts as empty.");
  return value.value_or("");
}

void Set(const std::string& name, const std::string& value) {
  Stores::secrets.Set(name, Crypto::ToBase64(Crypto::Seal(Key(), value, name)));
}

}

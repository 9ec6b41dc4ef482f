// Random bytes, hashes and sealed texts.
#pragma once

// Texts here are bytes; base64 and hex have names of their own.
namespace Crypto {

// For threads that may still speak TLS while the program ends. Call it before anything else here.
void StayUsableAtExit();

std::string RandomBytes(std::size_t count);
std::string RandomToken();  // 256 random bits, as 64 hexadecimal digits

std::string Sha256(std::string_view bytes);     // 32 bytes
std::string Sha256Hex(std::string_view bytes);  // 64 digits: how a service keeps a token

std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // none when it is no base64

// AES-256-GCM with a key of 32 bytes. The label isn't hidden, but must be the same for opening.
inline constexpr std::size_t kSealingKeySize = 32;
std::string Seal(std::string_view key, std::string_view text, std::string_view label);
std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view label);

}

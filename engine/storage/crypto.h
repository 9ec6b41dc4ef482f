// Random bytes, hashes and encryption.
#pragma once

// Strings contain raw bytes, except those that are hexadecimal or base64.
namespace Crypto {

// Keeps the library usable for threads that still use TLS while the program exits. Call it before anything
// else here.
void StayUsableAtExit();

std::string RandomBytes(std::size_t count);
std::string RandomToken();  // 256 random bits, as 64 hexadecimal digits

std::string Sha256(std::string_view bytes);     // 32 bytes
std::string Sha256Hex(std::string_view bytes);  // 64 digits; services store tokens in this form

std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // empty if it isn't base64

// AES-256-GCM with a key of 32 bytes. The label isn't encrypted, but Unseal() needs the same one.
inline constexpr std::size_t kSealingKeySize = 32;
std::string Seal(std::string_view key, std::string_view text, std::string_view label);
std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view label);

}

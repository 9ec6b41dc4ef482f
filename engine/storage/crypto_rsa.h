// RSA with PKCS#1 v1.5 padding. Keys are in DER format, encoded as base64: public keys as X.509 subject
// public key info, private keys as PKCS#8.
#pragma once

namespace Rsa {

struct Keys {
  std::string publicKey, privateKey;
};
Keys MakeKeys(int bits);

// Encrypt() returns base64, Decrypt() the plain text. Empty if the key isn't valid, the text is too long, or
// it wasn't encrypted for this key.
std::optional<std::string> Encrypt(std::string_view publicKey, std::string_view text);
std::optional<std::string> Decrypt(std::string_view privateKey, std::string_view encrypted);

}

// RSA with the PKCS#1 v1.5 encryption scheme. Keys are the base64 texts of their DER forms: public ones as
// X.509 subject public key info, private ones as PKCS#8.
#pragma once

namespace Rsa {

struct Keys {
  std::string publicKey, privateKey;
};
Keys MakeKeys(int bits);

// Base64 there and plain text back; none when the key is no such key, or the text too long or not meant for
// it.
std::optional<std::string> Encrypt(std::string_view publicKey, std::string_view text);
std::optional<std::string> Decrypt(std::string_view privateKey, std::string_view encrypted);

}

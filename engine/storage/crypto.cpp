/*
 * Wraps OpenSSL for random bytes, hashes, base64, AES-256-GCM and RSA. The functions share no
 * state of their own: each call creates the OpenSSL objects it needs, and smart pointers free them
 * on each way out. Failures while making random bytes, hashes, sealed texts or key pairs throw
 * through Demand(), while FromBase64(), Unseal() and the RSA functions Encrypt() and Decrypt()
 * refuse their input with an empty result.
 */
#include "engine/storage/crypto.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include "engine/storage/crypto_rsa.h"

namespace {

// In bytes. Together they are what sealing adds, so an empty text becomes 28 bytes.
constexpr int kNonceSize = 12, kTagSize = 16;

const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
  return reinterpret_cast<unsigned char*>(text.data());
}

void Demand(bool worked, const char* what) {
  if (!worked) throw std::runtime_error(std::string("Cryptography failed: ") + what);
}

// The function that frees the object is part of the type, so the deleter has nothing to store.
template <class T, void (*Free)(T*)>
struct Freed {
  void operator()(T* object) const { Free(object); }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, Freed<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free>>;
using Key = std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY, EVP_PKEY_free>>;
using KeyContext = std::unique_ptr<EVP_PKEY_CTX, Freed<EVP_PKEY_CTX, EVP_PKEY_CTX_free>>;
using PrivateKeyInfo =
    std::unique_ptr<PKCS8_PRIV_KEY_INFO, Freed<PKCS8_PRIV_KEY_INFO, PKCS8_PRIV_KEY_INFO_free>>;

}

namespace Crypto {

void StayUsableAtExit() {
  // OpenSSL normally registers an exit handler that frees its global state. The option prevents
  // this, but only if OpenSSL hasn't been initialised yet.
  OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
}

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  // Without this check, a failure would hand out a string of zeros as if it were random.
  Demand(RAND_bytes(Bytes(bytes), static_cast<int>(count)) == 1, "random bytes");
  return bytes;
}

std::string RandomToken() {
  return ToHex(RandomBytes(32));
}

std::string Sha256(std::string_view bytes) {
  std::string hash(32, '\0');
  Demand(EVP_Digest(bytes.data(), bytes.size(), Bytes(hash), nullptr, EVP_sha256(), nullptr) == 1, "SHA-256");
  return hash;
}

std::string Sha256Hex(std::string_view bytes) {
  return ToHex(Sha256(bytes));
}

std::string ToHex(std::string_view bytes) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  // The unsigned type matters: as a signed char, 0xaf would be negative and give an index outside
  // the digits. The high half comes first, so 0xaf becomes "af".
  for (const unsigned char byte : bytes) text += kDigits[byte >> 4], text += kDigits[byte & 15];
  return text;
}

std::string ToBase64(std::string_view bytes) {
  // Including the terminating zero that the library writes.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  // The returned length leaves out the terminating zero, so this cuts it off. For 4 bytes, (4 + 2)
  // / 3 * 4 + 1 reserves 9 characters and 8 remain.
  text.resize(
      static_cast<std::size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()))));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  // The library ignores spaces at both ends, and accepts "=" in wrong places near the end. Refuse both.
  const auto padding = text.ends_with("==") ? 2u : text.ends_with('=') ? 1u : 0u;
  const auto isDigit = [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '/'; };
  if (text.size() % 4 != 0 || !std::all_of(text.begin(), text.end() - padding, isDigit)) return std::nullopt;
  std::string bytes(text.size() / 4 * 3, '\0');
  const int size = EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size()));
  if (size < 0) return std::nullopt;
  // The library counts padding as zero bytes: "QQ==" decodes to 3 bytes, of which 2 are removed,
  // leaving "A". The check above lets at most two "=" through, after at least two digits, so the
  // size can't drop below zero.
  bytes.resize(static_cast<std::size_t>(size) - padding);
  return bytes;
}

// A sealed text consists of the nonce, the encrypted text, and a tag that authenticates these and the label.
std::string Seal(std::string_view key, std::string_view text, std::string_view label) {
  Demand(key.size() == kSealingKeySize, "a sealing key has 32 bytes");
  // Each call needs a new nonce. Using one twice with the same key would break both the secrecy
  // and the authentication of GCM.
  const std::string nonce = RandomBytes(kNonceSize);
  std::string hidden(text.size(), '\0'), tag(kTagSize, '\0');
  const CipherContext context(EVP_CIPHER_CTX_new());
  int size = 0;
  // GCM needs this order: key and nonce, then the label, which is only authenticated because the
  // output is null, then the text. The tag can be fetched only after the final step. That step
  // writes no bytes in this mode, so `tag` merely lends it a buffer. There is no padding: `hidden`
  // is as long as `text`.
  Demand(EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) == 1 &&
             EVP_EncryptUpdate(context.get(), nullptr, &size, Bytes(label), static_cast<int>(label.size())) ==
                 1 &&
             EVP_EncryptUpdate(context.get(), Bytes(hidden), &size, Bytes(text),
                               static_cast<int>(text.size())) == 1 &&
             EVP_EncryptFinal_ex(context.get(), Bytes(tag), &size) == 1 &&
             EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data()) == 1,
         "sealing");
  return nonce + hidden + tag;
}

std::optional<std::string> Unseal(std::string_view key, std::string_view sealed, std::string_view label) {
  // Must come before the cuts below, whose unsigned subtraction would wrap for fewer than 28
  // bytes. With 50 bytes, the nonce takes 12, the encrypted text 22 and the tag 16.
  if (key.size() != kSealingKeySize || sealed.size() < kNonceSize + kTagSize) return std::nullopt;
  const auto nonce = sealed.substr(0, kNonceSize);
  const auto hidden = sealed.substr(kNonceSize, sealed.size() - kNonceSize - kTagSize);
  std::string tag(sealed.substr(sealed.size() - kTagSize)), text(hidden.size(), '\0'), rest(kTagSize, '\0');
  const CipherContext context(EVP_CIPHER_CTX_new());
  int size = 0;
  // The tag must be set before the final step, which compares it with the computed one.
  const bool genuine =
      EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) == 1 &&
      EVP_DecryptUpdate(context.get(), nullptr, &size, Bytes(label), static_cast<int>(label.size())) == 1 &&
      EVP_DecryptUpdate(context.get(), Bytes(text), &size, Bytes(hidden), static_cast<int>(hidden.size())) ==
          1 &&
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()) == 1 &&
      EVP_DecryptFinal_ex(context.get(), Bytes(rest), &size) == 1;
  // By now `text` is already decrypted, whether or not the tag matches, so it must not be returned
  // before this check.
  if (!genuine) return std::nullopt;
  return text;
}

}

namespace Rsa {

Keys MakeKeys(int bits) {
  const Key key(EVP_RSA_gen(static_cast<unsigned>(bits)));  // with the public exponent 65537
  Demand(key != nullptr, "making a key pair");
  // Calls the writer twice: with null it only reports the size, then it writes the bytes and moves
  // `end` behind them.
  const auto der = [](auto* object, auto write) {
    std::string bytes(static_cast<std::size_t>(std::max(0, write(object, nullptr))), '\0');
    unsigned char* end = Bytes(bytes);
    Demand(write(object, &end) > 0, "writing a key");
    return Crypto::ToBase64(bytes);
  };
  const PrivateKeyInfo info(EVP_PKEY2PKCS8(key.get()));
  return {der(key.get(), i2d_PUBKEY), der(info.get(), i2d_PKCS8_PRIV_KEY_INFO)};
}

// Runs one RSA operation, encryption or decryption, depending on the two functions it gets. It
// accepts a null key, so callers can pass on the result of parsing without checking it.
static std::optional<std::string> Apply(const Key& key, std::string_view input,
                                        decltype(EVP_PKEY_encrypt_init)* start,
                                        decltype(EVP_PKEY_encrypt)* apply) {
  // A key of another kind, such as an elliptic curve key, can be parsed as well and is refused
  // here.
  if (!key || EVP_PKEY_get_base_id(key.get()) != EVP_PKEY_RSA) return std::nullopt;
  const KeyContext context(EVP_PKEY_CTX_new(key.get(), nullptr));
  std::size_t size = 0;
  // The padding can only be set once `start` has chosen the operation. The call of `apply` with a
  // null output just asks for the size.
  if (start(context.get()) != 1 || EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) != 1 ||
      apply(context.get(), nullptr, &size, Bytes(input), input.size()) != 1) {
    return std::nullopt;
  }
  std::string output(size, '\0');
  if (apply(context.get(), Bytes(output), &size, Bytes(input), input.size()) != 1) return std::nullopt;
  // The size asked for first is an upper limit. Decrypting with a key of 2048 bits reserves 256
  // bytes, but the text has at most 245.
  output.resize(size);
  return output;
}

std::optional<std::string> Encrypt(std::string_view publicKey, std::string_view text) {
  const auto der = Crypto::FromBase64(publicKey);
  if (!der) return std::nullopt;
  // The parser moves this pointer past what it has read, so it needs a variable of its own.
  const unsigned char* start = Bytes(std::string_view(*der));
  const Key key(d2i_PUBKEY(nullptr, &start, static_cast<long>(der->size())));
  const auto encrypted = Apply(key, text, EVP_PKEY_encrypt_init, EVP_PKEY_encrypt);
  return encrypted ? std::optional(Crypto::ToBase64(*encrypted)) : std::nullopt;
}

std::optional<std::string> Decrypt(std::string_view privateKey, std::string_view encrypted) {
  const auto der = Crypto::FromBase64(privateKey), input = Crypto::FromBase64(encrypted);
  if (!der || !input) return std::nullopt;
  const unsigned char* start = Bytes(std::string_view(*der));
  const PrivateKeyInfo info(d2i_PKCS8_PRIV_KEY_INFO(nullptr, &start, static_cast<long>(der->size())));
  if (!info) return std::nullopt;
  return Apply(Key(EVP_PKCS82PKEY(info.get())), *input, EVP_PKEY_decrypt_init, EVP_PKEY_decrypt);
}

}

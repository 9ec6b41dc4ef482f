/*
 * Checks encoding, sealing and RSA by round trips and by inputs that must be refused. Seal and
 * Unseal need the same key and the same name beside the text, while RSA encrypts with the public
 * key and decrypts with the private one. A refusal is an empty optional, which differs from an
 * empty text that was opened successfully.
 */
#include "engine/storage/crypto.h"

#include <gtest/gtest.h>

#include "engine/storage/crypto_rsa.h"

TEST(Crypto, HashesAndEncodesKnownTexts) {
  EXPECT_EQ(Crypto::Sha256Hex("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Crypto::RandomToken().size(), 64u);
  EXPECT_NE(Crypto::RandomToken(), Crypto::RandomToken());
  for (const auto& [plain, encoded] : std::vector<std::pair<std::string, std::string>>{
           {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"\xff\xfe\xfd", "//79"}}) {
    EXPECT_EQ(Crypto::ToBase64(plain), encoded);
    EXPECT_EQ(Crypto::FromBase64(encoded), plain);
  }
  // Decoding is strict: missing, extra or misplaced padding and white space are refused instead of
  // being skipped.
  for (const char* broken : {"YQ", "YQ=", "Y===", "=", "YQ==YQ==", " YWJj", "YW\nj", "YW=j"}) {
    EXPECT_FALSE(Crypto::FromBase64(broken)) << broken;
  }
}

TEST(Crypto, OpensOnlyUndamagedTexts) {
  const std::string key = Crypto::RandomBytes(Crypto::kSealingKeySize);
  const std::string sealed = Crypto::Seal(key, "token", "name");
  EXPECT_EQ(sealed.find("token"), std::string::npos);
  // Sealing the same text twice must give different results, so that equal texts can't be
  // recognized.
  EXPECT_NE(sealed, Crypto::Seal(key, "token", "name"));
  EXPECT_EQ(Crypto::Unseal(key, sealed, "name"), "token");
  EXPECT_EQ(Crypto::Unseal(key, Crypto::Seal(key, "", ""), ""), "");

  EXPECT_FALSE(Crypto::Unseal(key, sealed, "other name"));
  EXPECT_FALSE(Crypto::Unseal(Crypto::RandomBytes(Crypto::kSealingKeySize), sealed, "name"));
  // Changes one bit in each byte in turn, and also tries each shorter beginning, including the
  // empty one.
  for (std::size_t i = 0; i < sealed.size(); ++i) {
    std::string changed = sealed;
    changed[i] ^= 1;
    EXPECT_FALSE(Crypto::Unseal(key, changed, "name")) << i;
    EXPECT_FALSE(Crypto::Unseal(key, sealed.substr(0, i), "name")) << i;
  }
}

TEST(Rsa, KeysDecryptOnlyTheirOwnTexts) {
  const auto keys = Rsa::MakeKeys(1024), others = Rsa::MakeKeys(1024);
  const auto encrypted = Rsa::Encrypt(keys.publicKey, "player token");
  ASSERT_TRUE(encrypted);
  EXPECT_EQ(Rsa::Decrypt(keys.privateKey, *encrypted), "player token");
  // Asks just for a different result, so a refusal and a meaningless text both pass.
  EXPECT_NE(Rsa::Decrypt(others.privateKey, *encrypted), "player token");

  // With a key of 1024 bits, the limit is 117 bytes.
  EXPECT_FALSE(Rsa::Encrypt(keys.publicKey, std::string(118, 'x')));
  EXPECT_FALSE(Rsa::Encrypt("5e0a3c1e-0000-0000-0000-000000000000", "x"));
  EXPECT_FALSE(Rsa::Encrypt(keys.privateKey, "x"));
  EXPECT_FALSE(Rsa::Decrypt(keys.publicKey, *encrypted));
  EXPECT_FALSE(Rsa::Decrypt(keys.privateKey, "no base64"));
}

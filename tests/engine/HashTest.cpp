/*
 * Checks digests, Base64 and two kinds of encryption against known values and against damaged
 * input. Functions that can refuse their input return something empty then, so the tests look at
 * the result and no exception is expected.
 */
#include "engine/core/Hash.h"

#include "engine/core/Cipher.h"

using namespace engine;

TEST(Hash, GivesTheKnownDigests) {
  EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Hash, Base64FollowsTheStandardAndRefusesTheRest) {
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff\xfe>", 4), "AP/+Pg=="}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  EXPECT_EQ(FromBase64(" Zm\r\n9v\n"), "foo");
  // Each of these breaks one rule: missing or excess padding, text after the padding, a character
  // outside the alphabet, or bytes beyond ASCII.
  for (const char* bad : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Z=g=", "Zm9-", "====", "\xc3\xa4zz"})
    EXPECT_FALSE(FromBase64(bad)) << bad;
  // The length leaves a remainder of 2 when divided by 3, so a large text with padding at its end
  // is covered too.
  const std::string large(10'000'001, 'x');
  EXPECT_EQ(FromBase64(ToBase64(large)), large);
}

TEST(Cipher, ReadsTheServersFormWithItsKeyOnly) {
  // From the standard's own examples.
  const std::string key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c";
  const std::string plain = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  // Only the first 16 bytes are compared, because the result is longer than the one block of the
  // example.
  EXPECT_EQ(EncryptAesBlocks(plain, key)->substr(0, 16), *FromBase64("Otd7tA16NmConsrzJGbvlw=="));
  for (size_t size : {16, 24, 32}) {
    const std::string other(size, 'k');
    const std::string hidden = *EncryptAesBlocks("[{\"id\": 1}]", other);
    EXPECT_EQ(DecryptAesBlocks(hidden, other), "[{\"id\": 1}]");
    // Without its first byte the text is no longer a multiple of 16 bytes long.
    EXPECT_FALSE(DecryptAesBlocks(hidden.substr(1), other));
  }
  EXPECT_FALSE(EncryptAesBlocks("x", "ten bytes!"));
}

TEST(Cipher, OpensOnlyWhatItSealed) {
  const std::string sealed = Seal("secret", "key");
  EXPECT_EQ(Unseal(sealed, "key"), "secret");
  EXPECT_EQ(Unseal(Seal("", "key"), "key"), "");
  // Sealing the same text twice must give different results, so sealed texts can't be compared to
  // find out whether their contents are equal.
  EXPECT_NE(Seal("secret", "key"), sealed);
  EXPECT_FALSE(Unseal(sealed, "other"));
  for (size_t i = 0; i < sealed.size(); ++i) {
    std::string changed = sealed;
    // Flipping the lowest bit of any one byte must be noticed, wherever it stands; the line after
    // next does the same for every shorter beginning, the empty one included.
    changed[i] ^= 1;
    EXPECT_FALSE(Unseal(changed, "key")) << i;
    EXPECT_FALSE(Unseal(sealed.substr(0, i), "key"));
  }
}

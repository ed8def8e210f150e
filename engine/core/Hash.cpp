/*
 * Wraps OpenSSL's digests and its Base64 coder for strings. Both Base64 directions work in pieces,
 * whose sizes are whole groups of 3 bytes or 4 letters, so that the pieces join without a seam.
 */
#include "engine/core/Hash.h"

#include <openssl/evp.h>

#include <stdexcept>

#include "engine/core/RawBytes.h"

namespace engine {

namespace {

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr))
    throw std::runtime_error("this kind of digest is switched off");
  return fmt::format("{:02x}", fmt::join(digest, digest + size, ""));
}

}  // namespace

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

std::string ToBase64(std::string_view bytes) {
  // As a multiple of 3 it lets only the last piece get padding. The zero behind a piece is
  // overwritten by the next.
  constexpr size_t kAtOnce = 3 << 20;                      // the library counts in int
  // 4 bytes need two groups, so 8 letters and the zero: (4 + 2) / 3 * 4 + 1 = 9.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // it also writes a zero behind the text
  for (size_t i = 0; i < bytes.size(); i += kAtOnce)
    EVP_EncodeBlock(Raw(text) + i / 3 * 4, Raw(bytes) + i, int(std::min(kAtOnce, bytes.size() - i)));
  text.pop_back();
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  constexpr size_t kAtOnce = 4 << 20;
  std::string packed(text);
  std::erase_if(packed, [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); });
  // The library takes "=" for a zero wherever it stands.
  const size_t letters = std::min(packed.find('='), packed.size());
  const size_t padding = packed.size() - letters;
  if (packed.size() % 4 || padding > 2 || packed.find_first_not_of('=', letters) != packed.npos)
    return std::nullopt;
  std::string bytes(packed.size() / 4 * 3, '\0');
  for (size_t i = 0; i < packed.size(); i += kAtOnce)
    if (EVP_DecodeBlock(Raw(bytes) + i / 4 * 3, Raw(packed) + i, int(std::min(kAtOnce, packed.size() - i))) <
        0)
      return std::nullopt;
  // Padding was decoded as zero bytes, which go here: "QQ==" has 2 letters and a padding of 2, so
  // of 3 bytes 1 is left.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

}  // namespace engine

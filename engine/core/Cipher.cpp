/*
 * Encrypts and decrypts strings through OpenSSL's EVP interface. The functions that do so pick an
 * algorithm, build a Cipher for one message and hand the input to its Run. Seal lays its result
 * out as nonce, tag and hidden bytes, and Unseal cuts it apart at the same offsets, so the two
 * must change together. Sizes that don't fit give no result, while an algorithm that OpenSSL
 * refuses throws.
 */
#include "engine/core/Cipher.h"

#include <fmt/ranges.h>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

#include "engine/core/RawBytes.h"

namespace engine {

namespace {

// In bytes. GCM adds no padding, so a sealed text is 12 + 16 = 28 bytes longer than the plain one.
constexpr size_t kNonce = 12, kTag = 16;

// Holds the OpenSSL context of a single message. Run finishes that context, so an object serves
// for one Run.
class Cipher {
 public:
  // The order matters: OpenSSL takes 0 for decrypting and 1 for encrypting.
  enum Direction { Decrypt, Encrypt };
  Cipher(const EVP_CIPHER* kind, std::string_view key, std::string_view nonce, Direction direction)
      : context_(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free) {
    // OpenSSL gets bare pointers here, so the key must already have the length that `kind` asks
    // for. ECB takes no nonce, hence the null.
    if (!EVP_CipherInit_ex(Get(), kind, nullptr, Raw(key), nonce.empty() ? nullptr : Raw(nonce), direction))
      throw std::runtime_error("this cipher is switched off");
  }
  EVP_CIPHER_CTX* Get() const { return context_.get(); }

  std::optional<std::string> Run(std::string_view bytes) const {
    // Padding can add a whole block: 16 bytes for AES become 32.
    std::string result(bytes.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    size_t done = 0;
    int size = 0;
    constexpr size_t kAtOnce = 1 << 24;  // the library counts in int
    // Empty input skips the loop, but the final step below still writes its block of padding.
    for (; !bytes.empty(); bytes.remove_prefix(std::min(kAtOnce, bytes.size()))) {
      if (!EVP_CipherUpdate(Get(), Raw(result) + done, &size, Raw(bytes),
                            int(std::min(kAtOnce, bytes.size()))))
        return std::nullopt;
      done += size_t(size);
    }
    // In decrypting, a wrong tag or broken padding shows only here, so no output may leave before
    // this step.
    if (!EVP_CipherFinal_ex(Get(), Raw(result) + done, &size)) return std::nullopt;
    result.resize(done + size_t(size));
    return result;
  }

 private:
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context_;
};

// SHA-256 turns a text of any length into the 32 bytes that AES-256 needs.
std::string KeyBytes(std::string_view text) {
  std::string key(32, '\0');
  if (!EVP_Digest(text.data(), text.size(), Raw(key), nullptr, EVP_sha256(), nullptr))
    throw std::runtime_error("this kind of digest is switched off");
  return key;
}

std::optional<std::string> AesBlocks(std::string_view bytes, std::string_view key,
                                     Cipher::Direction direction) {
  const EVP_CIPHER* kind = key.size() == 16   ? EVP_aes_128_ecb()
                           : key.size() == 24 ? EVP_aes_192_ecb()
                           : key.size() == 32 ? EVP_aes_256_ecb()
                                              : nullptr;
  if (!kind) return std::nullopt;
  return Cipher(kind, key, "", direction).Run(bytes);
}

}  // namespace

std::string Seal(std::string_view bytes, std::string_view key) {
  std::string nonce(kNonce, '\0'), tag(kTag, '\0');
  // Each message needs a new nonce: GCM no longer protects when one repeats under the same key.
  if (RAND_bytes(Raw(nonce), kNonce) != 1) throw std::runtime_error("no random numbers");
  const Cipher cipher(EVP_aes_256_gcm(), KeyBytes(key), nonce, Cipher::Encrypt);
  const std::optional<std::string> hidden = cipher.Run(bytes);
  // The tag exists only once Run has finished.
  if (!hidden || !EVP_CIPHER_CTX_ctrl(cipher.Get(), EVP_CTRL_GCM_GET_TAG, kTag, tag.data()))
    throw std::runtime_error("can't encrypt");
  return nonce + tag + *hidden;
}

std::optional<std::string> Unseal(std::string_view sealed, std::string_view key) {
  // Exactly 28 bytes pass: that is an empty text, sealed.
  if (sealed.size() < kNonce + kTag) return std::nullopt;
  std::string tag(sealed.substr(kNonce, kTag));
  const Cipher cipher(EVP_aes_256_gcm(), KeyBytes(key), sealed.substr(0, kNonce), Cipher::Decrypt);
  // Must come before Run, whose final step compares this tag with the computed one.
  if (!EVP_CIPHER_CTX_ctrl(cipher.Get(), EVP_CTRL_GCM_SET_TAG, kTag, tag.data())) return std::nullopt;
  return cipher.Run(sealed.substr(kNonce + kTag));
}

std::string RandomKey() {
  std::array<unsigned char, 32> bytes;
  if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw std::runtime_error("no random numbers");
  // Two digits a byte, with leading zeros, so 32 bytes always give 64 digits.
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

std::optional<std::string> EncryptAesBlocks(std::string_view bytes, std::string_view key) {
  return AesBlocks(bytes, key, Cipher::Encrypt);
}
std::optional<std::string> DecryptAesBlocks(std::string_view bytes, std::string_view key) {
  return AesBlocks(bytes, key, Cipher::Decrypt);
}

// Triple DES encrypts, decrypts and encrypts again; with equal keys the first two passes cancel
// out.
std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key, std::string_view vector) {
  if (key.size() != 8 || vector.size() != 8) return std::nullopt;
  // The library has retired DES, but triple DES with three equal keys comes to the same.
  return Cipher(EVP_des_ede3_cbc(), fmt::format("{0}{0}{0}", key), vector, Cipher::Encrypt).Run(bytes);
}

}  // namespace engine

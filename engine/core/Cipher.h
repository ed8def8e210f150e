// Texts and files that only the holder of a key can read.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// For what the game keeps on the device: nobody without the key can read it or change it unnoticed. Any text
// serves as the key. Unseal gives nothing for other keys and for bytes that aren't what Seal made.
std::string Seal(std::string_view bytes, std::string_view key);
std::optional<std::string> Unseal(std::string_view sealed, std::string_view key);

// A text that nobody can guess, of 64 hexadecimal digits: a key, or a token.
std::string RandomKey();

// AES in single blocks (ECB) with PKCS7 padding, the form of the server's configuration files; equal blocks
// show, so use it for nothing else. The key has 16, 24 or 32 bytes; otherwise, and for damaged bytes, there
// is no result.
std::optional<std::string> EncryptAesBlocks(std::string_view bytes, std::string_view key);
std::optional<std::string> DecryptAesBlocks(std::string_view bytes, std::string_view key);

// DES in chained blocks (CBC) with PKCS7 padding, for the passwords of files that were made that way: it
// hides nothing from who tries. Key and vector have 8 bytes; otherwise there is no result.
std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key, std::string_view vector);

}  // namespace engine

// Text as the bytes that the cryptographic library takes and fills.
#pragma once
#include <string>
#include <string_view>

namespace engine {

inline const unsigned char* Raw(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
inline unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

}  // namespace engine

// Zip archives in memory.
#pragma once
#include <map>
#include <string>
#include <string_view>

namespace engine {

// The archive's files by name, and "". One that is damaged or far too large gives the reason.
[[nodiscard]] std::string ReadZip(std::string_view archive, std::map<std::string, std::string>& files);

// Writes the archive's files into the folder, in place of those that are there already, and returns "". An
// archive that is damaged, far too large or has names that lead out of the folder gives the reason and writes
// nothing.
[[nodiscard]] std::string Unzip(std::string_view archive, const std::string& folder);

// An archive of these files, by name. Equal files give equal bytes.
std::string Zip(const std::map<std::string, std::string>& files);

}  // namespace engine

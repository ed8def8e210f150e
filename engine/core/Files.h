// Files of this device. Paths are UTF-8 with "/".
//
//   const std::string folder = Files::DataFolder() + "/notes";
//   if (auto path = Files::Inside(folder, nameFromOutside)) Files::Write(*path, text);
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Files {
 public:
  // What is kept between runs of the game. A run that was given no folder, as in tests, has an empty one of
  // its own, which ends with it.
  static const std::string& DataFolder();
  static void UseFolder(std::string data);

  // A path in the project's folder, such as "assets/views".
  static std::string Project(std::string_view path);

  // A file that ships with the game, such as "shaders/mesh.vert".
  static std::optional<std::string> BuiltIn(std::string_view name);

  // Nothing when there is no such file or it can't be read; only the latter is logged.
  static std::optional<std::string> Read(const std::string& path);

  // These make missing folders, and log and return false when they fail. After a crash the file has either
  // its old content or all of the new. Two that write one file at the same moment spoil it.
  static bool Write(const std::string& path, std::string_view bytes);
  // Also safe from a loss of power, and for the eyes of this user only. Slower.
  static bool WritePrivate(const std::string& path, std::string_view bytes);
  // Replaces a file of that name.
  static bool Move(const std::string& from, const std::string& to);
  // A file, or a folder with all that is in it. Fine when there is none.
  static bool Delete(const std::string& path);

  static bool Exists(const std::string& path);  // a file, not a folder
  // The names of the files directly in a folder, sorted; not those of folders.
  static std::vector<std::string> Names(const std::string& folder);

  // The path of "name" or "some/name" in the folder. Nothing when the name would lead out of it.
  static std::optional<std::string> Inside(std::string_view folder, std::string_view name);
};

}  // namespace engine

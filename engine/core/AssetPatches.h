// Files that take the place of built-in ones, by the asset's name: "clips/Boat.clips", "Sound/cow.mp3",
// "views/SettingDialog.view" (templates are known by their class, so without further folders).
// What has been loaded already stays as it is.
#pragma once
#include <map>
#include <string>
#include <string_view>

namespace engine {

struct AssetPatches {
  std::map<std::string, std::string, std::less<>> paths;

  // Null for an asset that is as it was built in.
  const std::string* Find(std::string_view name) const {
    const auto found = paths.find(name);
    return found == paths.end() ? nullptr : &found->second;
  }
};

}  // namespace engine

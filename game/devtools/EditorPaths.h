// Where the art of the project is: beside the game, in the first of its git submodules.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct EditorPaths {
  // Asks git, once in a run: Run::Get<EditorPaths>().
  EditorPaths() : EditorPaths(GetFirstSubmodule()) {}
  explicit EditorPaths(const std::string& firstModule);

  std::string FirstModule;
  std::string EnglishLibPath = "Assets/Editor/ResourceCheck/Samples~/EnWords.csv";
  std::string ArtResourceRootPath, ArtUnitFbxPath, ArtBuildingFbxPath, ArtEffectPath;
  std::string EditableAssetsPath, SpriteCheckAsset, UnitFbxCheckAsset, BuildingFbxCheckAsset,
      EffectCheckAsset;

  // What git says in that folder. Nothing, and a line in the log, when it fails.
  static std::optional<std::string> ExecuteGit(const std::string& folder, std::vector<std::string> arguments);
  static std::vector<std::string> GetSubmodulePaths();
  // From what "git submodule foreach pwd" says.
  static std::vector<std::string> PathsIn(std::string_view output);
  static std::string GetFirstSubmodule();  // "Assets" without any
};

}  // namespace game

// A folder for one test, which goes with it, also when the test fails halfway:
//
//   const TempFolder folder;
//   { Game game(folder, Game::kStart); … }
//   Game next(folder, Game::kStart + 20);  // begins with what the first one has left there
#pragma once
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

class TempFolder {
 public:
  TempFolder() : path_(testing::TempDir() + "island-XXXXXX") {
    if (!mkdtemp(path_.data())) throw std::runtime_error("there is no room for " + path_);
  }
  ~TempFolder() {
    std::error_code error;
    std::filesystem::remove_all(path_, error);
  }
  TempFolder(const TempFolder&) = delete;
  TempFolder& operator=(const TempFolder&) = delete;

  operator const std::string&() const { return path_; }

 private:
  std::string path_;
};

// What is stored is found again by its names. Files of the tests list those that players may already have.
#pragma once
#include <fstream>
#include <set>
#include <string>

#include <gtest/gtest.h>

#include "engine/core/Files.h"

inline void ExpectStoredNames(const std::string& file, const std::set<std::string>& stored) {
  std::set<std::string> known;
  std::ifstream lines(engine::Files::Project(file));
  for (std::string line; std::getline(lines, line);) known.insert(line);
  for (const std::string& line : known)
    EXPECT_TRUE(stored.contains(line)) << line << "\nPlayers lose what they have under a name that is gone.";
  for (const std::string& line : stored)
    EXPECT_TRUE(known.contains(line)) << line << "\nAdd this line to " << file << ", so that its names stay.";
}

// Writes the files that ship with the game into a folder: make_content FOLDER
#include <cstdio>

#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "server/content/ContentFiles.h"

int main(int count, char** arguments) {
  if (count != 2) {
    std::puts("make_content FOLDER");
    return 2;
  }
  engine::Run run;
  try {
    for (const auto& [name, text] : server::BuiltInFiles(server::Content()))
      if (!engine::Files::Write(fmt::format("{}/{}", arguments[1], name), text)) return 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

#include "tests/Album.h"

#include <cstdlib>
#include <string>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/icons/Icons.h"

using engine::Run;

Album::Album() {
  if (!std::getenv("ALBUM")) return;
  Run::Get<engine::Window>().Open({.title = "Album", .size = {1600, 900}, .headless = true});
  Run::Get<engine::Pictures>().SetMaker(game::DrawIcon);
}

void Album::Add(std::string_view name) {
  const char* folder = std::getenv("ALBUM");
  if (!folder) return;
  auto& frame = Run::Get<engine::Engine>();
  Run::Get<engine::Renderer>().SetQuality({});
  frame.Draw();
  frame.Picture().Read().SavePng(std::string(folder) + "/" + std::string(name) + ".png");
}

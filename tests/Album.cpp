/*
 * Saves the screen as PNG files in the folder that ALBUM names; when that is unset or empty, both
 * methods return at once.
 */
#include "tests/Album.h"

#include <fmt/format.h>

#include <cstdlib>
#include <string_view>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Renderer.h"
#include "game/art/icons/Icons.h"

using engine::Run;

namespace {

std::string_view Folder() {
  const char* folder = std::getenv("ALBUM");
  // getenv gives null for an unset variable, and a string_view can't be made from null.
  return folder ? folder : "";
}

}  // namespace

Album::Album() {
  if (Folder().empty()) return;
  Run::Get<engine::Window>().Open({.title = "Album", .size = {1600, 900}, .headless = true});
  Run::Get<engine::Pictures>().SetMaker(game::DrawIcon);
}

void Album::Add(std::string_view name) {
  if (Folder().empty()) return;
  auto& frame = Run::Get<engine::Engine>();
  Run::Get<engine::Renderer>().SetQuality({});
  // Draws a frame now, so that the picture shows the present state.
  frame.Draw();
  frame.Picture().Read().SavePng(fmt::format("{}/{}.png", Folder(), name));
}

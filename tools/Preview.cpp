// Draws views from their templates to PNG files, to be judged by eye:
//   tools/build debug preview && build/debug/preview 1920x1080 /tmp StashDialog tools/Skin.view
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/art/icons/Icons.h"

using namespace engine;

namespace {

// The class of templates that only show something.
struct Sample : View {};
VIEW(Sample, View)

// Shows a view by its class's name, or from a template file that isn't among the game's.
Object* Show(const std::string& what, Object* parent) {
  if (!what.ends_with(".view")) return Run::Get<Views>().Open(what, parent);
  std::ostringstream text;
  text << std::ifstream(what).rdbuf();
  TemplateLine root;
  ParseTemplate(text.str(), what, root);
  const ViewClass* view = ViewClass::Find(root.name);
  const Object* pattern = view ? Run::Get<Views>().Build(*view, text.str(), what) : nullptr;
  return pattern ? Object::Instantiate(*pattern, parent) : nullptr;
}

// Texts that the game would fill show what they are for.
void FillTexts(Object& object) {
  object.ForEach<Text>(
      [](Text* text) {
        if (text->text.empty()) text->Set(TitleOf(text->object->name));
        return true;
      },
      true);
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) {
    std::fprintf(stderr, "preview WIDTHxHEIGHT FOLDER VIEW...\n");
    return 2;
  }
  int width = 0, height = 0;
  if (std::sscanf(arguments[1], "%dx%d", &width, &height) != 2) return 2;
  int failed = 0;
  for (int i = 3; i < count; ++i) {
    engine::Run run;
    if (!Run::Get<Window>().Open({.size = {width, height}, .headless = true})) return 1;
    Run::Get<Pictures>().SetMaker(game::DrawIcon);
    Engine& frame = Run::Get<Engine>();
    frame.Step(0.02);
    Canvas* canvas = Canvas::Create("canvas");
    Box::Create("island", canvas->object)->Stretch();
    Object* shown = Show(arguments[i], canvas->object);
    if (!shown) {
      ++failed;
      continue;
    }
    FillTexts(*shown);
    for (int step = 0; step < 60; ++step) frame.Step(0.02);
    frame.Draw();
    if (!frame.Picture().Read().SavePng(std::string(arguments[2]) + "/" +
                                        std::filesystem::path(arguments[i]).stem().string() + ".png"))
      ++failed;
  }
  return failed;
}

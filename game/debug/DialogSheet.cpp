/*
 * Paints the templates of dialogs and frames, filled with sample content, side by side into an
 * offscreen picture and saves it as a PNG. The views are collected and sorted by name, and each is
 * opened at full canvas size under a label, then shrunk into its place in a grid. The whole sheet
 * is painted twice before it is read back.
 */
#include "game/debug/DialogSheet.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/ScreenKit.h"
#include "game/shell/AssetBundleManager.h"
#include "game/ui/BaseUI.h"
#include "game/ui/DialogUtil.h"

namespace game {
namespace {

constexpr int kColumns = 4;
constexpr float kScale = 1 / 3.f, kLabel = 40;

bool IsDialog(const Object& pattern) { return pattern.Get<BaseUI>() || pattern.Get<Dialogs::Dialog>(); }

constexpr std::string_view kNumbers[] = {"count", "num", "number", "price", "cost", "level", "time"};
constexpr std::string_view kIcons[] = {"icon", "image", "img", "sprite", "animal"};

// Compares whole words of the object's name: the word "price" matches, "pricey" doesn't.
bool HasWord(const Object& object, std::span<const std::string_view> words) {
  return std::ranges::any_of(WordsOf(object.name), [&](const std::string& word) {
    return std::ranges::find(words, word) != words.end();
  });
}

// What the game would fill shows what it is for, lists show some of their cells.
void Fill(Object& object) {
  // Comes first, so that the lists have their cells before images and texts are looked for. Each
  // cell goes through Fill itself, which covers lists within lists.
  object.ForEach<ListView>(
      [](ListView* list) {
        list->Show(8, [](int, Object& cell) { Fill(cell); });
        return true;
      },
      true);
  object.ForEach<Image>(
      [](Image* image) {
        if (image->sprite.empty() && image->skin.empty() && HasWord(*image->object, kIcons))
          image->sprite = "wheat";
        return true;
      },
      true);
  object.ForEach<Text>(
      [](Text* text) {
        if (text->text.empty())
          text->Set(HasWord(*text->object, kNumbers) ? "27" : TitleOf(text->object->name));
        return true;
      },
      true);
}

void AddScreen(Object& sheet, std::string_view view, Vec2 corner, Vec2 size) {
  Box* label = Box::Create("label", &sheet, {size.x * kScale, kLabel});
  label->Hang({0, 1}, corner, label->Size());
  label->object->Add<Text>()->text = view;
  Box* screen = Box::Create(view, &sheet);
  // The box keeps the full canvas size and only its scale shrinks, so the view is laid out as in
  // the game. The mask keeps what sticks out from covering the neighbours.
  screen->Hang({0, 1}, corner - Vec2(0, kLabel), size);
  screen->object->SetLocalScale(kScale);
  screen->object->Add<Mask>();
  screen->object->Add<Image>()->color = palette::Grass;
  Fill(*Run::Get<Views>().Open(view, screen->object));
}

}  // namespace

bool SaveDialogSheet(const std::string& file) {
  AssetBundleManager::UnzipResourceFile("lang", true);  // nobody may have played here yet
  Run::Get<Canvases>().SetWindow(Run::Get<Window>().Size());
  std::vector<std::string_view> views;
  bool allFine = true;
  for (const ViewClass& view : ViewClass::All()) {
    if (view.path.empty()) continue;
    const Object* pattern = Run::Get<Views>().Pattern(view.name);
    // A broken template makes the result false, but the other views are still drawn.
    allFine &= pattern != nullptr;
    if (pattern && IsDialog(*pattern)) views.push_back(view.name);
  }
  std::ranges::sort(views);

  const Vec2 screen = ScreenKit::GetCanvasSize();  // of each of them
  // A canvas of 1200 by 600 would give places of 400 by 240: a third of each side, plus 40 for the
  // label.
  const Vec2 step = screen * kScale + Vec2(0, kLabel);
  // Rounded up: 9 views need (9 + 3) / 4 = 3 rows. Without views, the size below still counts one
  // row, so the picture has a height.
  const int rows = (static_cast<int>(views.size()) + kColumns - 1) / kColumns;
  const Vec2 size(step.x * kColumns, step.y * float(std::max(rows, 1)));
  Object* sheet = Box::Create("sheet", nullptr, size)->object;
  sheet->Add<Canvas>();
  sheet->SetLocalPosition({size / 2.f, 0});
  // Rows go downwards, hence the minus: the view with index 5 lands in column 1, one step down.
  for (size_t i = 0; i < views.size(); ++i)
    AddScreen(*sheet, views[i], step * Vec2(float(i % kColumns), -float(i / kColumns)), screen);

  const gl::Framebuffer picture(IVec2(size), gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  // Texts that fit their boxes to them move the others in the second round.
  for (int round = 0; round < 2; ++round) {
    painter.Begin(picture, {0, 0, size.x, size.y});
    painter.Box({0, 0, size.x, size.y}, 0, palette::Panel);
    Run::Get<Canvases>().Paint(painter);
    painter.End();
  }
  sheet->DestroyNow();
  // Saving stands first, so the picture is written even when a template was broken.
  return picture.Read().SavePng(file) && allFine;
}

}  // namespace game

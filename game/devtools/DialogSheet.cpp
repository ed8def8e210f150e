/*
 * Draws every view that isn't a widget into one PNG. SaveDialogSheet collects the names, and
 * MakeTile opens each view on a ground of its own, fills its gaps with sample content and scales
 * it down. ArrangeAll then looks for a width at which the rows aren't too high, and Paint renders
 * the sheet off screen. Sizes are final only once a tile is made, so arranging has to come after
 * all tiles, and painting after arranging.
 */
#include "game/devtools/DialogSheet.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/ScreenKit.h"
#include "game/shell/AssetBundleManager.h"
#include "game/ui/BaseUI.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {
namespace {

constexpr float kTallest = 16000;  // cards refuse pictures that are not much larger
constexpr float kScreenScale = 1 / 3.f, kPartScale = 0.5f, kLabel = 36, kGap = 8;
constexpr float kAround = 30;  // a part, on its ground
constexpr Vec2 kSmallest(300, 100);

bool IsDialog(const Object& pattern) { return pattern.Get<BaseUI>() || pattern.Get<Dialogs::Dialog>(); }

constexpr std::string_view kNumbers[] = {"count", "num",  "number", "price", "cost",
                                         "level", "time", "amount", "value", "score"};
constexpr std::string_view kIcons[] = {"icon", "image", "img", "sprite", "animal"};

// Whole words are compared, so a longer word that merely contains one of these doesn't count.
bool HasWord(const Object& object, std::span<const std::string_view> words) {
  return std::ranges::any_of(WordsOf(object.name), [&](const std::string& word) {
    return std::ranges::find(words, word) != words.end();
  });
}

// What the game would fill shows what it is for, lists show some of their cells.
void Fill(Object& object) {
  // The cells are filled by the same rules, so lists inside cells get their samples too.
  for (ListView* list : object.GetAllInChildren<ListView>(true))
    list->Show(8, [](int, Object& cell) { Fill(cell); });
  for (Image* image : object.GetAllInChildren<Image>(true)) {
    const bool isPart = image->object->name != TypeName<Image>();  // else it is only a patch of colour
    if (isPart && image->sprite.empty() && image->skin.empty() && HasWord(*image->object, kIcons))
      image->sprite = "wheat";
  }
  for (Text* text : object.GetAllInChildren<Text>(true)) {
    if (text->text.empty()) text->Set(HasWord(*text->object, kNumbers) ? "27" : TitleOf(text->object->name));
  }
  for (Button* button : object.GetAllInChildren<Button>(true)) {
    // Bare means that nothing tells what the button does: no text, no sprite and no Text below it,
    // even a hidden one.
    const bool isBare =
        button->text.empty() && button->sprite.empty() && !button->object->GetInChildren<Text>(true);
    if (isBare && button->skin.starts_with("button/")) button->text = TitleOf(button->object->name);
  }
}

// One view with its name over it.
struct Tile {
  Box* box;
  bool isScreen;  // else a part of other views
};

// What can be seen of it, on the sheet.
Rect SeenOf(Object& view) {
  // Boxes are measured below, so pending layout has to be done first.
  Run::Get<LayoutQueue>().Run();
  // The limits start the wrong way round, so the first visual sets both. If none counts, low stays
  // above high and the result is an empty Rect, whose zero width MakeTile tests for.
  Vec2 low(1e9f), high(-1e9f);
  view.ForEach<Visual>([&](Visual* visual) {
    // What lies inside a ScrollView may reach far beyond it and would spoil the measure. The
    // search begins at the parent, so a visual on the ScrollView's own object still counts.
    if (dynamic_cast<Group*>(visual) || visual->object->Parent()->GetInParent<ScrollView>()) return true;
    const Rect place = visual->GetBox().OnScreen();
    low = glm::min(low, Vec2(place.x, place.y));
    high = glm::max(high, Vec2(place.Right(), place.Top()));
    return true;
  });
  return low.x < high.x ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : Rect{};
}

Tile MakeTile(Object& sheet, std::string_view name) {
  Box* tile = Box::Create(name, &sheet);
  // The ground has the size of the whole canvas at first, so that a view that stretches with its
  // parent is laid out as on the screen.
  Box* ground = Box::Create("ground", tile->object, ScreenKit::GetCanvasSize());
  Object& view = *Run::Get<Views>().Open(name, ground->object);
  view.SetActive(true);
  Fill(view);
  if (Group* group = view.Get<Group>()) group->alpha = 1;
  // A view that shows nothing until it is needed is drawn with its first part.
  for (Object* part = &view; part && SeenOf(view).width == 0; part = part->Children().First())
    part->SetActive(true);
  Box& box = *Box::Of(&view);
  // Anchors that differ mean that the view stretches with its parent, so it is treated as a screen
  // even if it is no dialog.
  const bool isScreen = IsDialog(view) || box.AnchorMin() != box.AnchorMax();
  if (!isScreen) {
    // Both anchors go to the middle, so that the new size of the ground doesn't stretch the part.
    box.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    const Rect seen = SeenOf(view);
    // SeenOf measures on the screen, so this shift has to come before the ground is scaled and the
    // sheet is moved.
    box.SetPosition(box.Position() - seen.Center());
    // A part of 200 x 50 gets 30 on each side, 260 x 110, and is widened to 300 x 110. At half
    // scale with its label, the tile is 150 x 91.
    ground->SetSize(glm::max(seen.Size() + 2 * kAround, kSmallest));
  }
  const float scale = isScreen ? kScreenScale : kPartScale;
  tile->SetSize(ground->Size() * scale + Vec2(0, kLabel));
  ground->Hang({0, 0}, {0, 0}, ground->Size());
  ground->object->SetLocalScale(scale);
  ground->object->Add<Mask>();
  ground->object->Add<Image>()->color = isScreen ? palette::Grass : palette::Sand;

  Box* label = Box::Create("label", tile->object);
  label->Hang({0, 1}, {0, 0}, {tile->Size().x, kLabel});
  Text* text = label->object->Add<Text>();
  text->font = 22;
  text->maxLines = 1;
  text->text = name;
  return {tile, isScreen};
}

// In rows, as words on a page. Returns how high that is.
float Arrange(std::vector<Tile>& tiles, float width) {
  // In falling order true comes before false, so screens lead, and the taller of two comes first.
  // Equal ones keep the order by name that SaveDialogSheet gave them.
  std::ranges::stable_sort(tiles, std::greater{},
                           [](const Tile& tile) { return std::pair(tile.isScreen, tile.box->Size().y); });
  Vec2 at(kGap, 0);
  float bottom = 0;
  for (const Tile& tile : tiles) {
    const Vec2 size = tile.box->Size();
    // With a width of 1000 and tiles of 400 x 300, two fit, at 8 and 416. The third would end at
    // 1224, so it starts a new row at 8, 308 down.
    if (at.x + size.x > width) at = {kGap, bottom};
    tile.box->Hang({0, 1}, {at.x, -at.y}, size);
    at.x += size.x + kGap;
    bottom = std::max(bottom, at.y + size.y + kGap);
  }
  return bottom;
}

// In the shape of three screens or more, until it fits into a picture.
Vec2 ArrangeAll(std::vector<Tile>& tiles) {
  const float column = ScreenKit::GetCanvasSize().x * kScreenScale + kGap;
  Vec2 size(kGap + 3 * column, 0);
  do {
    // A column is added before the first try, so the narrowest sheet has room for four screens
    // side by side. Each further round widens it by one more, which lowers the rows.
    size.x += column;
    size.y = Arrange(tiles, size.x);
  } while (size.y > kTallest);
  // Rounded up, because the framebuffer is made in whole pixels and must not cut the edge.
  return glm::ceil(size);
}

Bitmap Paint(Vec2 size) {
  const gl::Framebuffer picture(IVec2(size), gl::Format::Rgba8);
  Painter& painter = Run::Get<Painter>();
  // Texts that fit their boxes to them move the others in the second round.
  for (int round = 0; round < 2; ++round) {
    painter.Begin(picture, {0, 0, size.x, size.y});
    painter.Box({0, 0, size.x, size.y}, 0, palette::Panel);
    Run::Get<Canvases>().Paint(painter);
    painter.End();
  }
  return picture.Read();
}

}  // namespace

bool SaveDialogSheet(const std::string& file) {
  AssetBundleManager::UnzipResourceFile("lang", true);
  Run::Get<Canvases>().SetWindow(Run::Get<Window>().Size());
  std::vector<std::string_view> views;
  bool allFine = true;
  for (const ViewClass& view : ViewClass::All()) {
    if (view.isWidget) continue;
    // A view without a usable pattern is left out and makes the result false, but the others are
    // still drawn.
    if (Run::Get<Views>().Pattern(view.name))
      views.push_back(view.name);
    else
      allFine = false;
  }
  std::ranges::sort(views);

  Object* sheet = Box::Create("sheet", nullptr)->object;
  sheet->Add<Canvas>();
  std::vector<Tile> tiles;
  for (std::string_view view : views) tiles.push_back(MakeTile(*sheet, view));
  const Vec2 size = ArrangeAll(tiles);
  Box::Of(sheet)->SetSize(size);
  // Moves the middle of the sheet to half its size, so that it covers the area from 0 to size,
  // which Paint draws.
  sheet->SetLocalPosition({size / 2.f, 0});
  const Bitmap picture = Paint(size);
  sheet->DestroyNow();
  // Saving comes first in the condition, so the picture is written even when a view was left out.
  return picture.SavePng(file) && allFine;
}

}  // namespace game

/*
 * Small helpers for views that measure things in window pixels, find what lies under a point and
 * restart effects. GetResults and GetTouchTwoResults only choose the points; GetResultsByPos does
 * the search, climbing from the touched object through its parents. Nothing is kept between calls:
 * input, canvases and camera are asked anew through Run.
 */
#include "game/ui/UIUtil.h"

#include "engine/ui/Text.h"

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Particles.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"

namespace game {

void UIUtil::DestroyChild(Object& parent) {
  while (Object* child = parent.Children().Last()) child->DestroyNow();
}

void UIUtil::UpdateTmpCountBg(std::span<const Part<Object>> countBgs, std::string_view count) {
  // With three backgrounds, "" and "7" give 1, "42" gives 2 and "12345" gives 3.
  const size_t fitting = std::min(std::max<size_t>(count.size(), 1), countBgs.size());
  for (size_t i = 0; i < countBgs.size(); ++i) countBgs[i]->SetActive(i + 1 == fitting);
}

void UIUtil::WidenFor(View& dialog, ListView& cells, int count) {
  Box *panel = Box::Of(dialog.object), *list = Box::Of(cells.object);
  // The last cell has no spacing after it: three cells of 100 with spacing 10 need 320.
  const float needed = float(count) * (cells.cell.x + cells.spacing.x) - cells.spacing.x;
  const float missing = needed - list->Size().x;
  if (missing > 0) panel->SetSize(panel->Size() + Vec2(missing, 0));
  cells.columns = std::max(count, 1);
}

Rect UIUtil::WrittenPart(const Text& text) {
  const Rect box = text.GetBox().OnScreen();
  // The layout is measured in the box's own units and scaled to pixels. A text 50 wide in a box of
  // 200, shown 400 wide, takes 100; with align 0.5 it starts 150 from the box's left edge. The
  // lower limit of 1 keeps an empty box from dividing by zero.
  const Vec2 size = text.Layout().Size() * box.Size() / glm::max(text.GetBox().Size(), 1.f);
  const Vec2 corner = Vec2(box.x, box.y) + (box.Size() - size) * text.align;
  return {corner.x, corner.y, size.x, size.y};
}

bool UIUtil::IsUnderPointer(const Object* object) {
  const Box* box = Box::Of(object);
  return box && object->Active() && box->Contains(Run::Get<Input>().Position());
}

bool UIUtil::WasPressed() {
  return std::ranges::any_of(Run::Get<Input>().Events(), [](const InputEvent& event) {
    return event.IsPress() && event.button == MouseButton::Left;
  });
}

std::vector<Object*> UIUtil::GetResultsByPos(Vec2 windowPoint) {
  std::vector<Object*> met;
  for (Object* at = Run::Get<Canvases>().Touched(windowPoint); at; at = at->Parent()) met.push_back(at);
  return met;
}

std::vector<Object*> UIUtil::GetResults() { return GetResultsByPos(Run::Get<Input>().MousePosition()); }

std::vector<Object*> UIUtil::GetTouchTwoResults() {
  const Input& input = Run::Get<Input>();
  const auto fresh = std::ranges::count(input.Events(), InputEvent::Kind::FingerDown, &InputEvent::kind);
  std::vector<Object*> met;
  // A second finger that joins a resting one makes only one fresh touch, and gives nothing.
  if (input.Touches().size() != 2 || fresh != 2) return met;
  for (const Input::Touch& touch : input.Touches())
    std::ranges::copy(GetResultsByPos(touch.position), std::back_inserter(met));
  return met;
}

void UIUtil::PlayParticleSystemEffect(Object& object) {
  object.ForEach<Particles>([](Particles* particles) {
    particles->Clear();
    particles->Play();
    return true;
  });
}

Vec2 TransformUtility::WorldToScreenPoint(Vec3 world) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  return camera ? Vec2(camera->ToWindow(world)) : Vec2(0);
}

Vec2 TransformUtility::WordPointToUIPoint(const Object& canvas, Vec3 world) {
  return canvas.ToLocal({WorldToScreenPoint(world), 0});
}

Bounds TransformUtility::CalculateBoundingBox(Object& object) {
  // Empty until the first mesh, so that no box at the scene's zero point gets included.
  std::optional<Bounds> all;
  for (const Drawable* drawn : object.GetAllInChildren<Drawable>())
    if (drawn->GetMesh()) all = all.value_or(drawn->GetBounds()).With(drawn->GetBounds());
  return all.value_or(Bounds{object.Position(), object.Position()});
}

}  // namespace game

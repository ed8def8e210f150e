#include "game/ui/UIUtil.h"

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Particles.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"

namespace game {

void UIUtil::DestroyChild(Object& parent) {
  while (Object* child = parent.Children().Last()) child->DestroyNow();
}

void UIUtil::UpdateTmpCountBg(std::span<const Part<Object>> countBgs, std::string_view count) {
  const size_t fitting = std::min(std::max<size_t>(count.size(), 1), countBgs.size());
  for (size_t i = 0; i < countBgs.size(); ++i) countBgs[i]->SetActive(i + 1 == fitting);
}

void UIUtil::WidenFor(View& dialog, ListView& cells, int count) {
  Box *panel = Box::Of(dialog.object), *list = Box::Of(cells.object);
  const float needed = float(count) * (cells.cell.x + cells.spacing.x) - cells.spacing.x;
  const float missing = needed - list->Size().x;
  if (missing > 0) panel->SetSize(panel->Size() + Vec2(missing, 0));
  cells.columns = std::max(count, 1);
}

bool UIUtil::IsUnderPointer(const Object* object) {
  const Box* box = Box::Of(object);
  const Input& input = Run::Get<Input>();
  return box && object->Active() &&
         box->Contains(input.Touches().empty() ? input.MousePosition() : input.Touches().front().position);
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

}  // namespace game

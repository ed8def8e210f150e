/*
 * Fits images to their pictures, moves pivots, and keeps lists of numbers as text in
 * SettingsStore, where the setter and the getter have to agree on the form.
 */
#include "game/base/kits/VantorKit.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/render/Pictures.h"

namespace game {

void VantorKit::SetNativeSize(Image& image, Vec2 maxWidthHeight) {
  Pictures& pictures = Run::Get<Pictures>();
  const Vec2 size = pictures.Get(pictures.Find(image.sprite)).image.size;
  // A negative limit in either direction lifts both.
  const bool isLimited = maxWidthHeight.x >= 0 && maxWidthHeight.y >= 0;
  const Vec2 scale = isLimited ? maxWidthHeight / size : Vec2(1);
  // One factor for both sides keeps the shape, and the 1 prevents enlarging: 400x200 within
  // 200x200 has factors 0.5 and 1, so it becomes 200x100.
  image.GetBox().SetSize(size * std::min({1.f, scale.x, scale.y}));
}

void VantorKit::SetPivot(Box& box, Vec2 pivot) {
  // Must be worked out while the box still has its old pivot. From (0, 0) to (0.5, 0.5), an
  // unscaled box of 100x40 shifts its position by (50, 20).
  const Vec2 moved = (pivot - box.Pivot()) * box.Size() * Vec2(box.object->LocalScale());
  box.SetPosition(box.Position() + moved);
  box.SetPivot(pivot);
}

// "3,14,15": a JSON list without its brackets.
void VantorKit::SetPrefsIntList(std::string_view key, const std::vector<int>& numbers) {
  auto& settings = Run::Get<SettingsStore>();
  if (numbers.empty()) return settings.Delete(key);
  const std::string list = ToJson(numbers);
  settings.SetString(key, list.substr(1, list.size() - 2));
}

std::vector<int> VantorKit::GetPrefsIntList(std::string_view key) {
  std::vector<int> numbers;
  const std::string error = FromJson("[" + Run::Get<SettingsStore>().GetString(key) + "]", numbers, key);
  // A failure is only logged; the caller gets the list as FromJson left it.
  if (!error.empty()) LogError("{}", error);
  return numbers;
}

}  // namespace game

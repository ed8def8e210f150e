#include "game/ui/CloudBanks.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/View.h"
#include "game/art/ModelLibrary.h"
#include "game/art/icons/Portrait.h"

namespace game {
namespace {

constexpr Color kBetween = Color::Hex(0xDCE6F0);
constexpr int kRows = 6, kColumns = 6;
constexpr float kLatest = 0.3f;  // they don't all set out at once

// The same clouds that lie over locked land, seen from the side.
PictureId CloudPicture() {
  struct Drawn {
    PictureId id = Run::Get<Pictures>().Add(
        "bank_of_clouds", Portrait(ModelLibrary::Shape("land_cloud").Whole(), 512, {.turn = 0, .down = 30}));
  };
  return Run::Get<Drawn>().id;
}

}  // namespace

WIDGET(CloudBanks)

void CloudBanks::Paint(Painter& painter) {
  const auto drift = float(std::fmod(Run::Get<Clock>().UnscaledTime() * 0.9, 2 * std::numbers::pi));
  const Rect area = GetBox().Local();
  const Vec2 step = area.Size() / Vec2(kColumns - 1, kRows - 1);
  painter.Box(area, 0, kBetween.WithAlpha(glm::smoothstep(0.7f, 1.f, cover)));
  // The lower ones lie before the others.
  for (int row = kRows - 1; row >= 0; --row) {
    for (int column = 0; column <= kColumns; ++column) {
      const float odd = std::sin(float(column) * 2.4f + float(row) * 4.1f);
      const float size = 2.2f * std::max(step.x, step.y) * (1 + 0.25f * std::sin(odd * 9));
      Vec2 middle =
          Vec2(area.x, area.y) + step * Vec2(float(column) - (row % 2 ? 0.5f : 0.f), float(row) + 0.3f * odd);
      // Each comes from the nearer side.
      const float fromLeft = middle.x - area.x, fromRight = area.x + area.width - middle.x;
      const float late = kLatest * (0.5f + 0.5f * odd);
      const float away = 1 - glm::smoothstep(0.f, 1.f, (cover - late) / (1 - kLatest));
      middle.x += fromLeft < fromRight ? -away * (fromLeft + size / 2) : away * (fromRight + size / 2);
      middle.x += 0.03f * size * std::sin(drift + odd * 5);
      painter.Picture(CloudPicture(), {middle.x - size / 2, middle.y - size / 2, size, size});
    }
  }
}

}  // namespace game

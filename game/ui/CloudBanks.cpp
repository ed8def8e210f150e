#include "game/ui/CloudBanks.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/View.h"

namespace game {
namespace {

constexpr Color kShade = Color::Hex(0xBFDDEC), kFoot = Color::Hex(0xDCEDF5), kHead = Color::Hex(0xFFFFFF);
constexpr int kRows = 6, kColumns = 10;

}  // namespace

WIDGET(CloudBanks)

void CloudBanks::Paint(Painter& painter) {
  const auto drift = float(std::fmod(Run::Get<Clock>().UnscaledTime() * 0.9, 2 * std::numbers::pi));
  const Rect area = GetBox().Local();
  const Vec2 step = area.Size() / Vec2(kColumns - 1, kRows - 1);
  // Whatever the window's shape, no gap is left between the puffs once they are grown.
  const float grown = glm::length(step) * 0.6f;
  painter.Box(area, 0, kShade.WithAlpha(glm::smoothstep(0.55f, 1.f, cover)));
  // The lower ones lie before the others, whose shaded feet show between their bright heads.
  for (int row = kRows - 1; row >= 0; --row) {
    for (int column = 0; column <= kColumns; ++column) {
      const float odd = std::sin(float(column) * 2.4f + float(row) * 4.1f);
      const float late = 0.2f * (1 + odd);  // they don't all begin at once
      const float size = glm::smoothstep(0.f, 1.f, (cover - late) / (1 - 0.4f));
      if (size <= 0) continue;
      const float radius =
          grown * size * (1.1f + 0.2f * std::sin(odd * 9) + 0.06f * std::sin(drift + odd * 5));
      const Vec2 middle =
          Vec2(area.x, area.y) + step * Vec2(float(column) - (row % 2 ? 0.5f : 0.f), float(row) + 0.3f * odd);
      const Rect puff{middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
      painter.Shadow(puff, radius, radius * 0.12f, kShade.WithAlpha(0.5f));
      painter.Box(puff, radius, {kHead, kFoot});
    }
  }
}

}  // namespace game

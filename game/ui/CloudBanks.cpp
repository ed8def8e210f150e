#include "game/ui/CloudBanks.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/View.h"

namespace game {
namespace {

constexpr Color kShade = Color::Hex(0xA9CFE4);
constexpr Color kColors[] = {Color::Hex(0xCDE8F2), Color::Hex(0xE8F4F6), palette::Paper};

// `aside` and `size` are parts of the puff's radius.
Rect Disc(Vec3 puff, Vec2 aside, float size) {
  const Vec2 middle = Vec2(puff) + aside * puff.z;
  const float radius = puff.z * size;
  return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
}

}  // namespace

WIDGET(CloudBanks)

void CloudBanks::Paint(Painter& painter) {
  const auto drift = float(std::fmod(Run::Get<Clock>().UnscaledTime() * 0.9, 2 * std::numbers::pi));
  constexpr int kBanks = 3;
  const Rect area = GetBox().Local();
  for (int bank = 0; bank < kBanks; ++bank) {
    const float depth = float(bank) / (kBanks - 1);
    const float reach = glm::mix(0.56f, 0.07f, depth) * area.width, puff = area.height / 5;
    const float gone = glm::smoothstep(0.f, 1.f, 1 - cover) * (area.width * 0.56f + 2 * puff);
    const Color color = kColors[bank], shade = Lerp(color, kShade, 0.5f);
    for (const float side : {-1.f, 1.f}) {
      const float rim = area.Center().x + side * area.width / 2, front = rim - side * (reach - gone);
      std::array<Vec3, 13> puffs;  // from the bottom to the top: x, y and the radius
      for (size_t i = 0; i < puffs.size(); ++i) {
        const float odd = std::sin(float(i) * 2.4f + float(bank) * 1.7f + side + drift);
        puffs[i] = {front - side * (odd * 0.3f + (i % 2 ? 0.25f : 0)) * puff,
                    area.y + (float(i) - 0.5f) * area.height / float(puffs.size() - 2),
                    puff * (i % 2 ? 0.62f : 0.95f) * (1 + 0.25f * odd)};
      }
      // Layer by layer and without an edge, so that the puffs run into one cloud. It is lit from the upper
      // left.
      for (const Vec3 p : puffs)
        painter.Shadow(Disc(p, {0, -0.12f}, 1), p.z, p.z * 0.3f, kShade.WithAlpha(0.4f));
      for (const Vec3 p : puffs) painter.Shadow(Disc(p, {0, 0}, 0.93f), p.z * 0.93f, p.z * 0.1f, shade);
      painter.Box({side < 0 ? front - area.width : front, area.y, area.width, area.height}, 0, color);
      for (const Vec3 p : puffs)
        painter.Shadow(Disc(p, {-0.07f, 0.1f}, 0.76f), p.z * 0.76f, p.z * 0.22f, color);
    }
  }
}

}  // namespace game

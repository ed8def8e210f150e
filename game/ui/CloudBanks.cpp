#include "game/ui/CloudBanks.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/View.h"
#include "game/art/kit/Dice.h"

namespace game {
namespace {

constexpr Color kUnderside = Color::Hex(0xB9C3E6);
constexpr int kRows = 6, kColumns = 6;
constexpr float kLatest = 0.3f;  // they don't all set out at once

// A heap of small puffs that melt into each other: of all heights at a place, the greatest one prevails, but
// softly. Light falls on it from above.
Bitmap DrawCloud() {
  constexpr int kSize = 384, kPuffs = 30;
  constexpr float kCrisp = 30;   // the less, the softer the joins
  constexpr float kUnseen = -9;  // most puffs are so far from a place that they change nothing there
  struct Puff {
    Vec2 middle;
    float radius;
  };
  Dice dice("bank of clouds");
  std::vector<Puff> puffs;
  for (int i = 0; i < kPuffs; ++i) {
    const float x = (float(i) + 0.5f) * 2 / kPuffs - 1, heap = std::sqrt(1 - x * x);
    const float y = 0.6f * heap * (i % 3 ? dice.Roll() : 0.9f) - 0.3f;
    puffs.push_back({{x * 0.72f, y}, dice.Between(0.13f, 0.22f) * (0.65f + 0.5f * heap)});
  }
  Bitmap picture{IVec2(kSize), {}};
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      const Vec2 at = (Vec2(x, y) + 0.5f) * 2.f / float(kSize) - 1.f;
      float sum = 1e-20f;
      Vec2 slope(0);
      for (const Puff& puff : puffs) {
        const Vec2 out = (at - puff.middle) / puff.radius;
        const float height = kCrisp * puff.radius * (1 - glm::dot(out, out));
        if (height < kUnseen) continue;
        const float share = std::exp(height);
        sum += share;
        slope += share * 2 * out;
      }
      const Vec3 normal = glm::normalize(Vec3(slope / sum, 1.1f));
      const float light = glm::smoothstep(-0.45f, 0.95f, glm::dot(normal, Vec3(-0.3f, 0.8f, 0.52f))) *
                          glm::mix(0.25f, 1.f, glm::smoothstep(-0.55f, 0.25f, at.y));
      const Color color = Lerp(kUnderside, palette::White, light)
                              .WithAlpha(glm::smoothstep(-0.02f, 0.03f, std::log(sum) / kCrisp));
      for (const float part : {color.r, color.g, color.b, color.a})
        picture.pixels.push_back(uint8_t(part * 255 + 0.5f));
    }
  return picture;
}

// What the light over the scene makes of something white. Noon leaves it as it is.
Color LightNow() {
  constexpr float kPale = 0.5f;  // so much less light a pale thing throws back at night: lamps outshine it
  const Stage& stage = Run::Get<Stage>();
  const Camera* camera = stage.MainCamera();
  const Ambience& now = camera && camera->light ? *camera->light : stage.ambience;
  const auto seen = [](const Ambience& air) { return (air.sun * 0.5f + air.sky) * air.exposure; };
  const Vec3 light = seen(now) / seen(Ambience::Noon()) * (1 - kPale * now.moonlight);
  const Vec3 color = glm::pow(glm::min(light, Vec3(1)), Vec3(1 / 2.2f));
  return {color.x, color.y, color.z};
}

// As large as it is seen. Clouds have all sizes: as a sprite, each would be made anew in every frame.
gl::Framebuffer MakeCloud() {
  constexpr int kSize = 192;
  const Rect area{0, 0, kSize, kSize};
  gl::Framebuffer cloud(IVec2(kSize), gl::Format::Rgba8);
  cloud.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(cloud, area);
  painter.Picture(Run::Get<Pictures>().Add("bank_of_clouds", DrawCloud()), area);
  painter.End();
  return cloud;
}

struct CloudPictures {
  gl::Framebuffer one = MakeCloud(), all;
};

}  // namespace

WIDGET(CloudBanks)

void CloudBanks::OnEnable() { light_ = LightNow(); }

void CloudBanks::Update() {
  constexpr float kColumnsASecond = 0.7f, kDawn = 0.3f;  // seconds
  const float seconds = Run::Get<Clock>().FrameTime();
  // Not while they come or go: each would change the side that it belongs to.
  if (cover == 1) drift_ += kColumnsASecond * seconds;
  light_ = Lerp(light_, LightNow(), 1 - std::exp(-seconds / kDawn));
}

// Dozens of large clouds lie over each other, and all are soft: a ninth of the pixels shows them as well.
void CloudBanks::LateUpdate() {
  constexpr float kCoarse = 3;
  if (!Run::Get<Window>().IsOpen()) return;
  const Rect area = GetBox().Local();
  const IVec2 size = glm::max(IVec2(GetBox().OnScreen().Size() / kCoarse), IVec2(1));
  gl::Framebuffer& all = Run::Get<CloudPictures>().all;
  if (all.Size() != size) all = gl::Framebuffer(size, gl::Format::Rgba8);
  all.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(all, area);
  PaintClouds(painter, area);
  painter.End();
}

void CloudBanks::Paint(Painter& painter) {
  if (!painter.Draws()) return;
  const gl::Framebuffer& all = Run::Get<CloudPictures>().all;
  if (all.Size().x > 0) painter.Picture(all.Color(), GetBox().Local(), {.tint = light_});
}

void CloudBanks::PaintClouds(Painter& painter, const Rect& area) const {
  const Vec2 step = area.Size() / Vec2(kColumns - 1, kRows - 1);
  painter.Box(area, 0, kUnderside.WithAlpha(glm::smoothstep(0.7f, 1.f, cover)));
  // The lower ones lie before the others.
  for (int row = kRows - 1; row >= 0; --row) {
    const float drift = drift_ * (1 + 0.3f * std::sin(float(row) * 2.f)), gone = std::floor(drift);
    for (int column = -1; column <= kColumns; ++column) {
      const float odd = std::sin((float(column) - gone) * 2.4f + float(row) * 4.1f);
      const float size = 2.2f * std::max(step.x, step.y) * (1 + 0.25f * std::sin(odd * 9));
      Vec2 middle = Vec2(area.x, area.y) + step * Vec2(float(column) + drift - gone - (row % 2 ? 0.5f : 0.f),
                                                       float(row) + 0.3f * odd);
      // Each comes from the nearer side.
      const float fromLeft = middle.x - area.x, fromRight = area.x + area.width - middle.x;
      const float late = kLatest * (0.5f + 0.5f * odd);
      const float away = 1 - glm::smoothstep(0.f, 1.f, (cover - late) / (1 - kLatest));
      middle.x += fromLeft < fromRight ? -away * (fromLeft + size / 2) : away * (fromRight + size / 2);
      painter.Picture(Run::Get<CloudPictures>().one.Color(),
                      {middle.x - size / 2, middle.y - size / 2, size, size});
    }
  }
}

}  // namespace game

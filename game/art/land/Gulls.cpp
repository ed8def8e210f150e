/*
 * Makes six birds and leads each round the edge of an area, on a path worked out anew from the
 * clock in every update. Awake has to fill the list before Update indexes it.
 */
#include "game/art/land/Gulls.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/art/ModelView.h"

namespace game {
namespace {

constexpr int kGulls = 6;
constexpr double kRoundTrip = 90;  // seconds

}  // namespace

void Gulls::Awake() {
  for (int i = 0; i < kGulls; i++) birds_.emplace_back(ModelView::Make("gull", object, i));
}

void Gulls::Update() {
  const double time = Run::Get<Clock>().Time();
  for (int i = 0; i < kGulls; i++) {
    // Each has its own way and pace, and small circles in the large one.
    const float way = float(std::fmod(time / (kRoundTrip + i * 7) + i * 0.37, 1)) * 6.2832f,
                small = way * (7 + float(i % 3));
    const Vec2 out = area_.Size() / 2.f + 4.f;
    const Vec3 place(area_.Center().x + std::cos(way) * out.x + std::cos(small) * 6,
                     7 + float(i) * 0.6f + std::sin(small * 0.5f) * 1.5f,
                     area_.Center().y + std::sin(way) * out.y + std::sin(small) * 6);
    // The heading needs the old position, so it is taken before the move. A bird that has hardly
    // moved, as when time stands still, keeps its heading, for no direction could be told.
    const Vec3 on = place - birds_[size_t(i)]->Position();
    birds_[size_t(i)]->SetPosition(place);
    if (glm::length(on) > 0.001f)
      birds_[size_t(i)]->SetRotation(glm::angleAxis(std::atan2(on.x, on.z), Vec3(0, 1, 0)));
  }
}

}  // namespace game

#include "game/ui/CloudMaskUI.h"

#include <array>

#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/ui/UILayerConst.h"

namespace game {

// Banks of clouds that roll in from both sides, the farthest first.
class CloudBanks : public Visual {
 public:
  float cover = 0;  // 1: nothing shows through

  Hit Test(Vec2) const override { return Hit::Caught; }
  void Paint(Painter& painter) override {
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
          const float odd = std::sin(float(i) * 2.4f + float(bank) * 1.7f + side);
          puffs[i] = {front - side * (odd * 0.3f + (i % 2 ? 0.25f : 0)) * puff,
                      area.y + (float(i) - 0.5f) * area.height / float(puffs.size() - 2),
                      puff * (i % 2 ? 0.62f : 0.95f) * (1 + 0.25f * odd)};
        }
        // Layer by layer, so that the puffs run into one cloud. It is lit from the upper left.
        for (const Vec3 p : puffs)
          painter.Shadow(Disc(p, {0, -0.12f}, 1), p.z, p.z * 0.3f, kShade.WithAlpha(0.4f));
        for (const Vec3 p : puffs) painter.Box(Disc(p, {0, 0}, 1), p.z, shade);
        painter.Box({side < 0 ? front - area.width : front, area.y, area.width, area.height}, 0, color);
        for (const Vec3 p : puffs) painter.Box(Disc(p, {-0.04f, 0.07f}, 0.92f), p.z, color);
      }
    }
  }

 private:
  // `aside` and `size` are parts of the puff's radius.
  static Rect Disc(Vec3 puff, Vec2 aside, float size) {
    const Vec2 middle = Vec2(puff) + aside * puff.z;
    const float radius = puff.z * size;
    return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
  }

  static constexpr Color kShade = Color::Hex(0xA9CFE4);
  static constexpr Color kColors[] = {Color::Hex(0xCDE8F2), Color::Hex(0xE8F4F6), palette::Paper};
};

class CloudCurtain : public View {
 public:
  Part<CloudBanks> clouds;
  Part<Text> loadingText;
  FIELDS(clouds, loadingText)

  bool isShowLoading = false;

  void MoveTo(float cover) {
    wanted_ = cover;
    if (clouds->cover == heading_) heading_ = wanted_;
    object->SetActive(true);
  }
  bool IsMoving() const { return clouds->cover != heading_ || heading_ != wanted_; }

  void Awake() override { loadingText->Set(LanguageHelper::LocalText("splash_loading")); }
  void Update() override {
    constexpr float kSeconds = 0.5f, kLongestStep = 0.2f;
    if (clouds->cover == heading_) heading_ = wanted_;
    const float step = Run::Get<Clock>().FrameTime() / kSeconds;
    // What they reveal took its time to build, which must not make them skip their way out.
    clouds->cover =
        std::clamp(clouds->cover + (heading_ > 0 ? step : -std::min(step, kLongestStep)), 0.f, 1.f);
    loadingText->object->SetActive(isShowLoading && heading_ > 0 && clouds->cover > 0.8f);
    if (!IsMoving() && wanted_ == 0) object->SetActive(false);
  }

 private:
  float heading_ = 0, wanted_ = 0;
};
WIDGET(CloudBanks)
VIEW(CloudCurtain, View, "Common/CloudMaskUI")

void CloudMaskUI::CloudIn(bool showText) {
  if (!curtain_) {
    // A lost connection is still told.
    Canvas* canvas = Canvas::Create("Clouds", UILayerConst::HighLayer - 1);
    Run::Get<World>().Keep(*canvas->object);
    curtain_ = Run::Get<Views>().Open<CloudCurtain>(canvas->object);
  }
  if (!curtain_) return;
  curtain_->isShowLoading = showText;
  curtain_->MoveTo(1);
}

void CloudMaskUI::CloudOut() {
  if (curtain_ && curtain_->object->ActiveSelf()) curtain_->MoveTo(0);
}

bool CloudMaskUI::IsAnimationPlaying() const { return curtain_ && curtain_->IsMoving(); }

bool CloudMaskUI::IsCovering() const { return curtain_ && curtain_->object->ActiveSelf(); }

}  // namespace game

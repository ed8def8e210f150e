#include "game/ui/CloudMaskUI.h"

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
      const Color color = kColors[bank], shade = Lerp(color, kShade, 0.45f);
      for (const float side : {-1.f, 1.f}) {
        const float rim = area.Center().x + side * area.width / 2, front = rim - side * (reach - gone);
        painter.Box({side < 0 ? front - area.width : front, area.y, area.width, area.height}, 0, color);
        for (int i = 7; i >= 0; --i) {  // the lower ones hide the shaded feet of those above
          const float odd = std::sin(float(i) * 2.4f + float(bank) * 1.7f + side);
          const float radius = puff * (0.85f + 0.3f * odd);
          const Vec2 middle(front - side * odd * puff * 0.35f, area.y + (float(i) - 0.3f) * puff * 0.8f);
          Puff(painter, middle, radius, {color, shade});
        }
      }
    }
  }

 private:
  // A ball that is lit from the upper left and throws a soft shadow on those behind it.
  static void Puff(Painter& painter, Vec2 middle, float radius, const Fill& fill) {
    const auto disc = [](Vec2 at, float size) { return Rect{at.x - size, at.y - size, 2 * size, 2 * size}; };
    painter.Shadow(disc(middle - Vec2(0, radius * 0.05f), radius), radius, radius * 0.16f,
                   kShade.WithAlpha(0.5f));
    painter.Box(disc(middle, radius), radius, fill);
    const float light = radius * 0.5f;
    painter.Shadow(disc(middle + Vec2(-0.16f, 0.26f) * radius, light), light, light * 0.95f,
                   kSunny.WithAlpha(0.6f));
  }

  static constexpr Color kShade = Color::Hex(0xA9CFE4), kSunny = Color::Hex(0xFAFDFD);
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

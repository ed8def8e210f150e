/*
 * Moves objects a little in each frame and chooses the pictures of images. Turning and breathing
 * go by unscaled time, while the strip of light follows the game's time. SetWebSpriteAuto looks
 * local paths up with a finder that can be replaced, and leaves others to a WebImage, which it
 * adds if there is none.
 */
#include "game/ui/general/Shine.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/art/icons/IconNames.h"
#include "game/base/webimage/WebImage.h"

namespace game {

WIDGET(UGMRotateAnim)
WIDGET(Breath)
VIEW(UGMLoading, View)
WIDGET(UIScanLight)

void UGMRotateAnim::Update() {
  if (stopped_) return;
  const float degrees = speed * Run::Get<Clock>().UnscaledFrameTime();
  const Vec3 axis = aboutUp ? Vec3(0, 1, 0) : Vec3(0, 0, 1);
  object->SetLocalRotation(object->LocalRotation() * glm::angleAxis(glm::radians(degrees), axis));
}

void Breath::Update() {
  constexpr double kSeconds = 3;
  constexpr float kDepth = 0.018f;
  // The remainder is taken as a double, since a float would lose the fraction of a large time.
  const auto turns = float(std::fmod(Run::Get<Clock>().UnscaledTime() / kSeconds, 1.0));
  const float air = kDepth * std::sin(turns * glm::two_pi<float>());
  // Replaces whatever scale the object had. At the fullest it is 1.018 high and 0.991 wide.
  object->SetLocalScale({1 - air * 0.5f, 1 + air, 1});
}

void UGMLoading::SetLoadingUiType(LoadingUiType newType) {
  type = newType;
  // The looks must stand in the order of LoadingUiType.
  for (size_t i = 0; i < looks.size(); ++i) looks[i]->SetActive(i == static_cast<size_t>(type));
}

void UIScanLight::OnEnable() { began_ = Run::Get<Clock>().Time(); }

void UIScanLight::Paint(Painter& painter) {
  const Rect area = GetBox().Local();
  const float strip = area.height * 0.9f;
  // A larger object is swept faster, and rests as long.
  const float size = std::max(1.f, strip / 200);
  // One round: across the area and out on both sides. An area of 400 by 100 gives 400 + 90 + 3000
  // = 3490, about 5 seconds.
  const float way = area.width + strip + 2 * Upset * size;
  // Begins after the first rest, so the strip enters as soon as it is enabled.
  const float gone =
      std::fmod(static_cast<float>(Run::Get<Clock>().Time() - began_) * Speed * size + Upset * size, way);
  const float x = gone - Upset * size - strip / 2;
  const float center = Forward ? area.x + x : area.Right() - x;
  painter.Clip(area, std::min(area.height, area.width) * 0.33f);
  painter.Transform({center, area.Center().y}, Vec2(1), -20);
  // The narrow strip lies on the wide one, which makes the middle brighter.
  for (float share : {0.5f, 0.26f}) {
    const float width = strip * share;
    // Three times as high as the area, so that the slanted ends stay outside the clip.
    painter.Box({center - width / 2, area.y - area.height, width, 3 * area.height}, 0,
                palette::White.WithAlpha(0.28f));
  }
}

ImageUtil::LocalSpriteFunc& ImageUtil::GetLocalSpriteFunc() {
  struct Finder {
    LocalSpriteFunc find = DefaultLoadSprite;
  };
  // Returned by reference: assigning to it replaces the finder for later calls.
  return Run::Get<Finder>().find;
}

std::string ImageUtil::DefaultLoadSprite(std::string_view path) {
  return HasIcon(path) ? std::string(path) : "";
}

void ImageUtil::SetWebSpriteAuto(Image& image, std::string_view path, const std::string& otherwise) {
  constexpr std::string_view kLocal = "local://";
  if (path.empty()) return;
  if (path.starts_with(kLocal)) {
    const LocalSpriteFunc& find = GetLocalSpriteFunc();
    const std::string sprite = find ? find(path.substr(kLocal.size())) : "";
    const std::string shown = sprite.empty() ? otherwise : sprite;
    auto* web = image.object->Get<WebImage>();
    // Without a WebImage nothing can replace the sprite later, so it is set directly.
    if (!web) {
      image.sprite = shown;
      return;
    }
    // Without this a picture from the web that is still on its way would replace the one that is shown.
    web->defaultSprite = shown;
    return web->SetWebSprite("");
  }
  auto* web = image.object->GetOrAdd<WebImage>();
  web->defaultSprite = otherwise;
  web->SetWebSprite(std::string(path));
}

}  // namespace game

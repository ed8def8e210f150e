/*
 * Plays a queue of fades on one black curtain over the window. The public calls each hand Start a
 * new queue, which replaces the old one; Next runs the first fade and is called again at its end
 * until none is left. alpha_ keeps the darkness reached, from which the next fade goes on.
 */
#include "game/minigames/tilematch/shell/CameraFade.h"

#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/ui/UILayerConst.h"

namespace game::AnimalMatch {

void CameraFade::FadeIn(float seconds, Call done, bool forced, float delay) {
  Start({{1, seconds, delay, forced, std::move(done)}});
}
void CameraFade::FadeOut(float seconds, Call done, bool forced, float delay) {
  Start({{0, seconds, delay, forced, std::move(done)}});
}
void CameraFade::FadeInToOut(float in, float wait, float out, Call dark, Call clear, float delay,
                             bool forced) {
  Start({{1, in, delay, forced, std::move(dark)}, {0, out, wait, false, std::move(clear)}});
}

void CameraFade::Start(std::deque<Fade> fades) {
  const bool cutsShort = IsFading();
  // Calls of a fade cut short come in their order, both of a FadeInToOut if neither has run, but
  // onComplete isn't raised for them.
  for (const Fade& left : std::exchange(fades_, {}))
    if (left.done) left.done();
  running_.Kill();  // last: whoever was told may have begun one
  if (fades.front().forced)
    Darken(1 - fades.front().to);
  else if (cutsShort)
    fades.front().delay = 0;
  fades_ = std::move(fades);
  Next();
}

void CameraFade::Next() {
  if (fades_.empty()) return;
  const Fade& fade = fades_.front();
  // A fade to black of 0.5 seconds that begins at 0.6 takes 0.2.
  const float seconds = fade.seconds * std::abs(fade.to - alpha_);  // it goes on from here at the same pace
  running_ = Tween::Value(nullptr, alpha_, fade.to, seconds, [this](float alpha) { Darken(alpha); },
                          {.ease = Ease::Linear, .delay = fade.delay, .unscaled = true, .onComplete = [this] {
                             const Call done = std::move(fades_.front().done);
                             fades_.pop_front();
                             // The next fade is set up before `done` runs, so that call may ask
                             // IsFading or start another fade.
                             Next();
                             if (done) done();
                             onComplete.Raise();
                           }});
}

void CameraFade::Darken(float alpha) {
  alpha_ = alpha;
  // Made at first use and kept when the scene changes, so a fade can span the change.
  if (!curtain_) {
    Canvas* canvas = Canvas::Create("[CameraFade]", UILayerConst::Tips);
    canvas->takesInput = false;
    Run::Get<World>().Keep(*canvas->object);
    Box* box = Box::Create("curtain", canvas->object);
    box->Stretch();
    curtain_ = box->object->Add<Image>();
  }
  curtain_->color = Color{0, 0, 0, alpha};
  curtain_->object->SetActive(alpha > 0);
}

}  // namespace game::AnimalMatch

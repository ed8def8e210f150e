#include "game/ui/OpenThings.h"

#include <ranges>

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Composition.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Seen.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIMask.h"

namespace game {
namespace {

constexpr float kMaskAlpha = 0.95f;

// On the mask's canvas, which stays while the mask itself is hidden.
class MaskKeeper : public Component {
 public:
  void LateUpdate() override { Run::Get<OpenThings>().Update(); }
};

// A tap on the window's own back is no tap beside it; nor is one on its title or its awning, which reach
// beyond that.
class WindowBack final : public Visual {
 public:
  Hit Test(Vec2 point) const override {
    if (GetBox().Local().Contains(point)) return Hit::Caught;
    const Vec3 place = object->ToWorld({point, 0});
    for (const Object* part : object->Children()) {
      const auto* image = part->Get<Image>();
      const auto* text = part->Get<Text>();
      const bool isSolid = (image && !image->skin.empty()) || (text && !text->skin.empty());
      if (part->Active() && isSolid && Box::Of(part)->Local().Contains(Vec2(part->ToLocal(place))))
        return Hit::Caught;
    }
    return Hit::Through;
  }
};

}  // namespace

void OpenThings::Add(Object& thing, Manner manner) {
  if (!mask_) MakeMask();
  std::erase_if(open_, [&](const Entry& entry) { return !entry.object || entry.object.Get() == &thing; });
  const bool hidesOthers = manner.layer && manner.darkens;
  if (manner.layer) {
    if (const Entry* below = TopWindowEntry()) {
      manner.layer = std::max(manner.layer, below->manner.layer);
      manner.darkens |= below->manner.darkens;  // else the island would light up behind both
    }
    Canvas* canvas = thing.GetOrAdd<Canvas>();
    canvas->order = *manner.layer;
    canvas->rank = lastRank_ += 2;  // the mask fits in between
    if (const Box* box = Box::Of(&thing); box->AnchorMin() == box->AnchorMax()) thing.GetOrAdd<WindowBack>();
  }
  open_.push_back({&thing, std::move(manner), hidesOthers});
  Run::Get<Seen>().Open(thing);
  Settle();
}

void OpenThings::Remove(const Object& thing, bool atOnce) {
  const bool wasWindow = std::ranges::any_of(
      open_, [&](const Entry& entry) { return entry.object.Get() == &thing && entry.IsWindow(); });
  std::erase_if(open_, [&](const Entry& entry) { return entry.object && entry.object->IsChildOf(&thing); });
  if (!wasWindow) return;
  // A window that comes to light again has the dark mask, even if it began without.
  for (Entry& below : std::views::reverse(open_))
    if (below.IsWindow()) {
      below.manner.darkens = true;
      break;
    }
  PlaceMask(atOnce);
}

void OpenThings::Dismiss(Object& thing) {
  constexpr float kSeconds = 0.2f, kSmall = 0.6f;
  Remove(thing);
  auto* group = thing.GetOrAdd<Group>();
  if (!thing.Active() || group->alpha <= 0) {
    thing.SetActive(false);
    return thing.Destroy();
  }
  thing.name.clear();  // that is free for a new one
  group->takesTouches = false;
  Tween::KillAll(&thing);
  Tween::To<&Group::alpha>(group, 0, kSeconds, {.unscaled = true});
  Tween::Scale(&thing, thing.LocalScale() * kSmall, kSeconds,
               {.unscaled = true, .onComplete = [gone = &thing] { gone->Destroy(); }});
}

const OpenThings::Entry* OpenThings::TopEntry() const {
  // All that leaves the island in reach lies in one layer.
  const auto layer = [](const Entry& entry) {
    const auto* canvas = entry.object->GetInParent<Canvas>();
    return std::max(canvas ? canvas->order : 0, UILayerConst::Frame);
  };
  const Entry* top = nullptr;
  for (const Entry& entry : open_) {
    if (!entry.object || !entry.object->Active()) continue;
    if (!top || (layer(entry) >= layer(*top) && !top->object->IsChildOf(entry.object))) top = &entry;
  }
  return top;
}

const OpenThings::Entry* OpenThings::TopWindowEntry() const {
  const auto top = std::find_if(open_.rbegin(), open_.rend(), [](const Entry& entry) {
    return entry.IsWindow() && entry.object && entry.object->Active();
  });
  return top == open_.rend() ? nullptr : &*top;
}

Object* OpenThings::Top() const {
  const Entry* top = TopEntry();
  return top ? top->object.Get() : nullptr;
}

bool OpenThings::IsEmpty() const { return !TopEntry() && !InputField::Written(); }

void OpenThings::GoBack(const std::function<void()>& askToLeave) {
  constexpr double kOnePressTooMany = 1;                          // seconds
  const bool isComposed = !Run::Get<Composition>().text.empty();  // the key is the input method's
  if (isComposed) return;
  if (InputField* field = InputField::Written()) {
    field->Unfocus();
    const Entry* window = TopWindowEntry();  // it may have come over the text meanwhile
    if (!window || field->object->IsChildOf(window->object)) return;
  }
  const Entry* top = TopEntry();
  for (const InputEvent& event : Run::Get<Input>().Events())
    if (event.key == Key::Back && top && !Run::Get<Seen>().IsSeen(*top->object, event.Time())) return;
  const bool leadsAway = !top || top->manner.isPlace;
  if (leadsAway && Run::Get<Clock>().UnscaledTime() < busyAt_ + kOnePressTooMany) return;
  if (!top) return askToLeave();
  if (const auto onBack = top->manner.onBack) {
    Run::Get<Seen>().Close(*top->object);
    onBack();
  }
}

void OpenThings::Update() {
  if (const Entry* top = TopEntry(); top && !top->manner.isPlace) busyAt_ = Run::Get<Clock>().UnscaledTime();
  PlaceMask(!isFading_);
}

void OpenThings::PlaceMask(bool atOnce) {
  const Entry* top = TopWindowEntry();
  if (!mask_) return;
  HideCovered();
  mask_->object->Get<Group>()->takesTouches = top;
  if (top) {
    isFading_ = false;
    canvas_->order = *top->manner.layer;
    canvas_->rank = top->object->Get<Canvas>()->rank - 1;
    mask_->object->SetActive(true);
    mask_->FadeTo(top->manner.darkens ? kMaskAlpha : 0);
    return;
  }
  mask_->FadeTo(0);
  isFading_ = !atOnce && !mask_->IsClear();
  if (!isFading_) mask_->object->SetActive(false);
}

void OpenThings::HideCovered() {
  bool isCovered = false;
  for (Entry& entry : std::views::reverse(open_)) {
    if (!entry.IsWindow() || !entry.object || !entry.object->Active()) continue;
    // What takes no touches isn't seen: when it is back, it is compared with what the player knew.
    bool& takesTouches = entry.object->GetOrAdd<Group>()->takesTouches;
    const bool changes = std::exchange(takesTouches, !isCovered) == isCovered;
    const Box* box = Box::Of(entry.object);
    if (changes && box->AnchorMin() == box->AnchorMax()) UIMask::Fade(*entry.object, isCovered ? 0 : 1);
    isCovered |= entry.hidesOthers;
  }
}

void OpenThings::MakeMask() {
  canvas_ = Canvas::Create("Mask");
  Run::Get<World>().Keep(*canvas_->object);
  canvas_->object->Add<MaskKeeper>();
  mask_ = Run::Get<Views>().Open<UIMask>(canvas_->object);
  mask_->button->onClick.Add([this] { TapBeside(); });
  Run::Get<Pointers>().beforePress.Add([this] { topAtPress_ = Top() ? Top()->name : ""; });
}

void OpenThings::TapBeside() {
  const Entry *top = TopEntry(), *window = TopWindowEntry();
  const bool isOfWindow =
      window && top->object->IsChildOf(window->object) && top->object->name == topAtPress_;
  if (!isOfWindow || (window->manner.closesBeside && !window->manner.closesBeside())) return;
  if (const auto onBack = top->manner.onBack) onBack();
}

}  // namespace game

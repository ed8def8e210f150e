/*
 * Keeps the open windows in a list, oldest first, and works out from it where the one shared mask
 * belongs. Add and Remove change the list and then call PlaceMask; MaskKeeper calls it again in
 * every frame, so that windows hidden or destroyed without Remove are noticed too. A tap on the
 * mask takes two steps: the press notes whether a bubble was up, and the click then decides
 * whether the top window hears of it. The time and place of each opening are kept to tell a late
 * second tap from a real one.
 */
#include "game/ui/Modality.h"

#include <ranges>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/UIMask.h"

namespace game {
namespace {

constexpr float kMaskAlpha = 0.95f;

// Where a finger has just come up, or else where the mouse is.
Vec2 HandPlace() {
  // Read from the newest event back, so of two fingers lifted in one frame the later one counts.
  const Input& input = Run::Get<Input>();
  for (const InputEvent& event : std::views::reverse(input.Events()))
    if (event.kind == InputEvent::Kind::FingerUp) return event.position;
  return input.MousePosition();
}

// In window pixels: 100 in a window 1080 high, about 133 in one of 1440.
float ButtonSize() { return 100 * Run::Get<Canvases>().Window().y / 1080; }

// On the mask's canvas, which stays while the mask itself is hidden.
class MaskKeeper : public Component {
 public:
  void LateUpdate() override { Run::Get<Modality>().Update(); }
};

// A tap on the window's own back is no tap beside it; nor is one on its title or its awning, which reach
// beyond that.
class WindowBack final : public Visual {
 public:
  Hit Test(Vec2 point) const override {
    if (GetBox().Local().Contains(point)) return Hit::Caught;
    // Each child may be moved or scaled, so the point goes through world space into the child's
    // own before its box is asked.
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

void Modality::Add(BaseUI& window, Manner manner) {
  // A hidden window doesn't count here. Over a visible one in layer 8, a window that asks for 5
  // gets 8.
  if (const Entry* below = TopEntry()) {
    manner.layer = std::max(manner.layer, below->manner.layer);
    manner.darkens |= below->manner.darkens;  // else the island would light up behind both
  }
  Canvas* canvas = window.object->GetOrAdd<Canvas>();
  canvas->order = manner.layer;
  // Ranks run 2, 4, 6 and are never handed back, so the mask of the window with 4 has 3 to itself.
  canvas->rank = lastRank_ += 2;  // the mask fits in between
  // Equal anchors mean a box that doesn't stretch with its parent, so there is room beside it to
  // tap.
  if (const Box* box = Box::Of(window.object); box->AnchorMin() == box->AnchorMax())
    window.object->GetOrAdd<WindowBack>();
  open_.push_back({&window, std::move(manner), Run::Get<Clock>().UnscaledTime(), HandPlace()});
  Settle();
}

void Modality::Remove(const BaseUI& window, bool atOnce) {
  const auto closed =
      std::ranges::find(open_, &window, [](const Entry& entry) { return entry.window.Get(); });
  // Has to come before the erasing, which makes this iterator invalid.
  if (closed != open_.end()) Run::Get<Pointers>().NoteUncovered(closed->openedAt);
  // HasBackKeyFor refuses the key for the rest of this frame, or one press could close this window
  // and act on what lies below as well.
  closedIn_ = Run::Get<Clock>().Frame();
  std::erase_if(open_, [&](const Entry& entry) { return !entry.window || entry.window.Get() == &window; });
  // A dialog that comes to light again has the dark mask, even if it began without.
  if (!open_.empty()) open_.back().manner.darkens = true;
  PlaceMask(atOnce);
}

// Hidden windows are passed over but stay listed, and count again once shown. The pointer holds
// only until open_ changes.
const Modality::Entry* Modality::TopEntry() const {
  const auto top = std::find_if(open_.rbegin(), open_.rend(), [](const Entry& entry) {
    return entry.window && entry.window->object->Active();
  });
  return top == open_.rend() ? nullptr : &*top;
}

BaseUI* Modality::Top() const {
  const Entry* top = TopEntry();
  return top ? top->window.Get() : nullptr;
}

void Modality::AddBubble(Object& bubble) {
  std::erase_if(bubbles_, [](const Ref<Object>& old) { return !old; });
  bubbles_.emplace_back(&bubble);
}

bool Modality::HasBubble() const {
  const BaseUI* top = Top();
  return std::ranges::any_of(bubbles_, [top](const Ref<Object>& bubble) {
    if (!bubble || !bubble->Active()) return false;
    // Outside the top window a bubble needs a strictly higher order; in the same layer it doesn't
    // count.
    return !top || bubble->IsChildOf(top->object) ||
           bubble->GetInParent<Canvas>()->order > top->object->Get<Canvas>()->order;
  });
}

bool Modality::HasBackKeyFor(const Object& part) const {
  if (!Run::Get<Input>().WasPressed(Key::Back) || closedIn_ == Run::Get<Clock>().Frame()) return false;
  const auto height = [](const Object& of) {
    const auto* canvas = of.GetInParent<Canvas>();
    // Order decides before rank: (5, 9) lies below (6, 2). Equal pairs pass below, so a part on
    // the top window's own canvas gets the key.
    return std::pair(canvas->order, canvas->rank);
  };
  const BaseUI* top = Top();
  return !top || height(*top->object) <= height(part);
}

bool Modality::IsMeantForOpener(const Entry& top) {
  constexpr double kNew = 1.25;  // seconds, in the first fifth of which the dialog grows
  // For a window opened at 10.0, a tap at 11.2 near the same place is still the opener's; from
  // 11.25 on it is the window's.
  return Run::Get<Clock>().UnscaledTime() < top.openedAt + kNew &&
         glm::distance(HandPlace(), top.openedFrom) < ButtonSize();
}

bool Modality::HasOpenedUnder(const Object& button) const {
  constexpr double kUnseen = 0.6;
  const Entry* top = TopEntry();
  if (!top || Run::Get<Clock>().UnscaledTime() >= top->openedAt + kUnseen ||
      !button.IsChildOf(top->window->object))
    return false;
  const Rect area = Box::Of(&button)->OnScreen();
  // A place inside the button gives itself, so distance 0. For a button from x 200 to 300 and a
  // place at x 350 on the same height, it is 50.
  const Vec2 nearest = glm::clamp(top->openedFrom, Vec2(area.x, area.y), Vec2(area.Right(), area.Top()));
  return glm::distance(nearest, top->openedFrom) < ButtonSize();
}

void Modality::PlaceMask(bool atOnce) {
  const Entry* top = TopEntry();
  if (top && !mask_) MakeMask();
  if (!mask_) return;
  if (top) {
    isFading_ = false;
    canvas_->order = top->manner.layer;
    canvas_->rank = top->window->object->Get<Canvas>()->rank - 1;
    mask_->object->SetActive(true);
    mask_->FadeTo(top->manner.darkens ? kMaskAlpha : 0);
    return;
  }
  mask_->FadeTo(0);
  // Update passes !isFading_ on as atOnce, so a fade once begun goes on over the frames until the
  // mask is clear, and is then switched off here. If no fade was begun, the mask goes at once.
  isFading_ = !atOnce && !mask_->IsClear();
  if (!isFading_) mask_->object->SetActive(false);
}

void Modality::MakeMask() {
  canvas_ = Canvas::Create("Mask");
  Run::Get<World>().Keep(*canvas_->object);
  canvas_->object->Add<MaskKeeper>();
  mask_ = Run::Get<Views>().Open<UIMask>(canvas_->object);
  // Noted at the press, as the bubble may be gone by the time of the click.
  mask_->button->onPointDown.Add([this] { closesBubble_ = HasBubble(); });
  mask_->button->onClick.Add([this] {
    const Entry* top = TopEntry();
    if (!top || closesBubble_ || IsMeantForOpener(*top)) return;
    // Called through a copy: the callback may close the window, and with it erase the entry that
    // holds the function.
    if (const auto onTap = top->manner.onTapBeside) onTap();
  });
}

}  // namespace game

/*
 * Keeps everything that is open in one list and decides from it who gets the back key, a press or
 * a tap beside a window. Entries with a layer are windows and get a canvas of their own; the rest
 * are ranked by the canvas they lie on. Each Update hides the windows under a dark one, puts the
 * mask below the top window and moves the windows along. Seen is asked throughout whether the
 * player can have known what they touched, and busyAt_ links Update to GoBack, so that a press too
 * many leads nowhere.
 */
#include "game/ui/OpenThings.h"

#include <ranges>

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
#include "game/ui/WindowMotion.h"

namespace game {
namespace {

constexpr float kMaskAlpha = 0.95f;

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

void OpenThings::AddWords(Object& words, std::function<void()> end) {
  // Having onPress is also what makes an entry a bubble for IsBubble.
  Add(words, {.onBack = end, .onPress = [end](Vec2) { end(); }});
}

void OpenThings::Add(Object& thing, Manner manner) {
  // Made for the first thing of any kind, as the calls of every frame come from the mask and serve
  // things that aren't windows too.
  if (!mask_) MakeMask();
  // The old entry goes first, so a thing is listed once and moves to the end when it is added
  // again.
  std::erase_if(open_, [&](const Entry& entry) { return !entry.object || entry.object.Get() == &thing; });
  // Taken before darkens is inherited below: a clear window over a dark one gets the dark mask,
  // but leaves the window under it in sight.
  const bool hidesOthers = manner.layer && manner.darkens;
  if (manner.layer) {
    if (Entry* below = TopWindowEntry()) {
      manner.layer = std::max(manner.layer, below->manner.layer);
      manner.darkens |= below->manner.darkens;  // else the island would light up behind both
      below->manner.darkens = true;             // when it comes to light again, even if it began without
    }
    Canvas* canvas = thing.GetOrAdd<Canvas>();
    canvas->order = *manner.layer;
    // With ranks 3, 6, 9, the window with 6 has its mask at 5, what LayOver puts on it at 7, and
    // the next mask at 8 covers both.
    canvas->rank = lastRank_ += 3;  // the mask fits in between, and what is leaving
    // An unasked window starts without input; PlaceMask grants it later.
    canvas->takesInput = !manner.isUnasked;
    if (!WindowMotion::FillsScreen(thing)) thing.GetOrAdd<WindowBack>();
  }
  open_.push_back({&thing, std::move(manner), hidesOthers});
  Run::Get<Seen>().Open(thing);
}

void OpenThings::Remove(const Object& thing) {
  std::erase_if(open_, [&](const Entry& entry) { return entry.object && entry.object->IsChildOf(&thing); });
  // Done here rather than in the next Update, so the mask doesn't block the screen for a window
  // that is gone. Before the first Add there is no mask.
  if (mask_) PlaceMask();
}

void OpenThings::Dismiss(Object& thing) {
  Remove(thing);
  WindowMotion::GiveWay(thing);
}

const OpenThings::Entry* OpenThings::TopEntry(bool isBesideBubbles) const {
  // All that leaves the island in reach lies in one layer.
  const auto layer = [](const Entry& entry) {
    const auto* canvas = entry.object->GetInParent<Canvas>();
    // Anything below Frame is raised to it, so that among those things age alone decides.
    return std::max(canvas ? canvas->order : 0, UILayerConst::Frame);
  };
  const Entry* top = nullptr;
  for (const Entry& entry : open_) {
    if (!entry.object || !entry.object->Active() || (isBesideBubbles && entry.IsBubble())) continue;
    // On a tie the newer one wins, unless it contains the current top. If a window is added again
    // after its own bubble, the bubble still stays on top.
    if (!top || (layer(entry) >= layer(*top) && !top->object->IsChildOf(entry.object))) top = &entry;
  }
  return top;
}

OpenThings::Entry* OpenThings::TopWindowEntry() {
  // Age is enough among windows, as Add lifts each to at least the layer of the one in sight
  // before it.
  const auto top = std::find_if(open_.rbegin(), open_.rend(), [](const Entry& entry) {
    return entry.IsWindow() && entry.object && entry.object->Active();
  });
  return top == open_.rend() ? nullptr : &*top;
}

Object* OpenThings::Top() const {
  const Entry* top = TopEntry();
  return top ? top->object.Get() : nullptr;
}

void OpenThings::LayOver(const Object* thing, Canvas& canvas) {
  const Canvas* below = thing ? thing->GetInParent<Canvas>() : nullptr;
  canvas.order = below ? below->order : UILayerConst::Frame;
  canvas.rank = below ? below->rank + 1 : 0;
}

bool OpenThings::IsEmpty() const { return !TopEntry() && !InputField::Written(); }

bool OpenThings::IsPlaceInFront() const {
  const Entry* top = TopEntry(true);
  return top && top->manner.isPlace && !InputField::Written();
}

void OpenThings::GoBack(const std::function<void()>& askToLeave) {
  constexpr double kOnePressTooMany = 1;              // seconds
  if (!Run::Get<Composition>().text.empty()) return;  // the key is the input method's
  if (InputField* field = InputField::Written()) {
    field->Unfocus();
    const Entry* window = TopWindowEntry();  // it may have come over the text meanwhile
    // The press is used up by leaving the field, unless the top window doesn't contain that field;
    // then it goes on to what is on top.
    if (!window || field->object->IsChildOf(window->object)) return;
  }
  const Entry* top = TopEntry();
  for (const InputEvent& event : Run::Get<Input>().Events())
    if (event.key == Key::Back && top && !Run::Get<Seen>().IsSeen(*top->object, event.Time())) return;
  const bool leadsAway = !top || top->manner.isPlace;
  // Update renews busyAt_ in each frame in which something other than a place is on top. If that
  // ended at 20.0, a press at 20.8 does nothing and one at 21.0 counts.
  if (leadsAway && Run::Get<Clock>().UnscaledTime() < busyAt_ + kOnePressTooMany) return;
  if (!top) return askToLeave();
  // A copy, since the callback may erase the entry. Seen is told first for the same reason: the
  // object may be gone afterwards.
  if (const auto onBack = top->manner.onBack) {
    Run::Get<Seen>().Close(*top->object);
    onBack();
  }
}

void OpenThings::HearPresses() {
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (!event.IsPress()) continue;
    for (const auto& [thing, manner, _] : std::vector(open_)) {  // one of them may close others
      // The loop runs over a copy of the list, so an earlier callback may have hidden or destroyed
      // this one; hence the check at each turn.
      const bool hears = manner.onPress && thing && thing->Active();
      if (hears && Run::Get<Seen>().IsSeen(*thing, event.Time(), event.position))
        manner.onPress(event.position);
    }
  }
}

void OpenThings::Update() {
  if (const Entry* top = TopEntry(); top && !top->manner.isPlace) busyAt_ = Run::Get<Clock>().UnscaledTime();
  HideCovered();
  PlaceMask();
  const Entry* window = TopWindowEntry();
  if (window) WindowMotion::TakePlace(*window->object);
  WindowMotion::GoOn();
  mask_->isAwaited = window && window->manner.darkens;
  // While a window is still to come the mask keeps its former target, and isAwaited already tells
  // which shade will follow.
  if (!WindowMotion::IsAnyToCome()) mask_->FadeTo(mask_->isAwaited ? kMaskAlpha : 0);
}

void OpenThings::PlaceMask() {
  const Entry* window = TopWindowEntry();
  // Without a window the mask stays active and merely lets touches through, since it has to go on
  // making its calls.
  mask_->object->Get<Group>()->takesTouches = window;
  if (!window) return;
  Canvas& canvas = *mask_->object->GetInParent<Canvas>();
  canvas.order = *window->manner.layer;
  Canvas& own = *window->object->Get<Canvas>();
  canvas.rank = own.rank - 1;
  // Only ever switched on here. An unasked window waits until it can have been read and no finger
  // is down, so a touch already under way ends where it was meant. The mask follows it, or it
  // would block that touch.
  own.takesInput |= Run::Get<Seen>().IsRead(*window->object) && !Run::Get<Input>().IsTouched();
  canvas.takesInput = own.takesInput;
}

void OpenThings::HideCovered() {
  bool isCovered = false;
  // From the newest down: the first window that hides others covers all the older ones, but not
  // itself.
  for (Entry& entry : std::views::reverse(open_)) {
    if (!entry.IsWindow() || !entry.object || !entry.object->Active()) continue;
    // What takes no touches isn't seen: when it is back, it is compared with what the player knew.
    bool& takesTouches = entry.object->GetOrAdd<Group>()->takesTouches;
    // The exchange yields the old value, and the new one is !isCovered, so old == isCovered means
    // a change. Hide and Return thus run once per change, not in every frame.
    const bool changes = std::exchange(takesTouches, !isCovered) == isCovered;
    if (changes && !WindowMotion::FillsScreen(*entry.object))
      isCovered ? WindowMotion::Hide(*entry.object) : WindowMotion::Return(*entry.object);
    isCovered |= entry.hidesOthers;
  }
}

void OpenThings::MakeMask() {
  const Canvas* canvas = Canvas::Create("Mask");
  Run::Get<World>().Keep(*canvas->object);
  mask_ = Run::Get<Views>().Open<UIMask>(canvas->object);
  mask_->button->isHarmless = true;  // it closes, as a cross does
  mask_->button->onClick.Add([this] { TapBeside(); });
  // Kept as a name, not a pointer, because the press itself may close the thing before the click
  // comes.
  Run::Get<Pointers>().beforePress.Add([this] { topAtPress_ = Top() ? Top()->name : ""; });
}

void OpenThings::TapBeside() {
  const Entry *top = TopEntry(), *window = TopWindowEntry();
  // A window in sight means that there is a top as well. If the press has closed a bubble, the
  // name no longer matches and the tap ends there.
  const bool isOfWindow =
      window && top->object->IsChildOf(window->object) && top->object->name == topAtPress_;
  if (!isOfWindow || (window->manner.closesBeside && !window->manner.closesBeside())) return;
  // Who can't have read it yet means what lies behind it. It stays, and tells them why that has to wait.
  if (!Run::Get<Seen>().IsRead(*window->object)) return;
  // The window decides whether the tap counts, but the top one goes back: a part open over its
  // window closes before the window does.
  if (const auto onBack = top->manner.onBack) onBack();
}

}  // namespace game

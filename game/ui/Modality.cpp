#include "game/ui/Modality.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/UIMask.h"

namespace game {
namespace {

constexpr float kMaskAlpha = 0.95f;

// On the mask's canvas, which stays while the mask itself is hidden.
class MaskKeeper : public Component {
 public:
  void LateUpdate() override { Run::Get<Modality>().Update(); }
};

}  // namespace

void Modality::Add(BaseUI& window, Manner manner) {
  if (const Entry* below = TopEntry()) {
    manner.layer = std::max(manner.layer, below->manner.layer);
    manner.darkens |= below->manner.darkens;  // else the island would light up behind both
  }
  Canvas* canvas = window.object->GetOrAdd<Canvas>();
  canvas->order = manner.layer;
  canvas->rank = lastRank_ += 2;  // the mask fits in between
  // A tap on its own back is no tap beside it.
  if (const Box* box = Box::Of(window.object); box->AnchorMin() == box->AnchorMax())
    window.object->GetOrAdd<Blocker>();
  open_.push_back({&window, std::move(manner)});
  Settle();
}

void Modality::Remove(const BaseUI& window, bool atOnce) {
  std::erase_if(open_, [&](const Entry& entry) { return !entry.window || entry.window.Get() == &window; });
  // A dialog that comes to light again has the dark mask, even if it began without.
  if (!open_.empty()) open_.back().manner.darkens = true;
  PlaceMask(atOnce);
}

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
    return !top || bubble->GetInParent<Canvas>()->order > top->object->Get<Canvas>()->order;
  });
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
  isFading_ = !atOnce && !mask_->IsClear();
  if (!isFading_) mask_->object->SetActive(false);
}

void Modality::MakeMask() {
  canvas_ = Canvas::Create("Mask");
  Run::Get<World>().Keep(*canvas_->object);
  canvas_->object->Add<MaskKeeper>();
  mask_ = Run::Get<Views>().Open<UIMask>(canvas_->object);
  mask_->button->onClick.Add([this] {
    const Entry* top = TopEntry();
    if (const auto onTap = top ? top->manner.onTapBeside : nullptr) onTap();
  });
}

}  // namespace game

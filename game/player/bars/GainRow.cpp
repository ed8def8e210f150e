/*
 * Keeps one row of totals on the sky, opened by the first gain and shared by those that follow
 * until it has faded. Add raises the item's total and puts off the time to go; LateUpdate turns
 * the times of coming and going into opacity and destroys the row in the end.
 */
#include "game/player/bars/GainRow.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/StringKit.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/ui/general/ClearWay.h"

namespace game {
namespace {

constexpr float kRead = 1.5f;  // seconds after the last gain

}  // namespace

VIEW(GainTotal, View)
VIEW(GainRow, View)

void GainRow::Add(const Gain& gain) {
  const double now = Run::Get<Clock>().Time();
  auto* row = ClearWay::Sky().GetInChildren<GainRow>();
  if (!row) {
    row = Run::Get<Views>().Open<GainRow>(&ClearWay::Sky());
    row->came_ = now;
  }
  GainTotal*& total = row->gained_[gain.itemId];
  if (!total) total = Run::Get<Views>().Open<GainTotal>(row->totals);
  total->icon->sprite = gain.sprite;
  total->amount->Set("+" + StringKit::NumberFormat(total->number += gain.number));
  row->isOfStroke_ = Run::Get<Input>().IsTouched();
  row->goes_ = now + kRead;
  row->object->SetAsLastSibling();  // over the icons
}

void GainRow::LateUpdate() {
  constexpr float kComes = 0.2f, kGoes = 0.35f;
  const double now = Run::Get<Clock>().Time();
  // Once the finger has lifted this stays false until the next Add, so a later touch doesn't hold
  // the row.
  isOfStroke_ = isOfStroke_ && Run::Get<Input>().IsTouched();
  if (isOfStroke_) goes_ = now + kRead;
  // The smaller of two ramps: 0.1 s after came_ the first gives 0.5, and 0.175 s after goes_ the
  // second does.
  const double share = std::min((now - came_) / kComes, 1 + (goes_ - now) / kGoes);
  object->Get<Group>()->alpha = float(std::clamp(share, 0., 1.));
  if (now > goes_ + kGoes) object->Destroy();
}

}  // namespace game

#include "game/player/bars/GainRow.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/StringKit.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/world/Soil.h"
#include "game/ui/Words.h"
#include "game/ui/general/ClearWay.h"

namespace game {
namespace {

constexpr float kRead = 0.9f;  // seconds after the last gain

}  // namespace

VIEW(GainTotal, View)
VIEW(GainRow, View)

void GainRow::Add(const Gain& gain, Vec2 place) {
  constexpr int kMost = 3;  // or all that come together
  auto* row = ClearWay::Sky().GetInChildren<GainRow>();
  if (!row) row = Run::Get<Views>().Open<GainRow>(&ClearWay::Sky());
  const std::vector<GainTotal*> totals = row->object->GetAllInChildren<GainTotal>();
  const auto same = std::ranges::find(totals, gain.itemId, &GainTotal::itemId);
  GainTotal* total = same != totals.end() ? *same
                     : int(totals.size()) < std::max(kMost, gain.together)
                         ? Run::Get<Views>().Open<GainTotal>(row->object)
                         : *std::ranges::min_element(totals, {}, &GainTotal::turn);
  total->itemId = gain.itemId;
  total->turn = ++row->turns_;
  total->icon->sprite = gain.sprite;
  total->amount->Set("+" + StringKit::NumberFormat(row->gained_[gain.itemId] += gain.number));
  row->work_ = place;
  row->hand_.reset();
  row->isOfStroke_ = Run::Get<Input>().IsTouched();
  row->goes_ = Run::Get<Clock>().Time() + kRead;
  row->object->SetAsLastSibling();  // over the icons
}

void GainRow::LateUpdate() {
  constexpr float kComes = 0.2f, kGoes = 0.35f;
  const double now = Run::Get<Clock>().Time();
  const Input& input = Run::Get<Input>();
  isOfStroke_ = isOfStroke_ && input.IsTouched();
  if (isOfStroke_) goes_ = now + kRead;
  const Vec2 hand = isOfStroke_ ? input.Position() : work_;
  if (std::exchange(hand_, hand) != hand) MakeRoom();
  const double share = std::min((now - came_) / kComes, 1 + (goes_ - now) / kGoes);
  object->Get<Group>()->alpha = float(std::clamp(share, 0., 1.));
  if (now > goes_ + kGoes) object->Destroy();
}

// As near as it hides nothing, and rather above, since below lies the hand. It stays where it is while that
// is near there, or as long as there is no room that near.
void GainRow::MakeRoom() {
  constexpr float kAbove = 150, kNear = 450, kFar = 1500, kStep = 15;  // on a screen that is 1080 high
  constexpr int kTurns = 24;
  const float unit = Run::Get<Canvases>().Window().y / 1080;
  Sights sights = Sights::Beside(*object);
  sights.pictures.clear();  // a better place may be far away
  sights.kept.push_back(FingerAt(Run::Get<Input>().Position()));
  if (isOfStroke_)
    for (const Soil* plot : Soil::GetSoils())  // the basket will be there, or may return
      if (const auto bed = PlaceOfThing(plot->object)) sights.kept.push_back(WithAir(*bed, bed->width / 3));
  const Rect here = Box::Of(object)->OnScreen();
  const Vec2 size = here.Size(), wanted = work_ + Vec2(0, kAbove * unit);
  const float stays = glm::distance(here.Center(), wanted) < kNear * unit ? 0 : kNear;
  std::vector<Rect> places;
  std::optional<size_t> same;
  for (float away = 0; away < kFar; away += kStep) {
    if (came_ > 0 && !same && away >= stays) {
      same = places.size();
      places.push_back(WithAir(here, -size.y / 4));  // a fairy may bob beside it
    }
    for (int turn = 0; turn < kTurns; ++turn) {
      const float angle = glm::two_pi<float>() * float(turn) / kTurns;
      const Vec2 low = wanted + away * unit * Vec2(std::sin(angle), std::cos(angle)) - size / 2.f;
      places.push_back({low.x, low.y, size.x, size.y});
    }
  }
  const size_t best = sights.Clearest(places);
  if (best == same) return;
  Box::Of(object)->MoveTo({places[best].x, places[best].Top()});
  came_ = Run::Get<Clock>().Time();
}

}  // namespace game

/*
 * Takes gains from where they were earned to the bar or screen counter that shows them.
 * PlayResourceAnim tells the bars what to expect, then begins at once or leaves the gain with an
 * AwaitedPay. Begin finds out where the icons start, Launch chooses a target for each item and
 * sends a pooled icon, and Fly runs as a task for each icon and hands over its number at the end.
 * A bar has to hear of a flight through Await before Land. Flights share lastPlace_ and nextTurn_,
 * which space those from one place, and landsAt_, which tells until when something is in the air.
 */
#include "game/player/bars/ResourceAnimController.h"

#include <functional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ViewBuilder.h"
#include "game/map/PoolManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/bars/BarContents.h"
#include "game/player/bars/GainRow.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {
namespace {

// Money counts as gained beside dialogs and frames, and not in the top bar, but for two dialogs that belong
// to it.
bool IsScreenCovered() {
  const UIModule& ui = GameManager::UIModule();
  return ui.HasFrameOpen() ||
         (ui.HasDialogOpen() && !ui.IsDialogOpen("PlaneDialog") && !ui.IsDialogOpen("RechargeStoreDialog"));
}

// The player's counts have it before it lands. Of experience only the server's do, once they know of the
// deed.
bool IsCounted(int itemId, AddData addData) {
  return addData == AddData::Done || (addData == AddData::Now && itemId != kExpKey);
}

// A usual bar may count this as well.
bool IsOpenSidebar(const ResourceBarBase* bar) {
  return bar && BarTypeOf(bar->Kind()) == ResourceBarType::Sidebar && bar->object->Active();
}

}  // namespace

// --- The bars ---

void ResourceAnimController::Open() {
  if (barCanvas_) return;
  barCanvas_ = Canvas::Create("ResourceBars", UILayerConst::Bars);
  barCanvas_->touchOrder = UILayerConst::BarsTouched;
  Run::Get<Views>().Open("ResourceBars", barCanvas_->object);
}

void ResourceAnimController::Close() {
  life_.Stop();
  if (barCanvas_) barCanvas_->object->DestroyNow();
  ClearWay::Sky().DestroyNow();
}

void ResourceAnimController::RegisterResourceBar(const ResourceBarKind& kind, ResourceBarBase& bar) {
  Ref<ResourceBarBase>& place = bars_[kind];
  if (!place) place = &bar;
}

// Looks for the bar and not for a kind, as one bar may be registered under several.
void ResourceAnimController::DeregisterResourceBar(ResourceBarBase& bar) {
  std::erase_if(bars_, [&](const auto& known) { return known.second.Get() == &bar; });
}

ResourceBarBase* ResourceAnimController::GetResourceBar(const ResourceBarKind& kind) const {
  return ValueOr(bars_, kind);
}

Hold ResourceAnimController::ShieldForEditMode() { return barCanvas_ ? barCanvas_->blocked.Take() : Hold(); }

// The player's counts already hold what is in yetToTell, so it is taken off again: with 120 coins
// and 20 yet to tell, the bar counts 100. Both kinds are compared, since the gain belongs to the
// usual bar as well as to the one at the side. PlayResourceAnim removes the entry when the gain
// sets off, and the number rises.
int ResourceAnimController::GetResourceBarCurNumber(const ResourceBarKind& kind) {
  int number = BarContents::CountOf(kind);
  for (const ItemConf& gain : Run::Get<ResourceAnimController>().yetToTell)
    if (BarContents::KindFor(gain.id) == kind || BarContents::KindFor(gain.id, true) == kind)
      number -= gain.num;
  return std::max(number, 0);
}

bool ResourceAnimController::HasSidebars() const {
  return std::ranges::any_of(bars_, [](const auto& known) { return IsOpenSidebar(known.second); });
}

// An open sidebar counts even when nothing flies to it, because it stays a while after the last
// landing. Other bars count only while they are busy.
bool ResourceAnimController::IsCountingIn(const Rect& place) const {
  return std::ranges::any_of(bars_, [&](const auto& known) {
    const ResourceBarBase* bar = known.second;
    return bar && (IsOpenSidebar(bar) || bar->IsBusy()) && Box::Of(bar->object)->OnScreen().Overlaps(place);
  });
}

bool ResourceAnimController::IsHandingOver() const {
  return handingOver || !Run::Get<OpenThings>().IsEmpty();
}

// --- Flights ---

void ResourceAnimController::LandAt(int itemId, Object& counter) {
  // A counter stands for one item at a time: what it stood for before is dropped, and then it
  // replaces an earlier counter of this item.
  std::erase_if(counters_, [&](const auto& known) { return known.second == &counter; });
  counters_[itemId] = &counter;
}

Object* ResourceAnimController::CounterOf(int itemId) const {
  Object* counter = ValueOr(counters_, itemId);
  return counter && counter->Active() ? counter : nullptr;
}

int ResourceAnimController::YetToLand(const Object& counter) const {
  int number = 0;
  for (const auto* node : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>(true))
    if (node->Brings().target.Get() == &counter) number += node->Brings().number;
  return number;
}

Vec2 ResourceAnimController::GetScreenPosBy3D(Vec3 place) {
  return TransformUtility::WorldToScreenPoint(place);
}

// A given position goes first, then the thing that shows the gain, then the thing it came from,
// and at last the pointer. A startPos of exactly (0, 0) counts as not given. A thing without a Box
// stands in the world, so its place is projected to the screen.
Vec2 ResourceAnimController::StartOf(const ResourcesAddEvent& event) {
  if (event.startPos != Vec2(0)) return event.startPos;
  if (const Object* object = event.shownIn ? event.shownIn.Get() : event.startObject.Get()) {
    const Box* box = Box::Of(object);
    return box ? box->OnScreen().Center() : GetScreenPosBy3D(object->ToWorld(Vec3(0)));
  }
  return Run::Get<Input>().Position();
}

void AwaitedPay::Keep(ResourcesAddEvent gain) {
  gains_.push_back(std::move(gain));
  // While this is held IsCounting stays true, though no icon is in the air yet.
  yetToFly_ = Run::Get<ResourceAnimController>().yetToFly.Take();
}

void AwaitedPay::Arrive() {
  // Moved out before the component is removed from its object, so that the loop below needs none
  // of its members.
  const std::vector<ResourcesAddEvent> gains = std::move(gains_);
  object->Remove(this);
  for (const ResourcesAddEvent& gain : gains) Run::Get<ResourceAnimController>().Begin(gain);
}

void ResourceAnimController::PlayResourceAnim(const ResourcesAddEvent& event) {
  for (const ItemConf& item : event.itemList) {
    // From now on the flight tells of this gain, so GetResourceBarCurNumber must no longer take it
    // off. It has to come before Expect, which recounts.
    std::erase_if(yetToTell, [&](const ItemConf& gain) { return gain.id == item.id; });
    if (IsCounted(item.id, event.addData)) continue;
    // Which of the two bars it flies to is settled only in Launch, as a window may open or close
    // until then, so both are told. The set keeps a bar that serves both kinds from expecting the
    // gain twice.
    for (ResourceBarBase* bar : std::set{GetResourceBar(BarContents::KindFor(item.id)),
                                         GetResourceBar(BarContents::KindFor(item.id, true))})
      if (bar) bar->Expect(item.num);
  }
  auto* pay = event.startObject ? event.startObject->GetExact<AwaitedPay>() : nullptr;
  if (!pay) return Begin(event);
  ResourcesAddEvent later = event;
  later.startPos = StartOf(event);  // whatever has become of it by then
  later.startObject = nullptr;
  pay->Keep(std::move(later));
}

void ResourceAnimController::Begin(const ResourcesAddEvent& event) {
  const Box* source = event.startObject ? Box::Of(event.startObject) : nullptr;
  auto* picture = source ? source->object->Get<Image>() : nullptr;
  const float opens = picture ? UGMAnimUtil::OpenLid(*picture) : 0;
  const Object* row =
      source ? ListView::HandsOver(*source->object, opens > 0 ? UGMAnimUtil::kEmpty : 0) : nullptr;
  Flight flight{.from = StartOf(event),
                .opens = opens,
                .items = MergeItem(event.itemList),
                .cells = {},
                .toTemporaryStore = event.isAddTmpStashData};
  // Gives items their own starting points where the window shows them in cells. The container is
  // skipped, as it may have the same topic as a cell in it. Items without a cell start from the
  // common place.
  if (const Object* shownIn = event.shownIn ? event.shownIn.Get() : row)
    for (const Box* cell : shownIn->GetAllInChildren<Box>())
      for (const ItemConf& item : flight.items)
        if (cell->object != shownIn && cell->about == Topic(item.id)) {
          flight.cells.insert({item.id, cell->OnScreen().Center()});
          if (event.shownIn) cell->object->SetLocalScale(0);  // a row goes on showing what it gave
        }
  // Has to be read before Launch, where TurnAt sets lastPlace_ and nextTurn_ for this very gain;
  // afterwards it would be true for every gain.
  const bool isNext = flight.from == lastPlace_ && Run::Get<Clock>().Time() < nextTurn_;
  Launch(flight);
  // No celebration for a gain close behind another from the same place, nor for a source without a
  // Box, which stands on the island.
  if (isNext || (event.startObject && !source)) return;
  // From the upper part, so that the paper hides little of what comes next.
  const Vec2 above(0, source ? source->OnScreen().height / 4 : 0);
  Celebration::Announce({.place = flight.from + above, .after = opens});
}

void ResourceAnimController::ShowPayment(const std::vector<ItemConf>& price, const Object& bought) {
  constexpr int kMost = 6;
  constexpr float kSize = 70, kArc = 90, kSeconds = 0.4f, kBetween = 0.04f;
  const Vec3 place = ClearWay::Sky().ToLocal({GetScreenPosBy3D(bought.Position()), 0});
  for (const ItemConf& cost : price) {
    const ResourceBarBase* bar = GetResourceBar(BarContents::KindFor(cost.id));
    // A cost whose counter is not in sight is left out, while the others still fly.
    if (!bar || !bar->icon || !bar->icon->object->Active()) continue;
    // A price of 250 sends 6 pieces. The last starts after 5 * 0.04 = 0.2 s and arrives at 0.6 s,
    // where each piece destroys itself.
    for (int i = 0; i < std::min(cost.num, kMost); ++i) {
      Box& piece = *Box::Create("paid", &ClearWay::Sky(), Vec2(kSize));
      piece.object->Add<Image>()->sprite = ItemArt::GetItemSprite(cost.id);
      piece.MoveTo(Box::Of(bar->icon->object)->OnScreen().Center());
      Tween::Jump(piece.object, place, kArc, 1, kSeconds,
                  {.ease = Ease::InQuad, .delay = kBetween * float(i), .onComplete = [paid = piece.object] {
                     paid->Destroy();
                   }});
    }
  }
}

// The icons go before the bars are settled: a bar sets its flying_ to 0, and a Land after that
// would take it below zero. Gains held back by yetToFly are not touched.
void ResourceAnimController::EndFlights() {
  landsAt_ = 0;
  for (ResourceFlightNode* icon : ClearWay::Sky().GetAllInChildren<ResourceFlightNode>(true))
    icon->object->DestroyNow();
  if (GainRow* row = ClearWay::Sky().GetInChildren<GainRow>()) row->object->DestroyNow();
  for (const auto& [kind, bar] : bars_)
    if (bar) bar->EndFlights();
}

bool ResourceAnimController::IsCounting() const { return yetToFly || Run::Get<Clock>().Time() < landsAt_; }

// Each call books a turn. Three gains from one place in the same frame, with nothing to open, wait
// 0, 0.1 and 0.2 s. Only the last place is remembered, so a gain from elsewhere waits just for its
// own lid.
float ResourceAnimController::TurnAt(Vec2 place, float opens) {
  constexpr double kNext = 0.1;  // seconds
  const double now = Run::Get<Clock>().Time(), comes = now + opens,
               turn = place == lastPlace_ ? std::max(comes, nextTurn_) : comes;
  lastPlace_ = place;
  nextTurn_ = turn + kNext;
  return float(turn - now);
}

// Finds a target for each item first, then orders them from left to right, and only then sends the
// icons, since both the order and the sum for each bar depend on all items.
void ResourceAnimController::Launch(const Flight& flight) {
  constexpr float kApart = 100;  // where the screen is 1080 high
  const auto kindOf = [&](const ItemConf& item) -> ResourceBarKind {
    if (flight.magicBar) return *flight.magicBar;
    return flight.toTemporaryStore ? ResourceSidebarType::TemporarilyStashBar
                                   : BarContents::KindFor(item.id, IsScreenCovered());
  };
  struct Way {
    ItemConf item;
    ResourceBarBase* bar;  // or null, where a screen counts it
    Object* target;
    float Aside() const { return Box::Of(target)->OnScreen().Center().x; }
  };
  std::vector<Way> ways;
  std::map<const ResourceBarBase*, int> gains;
  for (const ItemConf& item : flight.items) {
    // The counter of an open screen goes before any bar, except in a magic flight, whose items all
    // go to its one bar.
    Object* counter = flight.magicBar ? nullptr : CounterOf(item.id);
    // No warehouse takes the golden season pass: it flies to its button, or stays where it is.
    ResourceBarBase* bar = counter || item.id == kGoldenPassKey ? nullptr : GetResourceBar(kindOf(item));
    // Several items may go to the same bar, and Await needs the whole sum to know the number from
    // before all of them.
    if (bar) gains[bar] += item.num;
    // Without a bar or a counter no icon flies. A bar that has no icon of its own is aimed at by
    // its endTag.
    if (bar || counter)
      ways.push_back({item, bar, counter ? counter : bar->icon ? bar->icon->object : bar->endTag->object});
  }
  // What comes out of one place does so side by side, and nothing crosses the way of another: each number can
  // be read.
  std::ranges::stable_sort(ways, {}, &Way::Aside);
  // In a window 2160 pixels high the icons start 200 pixels apart.
  const Vec2 apart(kApart * Run::Get<Canvases>().Window().y / 1080, 0);
  Vec2 next = flight.from;
  const float wait = TurnAt(flight.from, flight.opens);
  for (const auto& [item, bar, target] : ways) {
    // An item with a cell starts there and leaves next as it is; the others take next in turn,
    // from the common place to the right.
    const auto cell = flight.cells.find(item.id);
    const bool hasCell = cell != flight.cells.end();
    const bool isCard = TypeOfItem(item.id) == ItemType::IsLandCard;  // flies face down
    // The icon itself stands for the first piece, so 3 pieces have at most 2 followers and a
    // single one has none. The kinds of one flight share kFollowers evenly, which may leave none
    // for each.
    const int followers =
        std::clamp(item.num - 1, 0, ResourceFlightNode::kFollowers / int(flight.items.size()));
    ResourceFlightNode* node = Run::Get<PoolManager>().Icons().NextAvailableObject();
    node->Prepare({.itemId = item.id,
                   .number = item.num,
                   .sprite = isCard ? "cards" : ItemArt::GetItemSprite(item.id),
                   .followers = followers,
                   .target = target,
                   .bar = bar},
                  hasCell ? cell->second : std::exchange(next, next + apart));
    if (bar) {
      // Await goes before the start animation, which makes a sidebar active: only a bar that is
      // still hidden is set back to its number from before the gains.
      bar->Await(gains[bar]);
      bar->PlayResourceBarStartAnim();
    }
    // Counts until the last follower is in, and landsAt_ keeps the latest end of all flights for
    // IsCounting.
    const float seconds = wait + node->Seconds() + FlightStream::kApart * float(followers);
    landsAt_ = std::max(landsAt_, Run::Get<Clock>().Time() + seconds);
    Forget(Fly(node, wait, node->Life()));
  }
}

Task<> ResourceAnimController::Fly(Ref<ResourceFlightNode> node, float wait, std::stop_token stop) {
  if (wait > 0) co_await Delay(wait, stop);
  co_await Run::Get<CloudMaskUI>().Parted(stop);
  // The target may have gone during the waits. Then nothing flies, but a bar still gets its
  // number.
  if (node->Brings().target) co_await node->Fly().End(stop);
  // A copy, as the number of followers and the target are needed after the node has landed.
  const Gain gain = node->Brings();
  if (gain.bar) {
    // The whole number lands with the first icon; followers only make the target answer. Land must
    // come before the end animation, which looks at flying_ to see whether this was the last one.
    gain.bar->Land(gain.number);
    gain.bar->PlayResourceBarEndAnim();
  } else if (gain.target) {
    ClearWay::Answer(*gain.target);
  }
  node->Land();
  for (int follow = 0; follow < gain.followers && gain.target; ++follow) {
    co_await Delay(FlightStream::kApart, stop);
    if (gain.target) ClearWay::Answer(*gain.target);
  }
  // Not before the last follower, as the pool may hand the node to another gain from here on.
  Run::Get<PoolManager>().Icons().ReturnObjectToPool(*node);
}

}  // namespace game

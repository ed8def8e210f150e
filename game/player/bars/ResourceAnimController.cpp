#include "game/player/bars/ResourceAnimController.h"

#include <functional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ViewBuilder.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/map/PoolManager.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/AwaitedPay.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/bars/ResourceFlightNode.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {
namespace {

constexpr float kApart = 100;      // between icons that are seen at once
constexpr double kRareWait = 3.3;  // seconds
// Of what a window has shown: until the first leaves, between two of them, and for its cell to go.
constexpr float kKnownWait = 0.05f, kKnownNext = 0.08f, kLeaves = 0.12f;
constexpr float kNext = 0.15f;  // until the next one of those that have come together leaves

// What the bars count besides warehouses. The first line of an item holds where nothing covers the screen.
struct Counted {
  int itemId;
  ResourceBarKind kind;
};
const Counted kCounted[] = {
    {kExpKey, ResourceProgressBarType::LevelBar},
    {kPopulationKey, ResourceProgressBarType::PeopleBar},
    {kPopulationCeilingKey, ResourceProgressBarType::PeopleCeilBar},
    {kCoinKey, ResourceNumberBarType::CoinBar},
    {kDiamondKey, ResourceNumberBarType::DiamondBar},
    {kCrystalKey, ResourceNumberBarType::CrystalBar},
    {kTaskPointsKey, ResourcePageBarType::TaskBar},
    {kGoldenPassScoreKey, ResourcePageBarType::PointBar},
    {kIslandTaskScoreKey, ResourcePageBarType::IsLandTaskBar},
    {kCoinKey, ResourceSidebarType::CoinBar},
    {kDiamondKey, ResourceSidebarType::DiamondBar},
    {kCrystalKey, ResourceSidebarType::CrystalBar},
    {kCloverKey, ResourceSidebarType::LeafBar},
    {kRotationLeagueMatchScoreKey, ResourceSidebarType::RotationLeagueScoreBar},
    {kResidentLeagueMatchScoreKey, ResourceSidebarType::ResidentLeagueScoreBar},
    {kIsLandPowerKey, ResourceSidebarType::IsLandStashPower},
    {kNpcCardKey, ResourceSidebarType::NpcShard},
    {kNpcCurrency1Key, ResourceSidebarType::CurrencyTypeNpcCurrency1},
    {kNpcCurrency2Key, ResourceSidebarType::CurrencyTypeNpcCurrency2},
    {kMaterialCoinKey, ResourceSidebarType::MaterialCoin},
    {kLuckyDrawCouponKey, ResourceSidebarType::LuckyDrawCoupon},
    {kLuckyDrawNpcCouponKey, ResourceSidebarType::LuckyDrawNpcCoupon},
    {kIsLandLeagueMatchScoreKey, ResourceSidebarType::IsLandLeagueScoreBar},
    {kHarborLeagueMatchScoreKey, ResourceSidebarType::HarborLeagueMatchScoreBar},
    {kIsLandProgRewardKey, ResourceSidebarType::IsLandProgReward},
};

// Money counts as gained beside dialogs and frames, and not in the top bar, but for two dialogs that belong
// to it.
bool IsScreenCovered() {
  const UIModule& ui = GameManager::UIModule();
  return ui.HasFrameOpen() ||
         (ui.HasDialogOpen() && !ui.IsDialogOpen("PlaneDialog") && !ui.IsDialogOpen("RechargeStoreDialog"));
}

ResourceSidebarType SidebarOf(int itemId) {
  using enum ResourceSidebarType;
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::AgriculturalPdt:
    case ItemUseingType::Collect:
      return SiloBar;
    case ItemUseingType::IsLand:
      return IsLandStashBar;
    case ItemUseingType::DecorativeMaterial:
      return SpecialMatStashBar;
    default:
      break;
  }
  switch (TypeOfItem(itemId)) {
    case ItemType::Build:
      return BuildBar;
    case ItemType::IsLandCard:
      return IsLandCard;
    case ItemType::Npc:
      return NpcShard;  // all workers' cards are kept as one
    default:
      return StashBar;
  }
}

// The bar that shows the gain of that item.
ResourceBarKind KindOf(int itemId, bool isCovered) {
  for (const Counted& counted : kCounted) {
    const bool hidden = isCovered && BarTypeOf(counted.kind) == ResourceBarType::NumberBar;
    if (counted.itemId == itemId && !hidden) return counted.kind;
  }
  return SidebarOf(itemId);
}

// Of the sidebars that count something other than an item.
std::optional<int> OwnCount(ResourceSidebarType kind) {
  using enum ResourceSidebarType;
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  switch (kind) {
    case BuildBar:
      return GameManager::PlayerData().GetTakeAllCount();
    case RotationLeagueScoreBar:
      return leagues.GetRotationLeagueMatchScore();
    case ResidentLeagueScoreBar:
      return leagues.GetOrderLeagueMatchScore();
    case IsLandLeagueScoreBar:
      return leagues.GetLeagueMatchScoreByType(LeagueMatchType::IsLand);
    case HarborLeagueMatchScoreBar:
      return leagues.GetLeagueMatchScoreByType(LeagueMatchType::Harbor);
    case IsLandStashPower:
      return GameManager::IslandModule().GetCruPowerCount();
    case IsLandCard:
      return GameManager::IslandModule().isLandCardModel.GetCardAllCount();
    case IsLandProgReward:
      return GameManager::ProgDataModule().GetProgDataItem(ProgKey::energyConsume).prog;
    default:
      return std::nullopt;
  }
}

// The player's counts have it before it lands. Of experience only the server's do, once they know of the
// deed.
bool IsCounted(int itemId, AddData addData) {
  return addData == AddData::Done || (addData == AddData::Now && itemId != kExpKey);
}

Image* PictureAt(const Object* source) {
  auto* picture = source ? source->Get<Image>() : nullptr;
  return picture && !picture->sprite.empty() ? picture : nullptr;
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
  waiting_.clear();
  launching_ = false;
  for (Ref<Canvas>* canvas : {&barCanvas_, &nodeCanvas_}) {
    if (*canvas) (*canvas)->object->DestroyNow();
    *canvas = nullptr;
  }
}

Object& ResourceAnimController::NodeCanvas() {
  if (!nodeCanvas_) {
    nodeCanvas_ = Canvas::Create("ResourceNodes", UILayerConst::Flights);
    nodeCanvas_->takesInput = false;
  }
  return *nodeCanvas_->object;
}

int ResourceAnimController::FlightOrder() {
  const Object* top = Run::Get<OpenThings>().Top();
  const Canvas* window = top ? top->GetInParent<Canvas>() : nullptr;
  return std::max(UILayerConst::Flights, window ? window->order + 1 : 0);
}

void ResourceAnimController::RegisterResourceBar(const ResourceBarKind& kind, ResourceBarBase& bar) {
  Ref<ResourceBarBase>& place = bars_[kind];
  if (!place) place = &bar;
}

void ResourceAnimController::DeregisterResourceBar(ResourceBarBase& bar) {
  std::erase_if(bars_, [&](const auto& known) { return known.second.Get() == &bar; });
}

ResourceBarBase* ResourceAnimController::GetResourceBar(const ResourceBarKind& kind) const {
  return ValueOr(bars_, kind);
}

Hold ResourceAnimController::ShieldForEditMode() { return barCanvas_ ? barCanvas_->blocked.Take() : Hold(); }

std::optional<StashType> ResourceAnimController::StashOf(ResourceSidebarType kind) {
  switch (kind) {
    case ResourceSidebarType::StashBar:
      return StashType::Product;
    case ResourceSidebarType::SiloBar:
      return StashType::Crop;
    case ResourceSidebarType::IsLandStashBar:
      return StashType::IsLand;
    case ResourceSidebarType::SpecialMatStashBar:
      return StashType::SpecialMatStash;
    case ResourceSidebarType::TemporarilyStashBar:
      return StashType::TemporarilyStash;
    default:
      return std::nullopt;
  }
}

int ResourceAnimController::GetResourceBarCurNumber(const ResourceBarKind& kind) {
  const NewPlayerData& player = GameManager::PlayerData();
  if (const auto* side = std::get_if<ResourceSidebarType>(&kind)) {
    if (*side == ResourceSidebarType::TemporarilyStashBar)
      return GameManager::StashModule().GetTemporarilyAllItemNum();
    if (const auto stash = StashOf(*side)) return player.GetNewProductNum(*stash);
    if (const auto own = OwnCount(*side)) return *own;
  }
  const auto* counted = std::ranges::find(kCounted, kind, &Counted::kind);
  if (counted == std::end(kCounted)) return 0;
  int number = player.GetItemNum(counted->itemId);
  for (const ItemConf& gain : Run::Get<ResourceAnimController>().yetToTell)
    if (gain.id == counted->itemId) number -= gain.num;
  return std::max(number, 0);
}

bool ResourceAnimController::HasSidebars() const {
  return std::ranges::any_of(bars_, [](const auto& known) {
    const ResourceBarBase* bar = known.second.Get();  // or a usual one that counts this as well
    return bar && BarTypeOf(bar->Kind()) == ResourceBarType::Sidebar && bar->object->Active();
  });
}

bool ResourceAnimController::IsHandingOver() const {
  return handingOver || !waiting_.empty() || !Run::Get<OpenThings>().IsEmpty();
}

// --- Flights ---

void ResourceAnimController::LandAt(int itemId, Object& counter) {
  std::erase_if(counters_, [&](const auto& known) { return known.second == &counter; });
  counters_[itemId] = &counter;
}

Object* ResourceAnimController::CounterOf(int itemId) const {
  Object* counter = ValueOr(counters_, itemId);
  return counter && counter->Active() ? counter : nullptr;
}

int ResourceAnimController::YetToLand(const Object& counter) const {
  int number = 0;
  if (nodeCanvas_) {
    for (const auto* node : nodeCanvas_->object->GetAllInChildren<ResourceFlightNode>(true))
      number += node->Brings(counter);
  }
  for (const Flight& flight : waiting_)
    for (const ItemConf& item : flight.items)
      if (CounterOf(item.id) == &counter) number += item.num;
  return number;
}

Vec2 ResourceAnimController::GetScreenPosBy3D(Vec3 place) {
  return TransformUtility::WorldToScreenPoint(place);
}

Vec2 ResourceAnimController::StartOf(const ResourcesAddEvent& event) {
  if (event.startPos != Vec2(0)) return event.startPos;
  if (const Object* object = event.shownIn ? event.shownIn.Get() : event.startObject.Get()) {
    const Box* box = Box::Of(object);
    return box ? box->OnScreen().Center() : GetScreenPosBy3D(object->ToWorld(Vec3(0)));
  }
  return Run::Get<Input>().Position();
}

void AwaitedPay::Arrive() {
  const std::vector<ResourcesAddEvent> gains = std::move(gains_);
  object->Remove(this);
  for (const ResourcesAddEvent& gain : gains) Run::Get<ResourceAnimController>().Begin(gain);
}

void ResourceAnimController::PlayResourceAnim(const ResourcesAddEvent& event) {
  for (const ItemConf& item : event.itemList) {
    std::erase_if(yetToTell, [&](const ItemConf& gain) { return gain.id == item.id; });
    if (IsCounted(item.id, event.addData)) continue;
    for (ResourceBarBase* bar :
         std::set{GetResourceBar(KindOf(item.id, false)), GetResourceBar(KindOf(item.id, true))})
      if (bar) bar->Expect(item.num);
  }
  auto* pay = event.startObject ? event.startObject->GetExact<AwaitedPay>() : nullptr;
  if (!pay) return Begin(event);
  ResourcesAddEvent later = event;
  // Side by side in its place, whatever has become of it by then.
  const float width = kApart * NodeCanvas().LocalScale().x * float(event.itemList.size());
  later.startPos = StartOf(event) - Vec2(width / 2, 0);
  later.startObject = nullptr;
  later.hasOpened = true;
  pay->Keep(std::move(later));
}

void ResourceAnimController::Begin(const ResourcesAddEvent& event) {
  const Box* source = event.startObject ? Box::Of(event.startObject) : nullptr;
  // At once, but for lids that open and crops that leap.
  float opens = event.startObject && !source ? ResourceFlightNode::kComesOut : 0;
  if (auto* box = source ? source->object->Get<Image>() : nullptr) opens = UGMAnimUtil::OpenLid(*box);
  const Object* row =
      source ? ListView::HandsOver(*source->object, opens > 0 ? UGMAnimUtil::kEmpty : 0) : nullptr;
  const std::vector<ItemConf> items = MergeItem(event.itemList);
  std::multimap<int, Flight::Cell> cells;
  if (const Object* shownIn = event.shownIn ? event.shownIn.Get() : row)
    for (const Box* cell : shownIn->GetAllInChildren<Box>())
      for (const ItemConf& item : items)
        if (cell->object != shownIn && cell->about == Topic(item.id))
          cells.insert({item.id, {event.shownIn ? cell->object : nullptr, cell->OnScreen().Center()}});
  waiting_.push_back({.from = StartOf(event),
                      .source = source ? source->OnScreen() : Rect(),
                      .picture = PictureAt(event.startObject),
                      .items = items,
                      .cells = std::move(cells),
                      .opens = opens,
                      .hasOpened = event.hasOpened,
                      .isSync = event.isSync,
                      .toTemporaryStore = event.isAddTmpStashData});
  if (std::exchange(launching_, true)) return;
  // From the upper part, so that the paper hides little of what comes next.
  if (source)
    Celebration::Announce(
        {.place = source->OnScreen().Center() + Vec2(0, source->OnScreen().height / 4), .after = opens});
  else if (!event.startObject)
    Celebration::Announce({.place = waiting_.front().from});
  Forget(LaunchAll(life_.Token()));
}

void ResourceAnimController::ShowPayment(const std::vector<ItemConf>& price, const Object& bought) {
  constexpr int kMost = 6;
  constexpr float kSize = 70, kArc = 90, kSeconds = 0.4f, kBetween = 0.04f;
  const Vec3 place = NodeCanvas().ToLocal({GetScreenPosBy3D(bought.Position()), 0});
  for (const ItemConf& cost : price) {
    const ResourceBarBase* bar = GetResourceBar(KindOf(cost.id, false));
    if (!bar || !bar->icon || !bar->icon->object->Active()) continue;
    for (int i = 0; i < std::min(cost.num, kMost); ++i) {
      Box& piece = *Box::Create("paid", &NodeCanvas(), Vec2(kSize));
      piece.object->Add<Image>()->sprite = ItemArt::GetItemSprite(cost.id);
      piece.MoveTo(Box::Of(bar->icon->object)->OnScreen().Center());
      Tween::Jump(piece.object, place, kArc, 1, kSeconds,
                  {.ease = Ease::InQuad, .delay = kBetween * float(i), .onComplete = [paid = piece.object] {
                     paid->Destroy();
                   }});
    }
  }
}

void ResourceAnimController::EndFlights() {
  waiting_.clear();
  landsAt_ = 0;
  for (ResourceFlightNode* icon : NodeCanvas().GetAllInChildren<ResourceFlightNode>(true))
    icon->object->DestroyNow();
  for (const auto& [kind, bar] : bars_)
    if (bar) bar->EndFlights();
}

double ResourceAnimController::LandsIn() const { return std::max(landsAt_ - Run::Get<Clock>().Time(), 0.); }

Task<> ResourceAnimController::LaunchAll(std::stop_token stop) {
  while (!waiting_.empty()) {
    const Flight next = std::move(waiting_.front());
    waiting_.pop_front();
    if (Launch(next)) co_await Delay(0.1, stop);
  }
  launching_ = false;
}

bool ResourceAnimController::Launch(const Flight& flight) {
  NodeCanvas().Get<Canvas>()->order = FlightOrder();

  const auto kindOf = [&](const ItemConf& item) -> ResourceBarKind {
    if (flight.magicBar) return *flight.magicBar;
    return flight.toTemporaryStore ? ResourceSidebarType::TemporarilyStashBar
                                   : KindOf(item.id, IsScreenCovered());
  };
  std::map<ResourceBarKind, int> gains;
  for (const ItemConf& item : flight.items) gains[kindOf(item)] += item.num;
  // Out of one thing they leap to all sides. Elsewhere they begin side by side, to the left where the window
  // ends at the right.
  const float scale = NodeCanvas().LocalScale().x;
  const Object* top = Run::Get<OpenThings>().Top();
  const Rect room = top && Box::Of(top) ? Box::Of(top)->OnScreen() : NodeCanvas().Get<Box>()->OnScreen();
  const float side = flight.from.x + kApart * float(flight.items.size()) * scale > room.Right() ? -1 : 1;
  struct Way {
    Gain gain;
    ResourceBarKind kind;
    float to;         // how far right it lands, or left where they begin to the left
    float place = 0;  // where it begins, likewise
  };
  std::vector<Way> ways;
  for (const ItemConf& item : flight.items) {
    const ResourceBarKind kind = kindOf(item);
    Object* counter = flight.magicBar ? nullptr : CounterOf(item.id);
    // No warehouse takes the golden season pass: it flies to its button, or stays where it is.
    ResourceBarBase* bar = counter || item.id == kGoldenPassKey ? nullptr : GetResourceBar(kind);
    if (!bar && !counter) continue;
    Object* target = counter ? counter : bar->icon ? bar->icon->object : bar->endTag->object;
    ways.push_back({{.itemId = item.id,
                     .number = item.num,
                     .followers = ResourceFlightNode::kFollowers / int(flight.items.size()),
                     .target = target,
                     .bar = bar},
                    kind,
                    Box::Of(target)->OnScreen().Center().x * side});
  }
  const auto icons = NodeCanvas().GetAllInChildren<ResourceFlightNode>(true);
  std::erase_if(ways, [&](const Way& way) {
    return std::ranges::any_of(icons, [&](auto* icon) { return icon->Join(way.gain, flight.from); });
  });
  // None flies across another: they lie as they land, and on either side the outer one leaves first.
  std::ranges::stable_sort(ways, {}, &Way::to);
  const bool isBeside = flight.isSync && flight.source.width == 0;
  for (int before = 0; Way & way : ways) way.place = isBeside ? kApart * float(before++) * scale : 0;
  const auto fliesOn = [&](const Way& way) { return way.to > flight.from.x * side + way.place; };
  std::ranges::reverse(std::ranges::stable_partition(ways, std::not_fn(fliesOn)));
  int launched = 0;
  float later = 0;  // each comes out, and leaves, when those that follow the one before have gone
  for (const auto& [gain, kind, to, place] : ways) {
    ResourceFlightNode* node = Run::Get<PoolManager>().Icons().NextAvailableObject();
    const bool isCard = TypeOfItem(gain.itemId) == ItemType::IsLandCard;  // flies face down
    const std::string sprite = isCard ? "cards" : ItemArt::GetItemSprite(gain.itemId);
    const bool isRare = ItemInfo::GetItemTypeById(gain.itemId) == ItemUseingType::DecorativeMaterial;
    ResourceBarBase* bar = gain.bar.Get();
    const auto [cell, lastCell] = flight.cells.equal_range(gain.itemId);
    const bool isKnown = cell != lastCell;
    const double wait = (isKnown         ? kKnownWait
                         : isRare && bar ? kRareWait
                                         : ResourceFlightNode::kWait) +
                        later - (flight.hasOpened ? ResourceFlightNode::kComesOut : 0);
    const Vec2 from = isKnown ? cell->second.place : flight.from + Vec2(side * place, 0);
    node->Prepare(sprite, gain, from, flight.source, flight.picture, flight.opens, wait);
    for (const auto& [id, own] : std::ranges::subrange(cell, lastCell))
      if (own.object) Tween::Scale(own.object, 0, kLeaves, {.ease = Ease::InBack, .delay = float(wait)});
    if (isKnown) {
      // It is seen in its cell until it flies.
    } else if (flight.picture && flight.picture->sprite == sprite)
      Forget(ShowOnceGone(flight.picture, node, node->Life()));
    else if (flight.isSync || launched == 0)
      node->Show(later + flight.opens, isRare);
    const float followers = FlightStream::kApart * float(std::clamp(gain.number - 1, 0, gain.followers));
    later += isKnown ? kKnownNext : kNext + followers;
    ++launched;
    if (bar) {
      bar->Await(gains[kind]);
      bar->PlayResourceBarStartAnim();
      if (!isRare || isKnown)
        landsAt_ = Run::Get<Clock>().Time() + wait + ResourceFlightNode::kFlies + followers;
    }
    Forget(Fly(node, wait, node->Life()));
  }
  return launched > 0;
}

Task<> ResourceAnimController::ShowOnceGone(Ref<Image> own, Ref<ResourceFlightNode> node,
                                            std::stop_token stop) {
  const std::string sprite = own->sprite;
  co_await NextFrame(stop);
  if (!own || !own->object->Active() || own->sprite != sprite) node->Show();
}

Task<> ResourceAnimController::Fly(Ref<ResourceFlightNode> node, double wait, std::stop_token stop) {
  co_await Delay(wait, stop);
  const Gain gain = node->SetOff();
  node->Show();
  if (gain.target) co_await node->FlyTo(Box::Of(gain.target.Get())->OnScreen().Center()).End(stop);
  if (gain.bar) {
    gain.bar->Land(gain.number);
    gain.bar->PlayResourceBarEndAnim();
  } else if (gain.target) {
    ClearWay::Answer(*gain.target);
  }
  for (int follow = node->Land(); follow > 0 && gain.target; --follow) {
    co_await Delay(FlightStream::kApart, stop);
    if (gain.target) ClearWay::Answer(*gain.target);
  }
  Run::Get<PoolManager>().Icons().ReturnObjectToPool(*node);
}

}  // namespace game

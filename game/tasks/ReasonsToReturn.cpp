/*
 * Collects short lines about what will be ready later: running production or building, a crop
 * worth sowing for the night, tomorrow's gift, loot under way and the farewell of the friends'
 * site. The helpers that look at times reduce their source to one `Awaited`, the entry that ends
 * last, and an empty one turns into an empty phrase. `ReasonsToReturn` ranks the phrases, skips
 * the empty ones and joins the rest with line breaks.
 */
#include "game/tasks/ReasonsToReturn.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/OrderBoard.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/daily/SignInModule.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/friends/FriendsSite.h"

namespace game {
namespace {

// `at` must stay the first member: the default comparison looks at it before `unitId`, so
// `std::max` picks what ends last, and an empty one loses to any real time. `unitId` also carries
// item ids, from slots, crops and thefts.
struct Awaited {
  int64_t at = 0;  // 0: nothing
  int unitId = 0;
  auto operator<=>(const Awaited&) const = default;

  Phrase In(std::string_view key) const {
    return at ? LanguageHelper::Format(key, ItemInfo::GetNameByUnitId(unitId),
                                       DateUtil::ToLocalHHmmFormat(Low32(at)))
              : Phrase();
  }
};

// Of each, what takes longest is worth most.
Awaited LastMade() {
  Awaited last;
  const BuildTimeManager& work = GameManager::BuildTimeManager();
  // Slots that aren't in production or have no finish time are passed over. The seconds left are
  // added to the present: at 1000, slots with 90 and 600 seconds left give 1090 and 1600, and 1600
  // is kept.
  for (const auto& [uid, product] : work.Products())
    for (const ProductSlot& slot : product.Places())
      if (slot.state == SlotStatus::InProduct && slot.finishTime)
        last = std::max(last, {DateUtil::NewDate() + work.SecondsUntilDone(slot), slot.itemId});
  return last;
}

Awaited LastBuilt() {
  Awaited last;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (unit.buildState == BuildState::InBuilding) last = std::max(last, {unit.finishTime, unit.unitId});
  return last;
}

bool HasRoomToSow() {
  // One plot is enough: either nothing grows on it, or its plant can be harvested.
  return std::ranges::any_of(Soil::GetSoils(),
                             [](const Soil* plot) { return !plot->plant || plot->plant->CanHarvest(true); });
}

// The crop that grows over night, unless there is something for the night already.
Awaited ToSow(int64_t lastReady) {
  const int64_t night = DateUtil::NewDate() + kForTheNight;
  // `lastReady` is when the longest work ends. If that is at `night` or later, or no plot has
  // room, no crop is proposed.
  if (lastReady >= night || !HasRoomToSow()) return {};
  Awaited slowest;
  for (const int crop : BuildingInfo::GetProductIdList(kPlowland))
    if (LevelInfo::IsUnLock(crop))
      slowest =
          std::max(slowest, {DateUtil::NewDate() + int64_t{ItemInfo::GetItemBuildTimeById(crop)}, crop});
  // Even the slowest unlocked crop is dropped if it would be ripe before `night`.
  return slowest.at >= night ? slowest : Awaited();
}

// With the order that waits for what takes a night.
Phrase ForTomorrow(const Awaited& goods, std::string_view key) {
  // Coins are looked up only for goods that take a night; at 0 the promise is left off and the
  // line stands alone.
  const int coins = ItemInfo::TakesANight(goods.unitId) ? OrderBoard::CoinsFor(goods.unitId) : 0;
  return goods.In(key) + (coins ? LanguageHelper::Format("quit_promised", coins) : Phrase());
}

Phrase Loot() {
  Awaited last;
  for (const auto* theft :
       GameManager::CropStealingModule().GetAllStateNpcStealDataWithSelf({CropStealingState::Stealing}))
    last = std::max(last, {theft->endtime(), theft->itemid()});
  return last.In("quit_loot");
}

}  // namespace

Phrase ReasonsToReturn(int most) {
  const auto* site = Run::Get<World>().FindByType<FriendsSite>();
  const Phrase gift = GameManager::SignInModule().TomorrowsGift();
  // `ToSow` gets the later of the two ends, so either a product or a building that lasts through
  // the night keeps the sowing hint away.
  const Awaited made = LastMade(), built = LastBuilt(), toSow = ToSow(std::max(made.at, built.at));
  Phrase all;
  // The order of this list is the ranking. A building under way takes the first place from a
  // product, even from one that ends later.
  for (const Phrase& reason :
       {ForTomorrow(built.at ? built : made, "quit_ready"), ForTomorrow(toSow, "quit_sow"),
        gift.empty() ? gift : LanguageHelper::Format("quit_gift", gift), Loot(),
        site ? site->Farewell() : Phrase()})
    if (!reason.empty() && most-- > 0) all += (all.empty() ? Phrase() : Phrase("\n")) + reason;
  // `most` is only counted down for reasons that aren't empty. With `most` at 2 and nothing to
  // sow, the first line and the gift are shown and the loot is dropped; with 0 the result is
  // empty.
  return all;
}

}  // namespace game

// What the player should make next: the goods that orders lack, and what those lack in turn, as far as it can
// be begun now. One of these sees the island as it is when it is made: make another after each change.
#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/rules/BuildRecords.h"
#include "game/tasks/TaskInfo.h"

namespace game {

class NeededItems {
 public:
  using Orders = std::vector<const ws::UserOrderInfo*>;
  // What a hint has asked for.
  struct Goal {
    int count = 0;
    int reachedAt = 0;  // in Unix seconds; 0: not yet
    FIELDS(count, reachedAt)
  };
  using Goals = std::map<int, Goal>;  // by item
  static constexpr size_t kProductTaskCount = 5;

  explicit NeededItems(const Orders& orders = {});
  // What each of those who wait for goods still lacks: orders, ships, friends and visitors.
  static std::vector<std::vector<ItemConf>> Wishes(int64_t exceptOrder = 0);
  // For all of them.
  static NeededItems OfAll();
  // For who chooses what to make: the tasks of the day count what is made, whatever there is.
  static NeededItems ToMake();

  // At most five hints, the cheapest goods first. Where nothing that is lacking can be begun, they name what
  // idle buildings could make. What holds up several workshops is named in any case, and first.
  // A number in `goals` never grows under the player's hand: it stays, or falls with what is needed, until so
  // many are held or on their way. Then no number of that item is named for a while: the next order mustn't
  // take the player's success away at once.
  std::vector<TaskCondition> CreateProductTask(Goals& goals) const;
  // A hint for each kind of animals that are hungry, whatever orders ask for: to feed them or, without a
  // number, to the first step towards the feed that has run out, be it to sow the grain.
  std::vector<TaskCondition> HungryAnimals() const;
  // What the orders' open slots lack, in pieces, each good after its own missing ingredients.
  const std::vector<ItemConf>& FindSourceData() const { return missing_; }
  // What is lacking and takes some of it.
  std::vector<int> WaitingFor(int itemId) const;
  // How many idle workshops and pens can make nothing, and could if there was enough of each of these alone.
  // Only what several wait for, and of which nothing is on its way.
  std::map<int, int> HoldingUp() const;
  // The same for what that hint asks for; 0 if it names a number, and so is about orders.
  int HeldUpFor(const TaskCondition& hint) const;
  static bool IsFeed(int itemId);
  // So many runs bring what is asked for, beside what is held and on its way.
  int RunsWanted(int itemId) const;
  // Those orders take more of it than the player holds, whatever is on its way.
  bool IsLacking(int itemId) const;
  // Whether it is worth making: orders or several workshops lack it, or nobody else waits for its
  // ingredients.
  bool MayBeMade(int itemId) const;
  // Of which the most are left when all of those have what they wait for, and how many.
  ItemConf MostSpare(const std::vector<ItemConf>& held) const;
  // How many the player has, as wherever goods are chosen: "3", or "3/5" as long as five are asked for, also
  // as an ingredient of what is lacking.
  Phrase CountOf(int itemId, int held) const;

  // How many runs of it can be begun now, with the free places and the ingredients that there are.
  int GetProductNumMax(int itemId) const;
  bool IfCanProduct(int itemId) const;
  // Such a building, or a plot, with a free place; 0 when there is none. `plots`: no other plot will do.
  Uid GetProductUid(int unitId, const std::optional<std::vector<Uid>>& plots = {}) const;

  // One entry for each item, in the order of their first mention, with the larger amount.
  static std::vector<ItemConf> MergeFodderItem(std::vector<ItemConf> items,
                                               const std::vector<ItemConf>& more);

 private:
  // Something that can be made now.
  struct NeedItem {
    int id;
    int goal;  // how many to have, or on their way; 0: no number is named
  };

  // Takes it from the stock that isn't spoken for yet. Returns how many were missing.
  int DecreaseNum(ItemConf item);
  void Ask(const std::vector<ItemConf>& goods);
  // Adds what is lacking of them, and of their ingredients.
  void AddNeedItems(std::vector<ItemConf> items);
  // What idle buildings could make, of all that no order lacks.
  std::vector<NeedItem> CreateFodderProductTask() const;
  void KeepGoals(std::vector<NeedItem>& needs, Goals& goals) const;
  // What is held or on its way.
  int Stock(int itemId) const;
  int GetProductEmptyCount(int unitId) const;
  int FreePlaces(int unitId, Uid uid) const;
  const std::vector<Uid>& Finished(int unitId) const;

  std::map<int, std::vector<Uid>> workplaces_;  // finished, by kind
  // By item: what is on its way, what of the stock no order has claimed, and what the orders take in all.
  std::map<int, int> coming_, unclaimed_, wanted_;
  std::vector<ItemConf> missing_;  // from the stock, for the orders
};

}  // namespace game

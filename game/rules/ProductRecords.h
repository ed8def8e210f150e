// What a production building makes, and how that goes on. Client and server keep their records by the same
// rules, so that they agree without asking.
//
// A pen and a plot make things in their output slots, each on its own. A factory works off a queue into them.
#pragma once
#include <functional>
#include <vector>

#include "engine/core/Fields.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"

namespace game {

enum class SlotStatus { Empty, InProduct, Complete };

// A place for one product: in the output of a building, or in a factory's queue.
struct ProductSlot {
  int slotId = 0;  // its number in the output, from 0
  int itemId = 0;  // 0: none
  SlotStatus state = SlotStatus::Empty;
  Moment finishTime = 0;  // without the workers' help, until it is done; 0: none
  int64_t productId = 0;  // the server's name for it
  int multiple = 0;       // how many times more the product yields
  int buffTime = 0;       // seconds of help that are already worked off
  FIELDS(slotId, itemId, state, finishTime, productId, multiple, buffTime)

  // Its name and its number stay.
  void Clear();
};

// How long things take.
struct ProductPace {
  int64_t now = 0;                                      // Unix seconds
  std::function<int(int itemId)> timeOf;                // seconds for one
  std::function<int64_t(const ProductSlot&)> finishes;  // with the workers' help
};

struct UserProduct {
  Uid uid = 0;
  std::vector<ProductSlot> output;
  std::vector<ProductSlot> queue;  // the first is being made, the others wait
  int slotCount = 0;               // those that the player has unlocked
  FIELDS(uid, output, queue, slotCount)

  static UserProduct FromMessage(const ws::UserProductInfo& message);
  void ToMessage(ws::UserProductInfo& message) const;

  ProductSlot* InOutput(int64_t productId);
  ProductSlot* InQueue(int64_t productId);
  ProductSlot* Number(int slotId);
  const ProductSlot* Number(int slotId) const;
  // The next free place in the output; null when all hold finished products.
  ProductSlot* FreeOutput();

  // Where things are begun: a factory's queue, else the output.
  const std::vector<ProductSlot>& Places() const { return queue.empty() ? output : queue; }
  // What a factory is making; null when it stands still.
  const ProductSlot* Head() const;
  // A factory can't begin anything until something is collected.
  bool IsBlocked() const;
  bool Has(SlotStatus state) const;

  // What is due by now is done, and what waited for it has begun. False when nothing has changed.
  bool Advance(const ProductPace& pace);

  // Each returns null when there is no such place, or it isn't free.
  const ProductSlot* Make(int slotId, int itemId, const ProductPace& pace);
  // With `productId` it is called so, which has to be the name of an empty place. The two sides may keep
  // their empty places in different orders, since each acts at a moment of its own.
  const ProductSlot* Queue(int itemId, const ProductPace& pace, int64_t productId = 0);
  // Done before its time. A factory goes on with the next one, and nobody puts the product into the output.
  // It may lie there all the same, when only later somebody tells what was done at `pace.now`: then all that
  // came after it was made that much earlier.
  void Finish(int64_t productId, const ProductPace& pace);
  // One more place to begin things in. A factory keeps as many finished products as its queue is long: the
  // place for one more of them is called by the number before `productId`.
  void AddPlace(int64_t productId);

 private:
  void StartHead(int64_t start, const ProductPace& pace);
  void NextInQueue(int64_t start, const ProductPace& pace);
};

// Something has changed in that building's slots. Published on the event bus.
struct PushProductionList {
  Uid uid;
};

}  // namespace game

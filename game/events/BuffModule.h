// The buffs that the server grants, and what they make of the player's times together with the workers and
// the season pass.
#pragma once
#include <optional>
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/rules/Pace.h"
#include "game/shell/BaseModule.h"

namespace game {

struct BuffList;

struct ProductSlot;

class BuffModule : public BaseModule {
 public:
  BuffModule() : BaseModule(ModuleType::Farm) {}

  // These buffs replace all that there were. None ends by itself: the server tells.
  void GetPushBuffInfoAll(const ws::PushBuffInfoAll& message);
  // The sum of the buffs of that type for the item.
  int GetProductDecreaseFixedTime(int itemId, BuffType type) const;

  // The buff's row in the configuration; null when there is none.
  static const BuffList* GetBuffList(int buffId);
  // The rows of the props, which are put on a plot.
  static std::vector<const BuffList*> GetPropItemBuffList();

  // The player's pace as it is now. Don't keep it over a frame.
  Pace GetPace() const;
  float GetCommonBuff(int buildId) const { return GetPace().CommonPercent(buildId); }
  // Seconds to grow or make the item; without a building, in the one that makes it. Every crop asks, so the
  // boosts are gathered once a frame.
  int GetItemProductTime(int itemId, int buildId = 0) const;
  // Who hastens the making of the item when they don't rest; npcId 0: nobody does.
  Boosts::Worker WorkerFor(int itemId) const { return PaceOfFrame().WorkerAt(itemId); }
  // The same if it is begun now.
  Boosts::Worker HelperOf(int itemId) const;
  // Unix seconds at which it is done, if the helper goes on as now.
  int64_t FinishOf(const ProductSlot& slot) const;
  // Some of the buffs have changed within the frame.
  void GatherAgain() { paceOfFrame_.reset(); }
  // Seconds to build the next copy.
  int GetBuffBuildTime(int buildId) const;

 private:
  const Pace& PaceOfFrame() const;

  std::multimap<BuffType, Boosts::Blessing> buffs_;
  mutable std::optional<Pace> paceOfFrame_;
  mutable uint64_t frame_ = 0;
};

}  // namespace game

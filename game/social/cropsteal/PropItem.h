// A net or a dog that guards the crop on its plot, and what happens to a raccoon that meets it.
#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"

namespace game {

struct BuffList;

// What a prop does when it is triggered.
class PropItemEffectBase : public Component {
 public:
  virtual void PlayPropEffect(std::function<void()> onFinished) {}
};

// A raccoon walks in, is caught, and floats off under a balloon.
class TrapPropItemEffect : public PropItemEffectBase {
 public:
  void PlayPropEffect(std::function<void()> onFinished) override;

 protected:
  // What it suffers until it takes to the balloon. It stands on the seat, which stands in the trap.
  virtual Task<> Seize(Ref<Object> seat, std::stop_token stop);
  // While it floats off.
  virtual void Recover();

 private:
  Task<> Catch(std::function<void()> onFinished, std::stop_token stop);
};

// A dog leaps off his lookout and runs it round the field.
class DogPropItemEffect : public TrapPropItemEffect {
 protected:
  Task<> Seize(Ref<Object> seat, std::stop_token stop) override;
  void Recover() override;
};

class PropItem : public Component {
 public:
  // On that plot. Null for a buff that is none.
  static PropItem* InstantiatePropItem(int buffId, Object& plot);
  // A dog is larger than life, and looks at the player, also while it is being placed. False for other props.
  static bool PoseDog(const Object& prop);

  void Init(Uid plot, const ws::PropsInfo& info);
  const ws::PropsInfo& GetPropsInfo() const { return info_; }
  Uid Plot() const { return plot_; }
  void RefreshData(const ws::PropsInfo& info);
  // Goes when its time is over or it has nothing left.
  void Invalid();
  // The net or dog has just stopped one of the player's raccoons.
  void TriggerPropItem();

  void ShowBubble();
  void HideBubble();

 private:
  Uid plot_ = 0;
  ws::PropsInfo info_;
  bool isCatching_ = false;
};

}  // namespace game

// Status bubbles over the buildings, crops and plots of the home island.
#pragma once
#include <unordered_map>
#include <vector>

#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/ConfigEnums.h"
#include "game/home/Bubble.h"
#include "game/map/BuildRecords.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class CountdownBubble;
class Selectable;

class BubbleModule : public BaseModule {
 public:
  BubbleModule() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void Destroy() override;

  // --- Bubbles over one thing: at most one of a kind ---
  // A new one, in place of the one before.
  template <class T>
  T* Create(Object& target) {
    if (T* old = Get<T>(target)) Remove(*old);
    T* bubble = Run::Get<Views>().Open<T>(Layer(T::kLayer));
    if (bubble) Register(*bubble, target, T::kKind);
    return bubble;
  }
  // Null when there is none.
  template <class T>
  T* Get(const Object& target) const {
    for (BubblePrefabBase* bubble : Over(target)) {
      if (T* found = dynamic_cast<T*>(bubble)) return found;
    }
    return nullptr;
  }
  std::vector<BubblePrefabBase*> Over(const Object& target) const;
  void Remove(BubblePrefabBase& bubble);
  void RemoveAllBubbleFromObject(const Object& target);
  void RemoveAllBubbleFromObject(Uid building);

  // --- What the player sees of a building ---
  // Shows that it is under construction, or waits for the player, or what `tipState` says of a finished one:
  // 1: an order can be sent, 2: it can be upgraded, 3: it is full. `first`: with the button to buy the rest.
  void SetBuildStateBubble(Uid uid, BuildState state, int tipState, bool first);
  void ShowFinishNowBtn(Uid uid, bool show);
  // Who lives there or what it is for.
  void ShowBuildingInfo(Selectable& building);
  // Over the temporary store: that something has rotted, and which item is about to; 0: none.
  void ShowTemporaryStore(bool hasRotted, int aboutToRot);
  // Works out anew what the warehouses, finished constructions and orders have to say.
  void PlayBubbleChange();
  void OnOrderChange() { PlayBubbleChange(); }

  // All of them, while an editor has the island.
  void ShowBuildingBubbles(bool show);
  // Whether no construction of that kind waits. With `jump` the player is led to one that does.
  bool GetJumpBuildFromBubble(BuildingType type, bool jump);

  void GetPushBuildTimeChange(const ws::PushBuildTimeChange& message);

 private:
  Object* Layer(BubbleLayer layer);
  void Register(BubblePrefabBase& bubble, Object& target, std::string_view kind);
  void ShowStashTip(Object& stash, int tipState);
  void ShowOrderTips();
  void OnPushProductionList(Uid uid);

  Ref<Object> canvas_;
  std::unordered_map<int32_t, std::vector<Ref<BubblePrefabBase>>> bubbles_;  // by their targets
  Subscriptions subscriptions_;
};

}  // namespace game

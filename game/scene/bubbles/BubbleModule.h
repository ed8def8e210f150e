// Status bubbles over the buildings, crops and plots of the home island.
//
//   GameManager::BubbleModule().Create<BubbleTime>(*prop)->ShowBubbleTime(from, to);
//
// A bubble goes with its target, or by its Close().
#pragma once
#include <array>
#include <functional>
#include <vector>

#include "game/config/records/ConfigEnums.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/scene/bubbles/BubbleCanvas.h"
#include "game/shell/BaseModule.h"

namespace game {

class BubbleOrderHelpTip;
class Selectable;

// The canvases, which are shown and hidden each on its own.
enum class BubblePlace {
  Home,
  Visit,   // on another player's island
  IsLand,  // in the island activity
  Guide,   // arrows: they are never hidden, and stay when their target's state changes
  Count
};

// The tip states of a building, as the server numbers them.
struct BubbleTip {
  static constexpr int kNone = 0;
  static constexpr int kReady = 1;                  // it can be finished, or its feature has something ready
  static constexpr int kCanUpgrade = 2, kFull = 3;  // a warehouse
};

// What a feature says over its building, the first of that kind, once it stands.
struct BuildingSign {
  int unitId = 0;
  std::function<int()> tip;                                  // what there is to say now
  std::function<void(Object& building, bool isReady)> show;  // says it; a warehouse needs none
};

class BubbleModule : public BaseModule {
 public:
  BubbleModule() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void Destroy() override;

  // --- Bubbles over one thing: at most one of a class ---
  // A new one, in place of the one before.
  template <class T>
  T* Create(Object& target, BubblePlace place = BubblePlace::Home) {
    Remove<T>(target);
    return static_cast<T*>(CanvasOf(place).Open(TypeName<T>(), target));
  }
  // Null when there is none.
  template <class T>
  T* Get(const Object& target) const {
    for (BubblePrefabBase* bubble : Over(target)) {
      if (&bubble->Type() == &kComponentType<T>) return static_cast<T*>(bubble);
    }
    return nullptr;
  }
  template <class T>
  void Remove(const Object& target) {
    if (T* bubble = Get<T>(target)) bubble->Close();
  }
  // One as long as it is wanted. One that is there already stays, so that it neither flickers nor loses a
  // tap.
  template <class T>
  T* Keep(Object& target, bool isWanted, BubblePlace place = BubblePlace::Home) {
    if (!isWanted) Remove<T>(target);
    T* bubble = Get<T>(target);
    return bubble || !isWanted ? bubble : Create<T>(target, place);
  }
  // The same, and the target has no other, but for arrows.
  template <class T>
  T* KeepOnly(Object& target, bool isWanted, BubblePlace place = BubblePlace::Home) {
    RemoveOthers(target, Get<T>(target));
    return Keep<T>(target, isWanted, place);
  }
  std::vector<BubblePrefabBase*> Over(const Object& target) const;
  // Where signs are shown, over whatever it is, in pixels of the window.
  std::vector<Rect> SignPlaces() const;
  // At what arrows point now.
  std::vector<const Object*> PointedAt() const;
  // See BubbleCanvas.
  Object* ThingSignedAt(Vec2 point) const;
  // Removes the object's bubbles, but for arrows.
  void RemoveAllBubbleFromObject(const Object& target) { RemoveOthers(target, nullptr); }
  void RemoveAllBubbleFromObject(Uid building);

  // --- Arrows: one at each thing, a lesson's before any other. The offsets are in units of the canvas ---
  // At the target, until the player touches something else. Null where a lesson points already.
  BubblePrefabBase* CreateGuideBubble(Object& target, float raised = 0);
  // Over the target, until it is closed.
  BubblePrefabBase* CreateNewGuideBubble(Object& target, Vec2 offset);
  // False when a construction of that kind is under way or waits for the player. With `jump` all windows
  // close then, and the camera goes there.
  bool GetJumpBuildFromBubble(BuildingType type, bool jump);

  // --- What the player sees of a building ---
  // Shows that it is under construction, or waits for the player, and what `tipState` says: see BubbleTip.
  // `first`: with the button to buy the rest of the time.
  void SetBuildStateBubble(Uid uid, BuildState state, int tipState, bool first);
  void ShowFinishNowBtn(Uid uid, bool show);
  // A bubble that tells who lives in the building, or what it is for.
  void ShowBuildingInfo(Selectable& building, bool showName = true);
  // A feature brings its sign in its module's Init. PlayBubbleChange asks it, after each BubbleStateEvent.
  void AddSign(BuildingSign sign) { signs_.push_back(std::move(sign)); }
  // For a sign: that picture over the building, or nothing.
  void ShowReady(Object& building, bool isReady, std::string_view picture);
  // Goods that wait there, and what takes them in, or nothing.
  void ShowProducts(Object& building, std::vector<int> items, std::function<void(Object& from)> takeIn,
                    BubblePlace place = BubblePlace::Home);
  // Over that building of the island that is visited: there is something to do for its owner. Null when not.
  BubbleOrderHelpTip* SetOrderHelpBubble(int unitId, bool on);
  // Works out anew what finished constructions and the features' signs have to say.
  void PlayBubbleChange();
  void OnOrderChange() { PlayBubbleChange(); }
  void GetPushBuildTimeChange(const ws::PushBuildTimeChange& message);

  // --- Whole canvases ---
  // While an editor or a visit has the island, the player's own bubbles give way to those of the visit.
  void DisableAllBuildingBubbleObject() { ShowOwnBubbles(false); }
  void RecoverAllBuildingBubbleObject() { ShowOwnBubbles(true); }
  // Whatever else hangs over the player's buildings comes and goes with them.
  bool AreOwnBubblesShown() const { return areOwnShown_; }
  void ClearVisitBubbleCanvas();

  // --- Popups of the home screen, for whoever has to know that one is open ---
  void AddMainUiBubble(Object& popup) {
    std::erase(mainUiBubbles_, nullptr);
    mainUiBubbles_.emplace_back(&popup);
  }
  void RemoveMainUiBubble(Object& popup) { std::erase(mainUiBubbles_, &popup); }
  template <class T>
  bool IsExistMainUiBubble() const {
    return std::ranges::any_of(mainUiBubbles_, [](const Object* popup) { return popup && popup->Get<T>(); });
  }

 private:
  BubbleCanvas& CanvasOf(BubblePlace place);
  void ShowOwnBubbles(bool show);
  void RemoveOthers(const Object& target, const BubblePrefabBase* kept);
  void DealWithBuildTipState(Object& building, int tipState);
  void OnPushProductionList(Uid uid);

  std::vector<BuildingSign> signs_;
  std::array<Ref<BubbleCanvas>, size_t(BubblePlace::Count)> canvases_;
  bool areOwnShown_ = true;
  std::vector<Ref<Object>> mainUiBubbles_;
};

}  // namespace game

// Lets icons of what the player gains fly to the bars that count it. One rule holds for all gains: each
// leaves at once from where it was earned, never stands still on its way, and is counted as it lands. Only
// clouds that hide the screen go first, and out of one place one gain follows the other.
#pragma once
#include <map>
#include <optional>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/ui/ResourceBarKind.h"

namespace game {

class ResourceBarBase;
class ResourceFlightNode;

class ResourceAnimController {
 public:
  // The bars of the home screen, on a canvas of their own above the dialogs.
  void Open();
  void Close();

  // What the player collects in a window, and not on the island, is celebrated there.
  void PlayResourceAnim(const ResourcesAddEvent& event);
  // The same for a gain that has waited for its AwaitedPay.
  void Begin(const ResourcesAddEvent& event);
  // A screen counts that item itself, and no other there: gains land at the counter while it is to be seen,
  // and it answers.
  void LandAt(int itemId, Object& counter);
  // What flies there. The player's counts have it already.
  int YetToLand(const Object& counter) const;
  // All to that one bar.
  void PlayMagicResourceAnim(ResourceMagicBarType kind, const ResourcesAddEvent& event) {
    Launch({.from = StartOf(event), .items = event.itemList, .magicBar = kind});
  }

  // The price leaves the counters that are in sight, and flies to what the player has bought on the island.
  void ShowPayment(const std::vector<ItemConf>& price, const Object& bought);

  // What flies now is gone, and counted at once: the player no longer sees where it has come from.
  void EndFlights();

  // Something flies, or is about to.
  bool IsCounting() const;
  // Held while the player awaits what they have earned.
  Holds yetToFly;

  // A kind keeps the bar that came first. A bar may take gains of several kinds.
  void RegisterResourceBar(const ResourceBarKind& kind, ResourceBarBase& bar);
  void DeregisterResourceBar(ResourceBarBase& bar);
  // Null when there is none.
  ResourceBarBase* GetResourceBar(const ResourceBarKind& kind) const;
  // Between the usual counters stand some that gains fly to, or have just landed in.
  bool HasSidebars() const;
  // Gains fly there, or have just landed.
  bool IsCountingIn(const Rect& place) const;
  // What the bar of that kind counts.
  static int GetResourceBarCurNumber(const ResourceBarKind& kind);

  // Held by a dialog that counts the player's money itself, in place of the usual counters: see LandAt.
  Holds behindDialogs;
  // Whatever is open may have something to hand over, which the server has counted: until the player is back
  // at home, the bars count only what flies to them. Held by what is yet to open.
  Holds handingOver;
  bool IsHandingOver() const;
  // The server has counted them while the player was away. The bars don't, until they fly.
  std::vector<ItemConf> yetToTell;

  // While it is held the bars take no taps: the player edits the island.
  Hold ShieldForEditMode();

  // In pixels of the window, as ResourcesAddEvent::startPos.
  static Vec2 GetScreenPosBy3D(Vec3 place);

 private:
  struct Flight {
    Vec2 from{0};
    float opens = 0;  // seconds until the first comes out
    std::vector<ItemConf> items;
    std::multimap<int, Vec2> cells;  // by item: where the window has shown it
    bool toTemporaryStore = false;
    std::optional<ResourceMagicBarType> magicBar;
  };
  static Vec2 StartOf(const ResourcesAddEvent& event);
  Object* CounterOf(int itemId) const;  // null where only the bars count it

  void Launch(const Flight& flight);
  // Seconds until a gain may come out there, which it does.
  float TurnAt(Vec2 place, float opens);
  Task<> Fly(Ref<ResourceFlightNode> node, float wait, std::stop_token stop);

  std::map<ResourceBarKind, Ref<ResourceBarBase>> bars_;
  std::map<int, Ref<Object>> counters_;  // of screens, by item
  double landsAt_ = 0;
  Vec2 lastPlace_{0};    // where a gain has come out
  double nextTurn_ = 0;  // when the next one may
  Ref<Canvas> barCanvas_;
  StopScope life_;
};

}  // namespace game

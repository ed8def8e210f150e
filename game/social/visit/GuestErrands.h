// What a guest can do for the host waits at its own place on the island, under a sign: one button leads from
// each to the next. A part of FriendUI, on the same object.
#pragma once
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Object.h"
#include "game/rules/SocialRules.h"

namespace game {

class BubbleOrderHelpTip;
class FriendUI;

class GuestErrands : public Component {
 public:
  bool asksForPlane = false, asksForShip = false;  // the host, for help with orders there

  void Show();
  // What the button does: it leads to the next, and taps its sign.
  void JumpOrderHelpBuild();
  // With the one that brings most.
  void StartOver() { next_ = 0; }

 private:
  struct Errand {
    int building;
    SocialNotifyType deed;
    bool waits;
    std::string picture;
    std::function<void()> act = nullptr;  // null: the building's window opens
    std::vector<ItemConf> goods = {};     // that it gives the host
    bool canBeDone = true;                // now, by the player
    int gain = 0;                         // for the friendship, as long as it still counts today
  };
  struct Way {
    Ref<BubbleOrderHelpTip> sign;
    SocialNotifyType deed;
  };

  FriendUI& Panel() const;
  // The one that brings most comes first.
  std::vector<Errand> Find();
  const Way& Next() const { return ways_[next_ % ways_.size()]; }
  void NameNext();
  void Do(const BubbleOrderHelpTip& sign, const std::function<void()>& act);

  std::set<int> signed_;   // the buildings under signs
  std::vector<Way> ways_;  // to what waits under them, but for likes
  size_t next_ = 0;
};

}  // namespace game

// Something that the player gains: what, how it is shown, and what the server is told.
//
// The server's totals replace the game's, and may come before or after a reward is shown. So it is counted
// here only ahead of the request that grants it (`webSendCallBack`, or `isAhead`); else it is only shown, and
// counts once in either order.
#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct ResourcesAddEvent {
  std::vector<ItemConf> itemList;
  bool isAddData = true;  // false: it is only shown in any case
  bool isAnim = true;     // icons fly to the bars, from an object or a point of the screen
  engine::Ref<engine::Object> startObject;
  engine::Vec2 startPos{0};               // 0,0: none
  bool isSync = true;                     // the icons are seen side by side at once
  bool isAddTmpStashData = false;         // it lands in the temporary store, whose counts are kept there
  std::function<void()> webSendCallBack;  // sends the request that grants it; called last
  bool isAhead = false;                   // the caller sends that request itself, in this frame or later
  bool isYetToCome = false;               // it is only shown, and the server's totals will follow it
};

}  // namespace game

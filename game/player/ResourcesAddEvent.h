// Something that the player gains: what, how it is shown, and what the server is told.
#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct ResourcesAddEvent {
  std::vector<ItemConf> itemList;
  bool isAddData = true;  // adds it to the counts; else it is only shown
  bool isAnim = true;     // icons fly to the bars, from an object or a point of the screen
  engine::Ref<engine::Object> startObject;
  engine::Vec2 startPos{0};               // 0,0: none
  bool isSync = true;                     // the icons are seen side by side at once
  bool isAddTmpStashData = false;         // it lands in the temporary store, whose counts are kept there
  std::function<void()> webSendCallBack;  // sends the request that grants it; called last
};

}  // namespace game

/*
 * Remembers one item in the local data, together with the time until which it counts. The time is
 * checked at each reading, so an expired item is simply no item and needs no clearing. Each write
 * also sets the task module to work on a NewProduct task.
 */
#include "game/tasks/BegunWork.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"

namespace game {
namespace {

constexpr auto kBegun = "BegunWork";
constexpr int kDay = 24 * 60 * 60;  // in seconds: who has left it so long wants it no more

struct Begun {
  int item = 0;
  int until = 0;  // in Unix seconds
  FIELDS(item, until)
};

void Keep(const Begun& begun) {
  GameManager::LocalDataModule().Write(kBegun, begun);
  GameManager::TaskModule().AsyncCreateTaskByType({TaskType::NewProduct});
}

// Goes down through the parts of the parts, so wool is found in a sweater by way of yarn. It ends
// only because no recipe leads back to itself.
bool GoesInto(int ingredient, int item) {
  return std::ranges::any_of(ItemInfo::MadeOf(item), [=](const ItemConf& part) {
    return part.id == ingredient || GoesInto(ingredient, part.id);
  });
}

}  // namespace

int BegunWork::Item() {
  const auto begun = GameManager::LocalDataModule().Read<Begun>(kBegun);
  return begun.until > DateUtil::NewDate() ? begun.item : 0;
}

void BegunWork::Remember(int item) {
  // An item isn't found among its own parts, so remembering the same one again starts its day
  // anew.
  if (!GoesInto(item, Item())) Keep({item, DateUtil::NewDate() + kDay});
}

void BegunWork::Forget(int item) {
  if (Item() == item) Keep({});
}

}  // namespace game

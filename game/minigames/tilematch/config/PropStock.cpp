/*
 * Changes the counts of props in the current player's saved data and reports the changes to the
 * server. A change first goes through Keep, which stores it, saves the file and has the screen
 * refreshed; then CollectModule is told.
 */
#include "game/minigames/tilematch/config/PropStock.h"

#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/events/MatchEvents.h"
#include "game/shell/GameManager.h"

namespace game::AnimalMatch {
namespace {

struct Kind {
  int item;  // and the server's key
  int PropsItemInfo::*count;
};
// Indexed by the value of Prop, so the order must be that of the enum: Balloon is 1 and finds
// balloonNum.
constexpr Kind kKinds[] = {{CollectModule::hourItemGlassNum, &PropsItemInfo::hourGlassNum},
                           {CollectModule::balloonItemNum, &PropsItemInfo::balloonNum},
                           {CollectModule::loudSpeakerItemNum, &PropsItemInfo::loudSpeakerNum},
                           {CollectModule::roboticArmItemNum, &PropsItemInfo::roboticArmNum}};

int& Kept(Prop prop) { return Run::Get<SaveSystem>().Instance().allPropsItem.*kKinds[int(prop)].count; }

void Keep(Prop prop, int count) {
  Kept(prop) = count;
  Run::Get<SaveSystem>().SaveUserData();
  EventForUI::SendMessage(EventUIType::RefreshPropsNum);
}

}  // namespace

int PropStock::ItemOf(Prop prop) { return kKinds[int(prop)].item; }
int PropStock::CountOf(Prop prop) { return Kept(prop); }

// Needs a count of at least 1, as the subtraction has no lower limit.
void PropStock::Spend(Prop prop) {
  Keep(prop, CountOf(prop) - 1);
  CollectModule::SendMatchIntDataAdd(ItemOf(prop), -1);
}

void PropStock::AddBought(Prop prop) {
  Keep(prop, CountOf(prop) + 1);
  GameManager::CollectModule().SendBuyPropItem(MatchValues::MatchDataType(ItemOf(prop)));
}

void PropStock::GiveUpTo(Prop prop, int count) {
  // With 2 kept and a count of 3 the player gets 3; with 5 kept nothing is saved or sent.
  if (CountOf(prop) >= count) return;
  Keep(prop, count);
  CollectModule::SendMatchIntDataSet(ItemOf(prop), count);
}

}  // namespace game::AnimalMatch

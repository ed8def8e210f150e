/*
 * Keeps the server's values for the match game as pairs of text in matchData, and carries them
 * into the local save. SendGetMatchData asks for them, OnGetMatchDataResp takes in the reply, and
 * InitMatchSeverData copies them to the save. Changes go out singly or together; those sent singly
 * leave matchData as it is, while increments through SendMatchDataChange are counted there at
 * once.
 */
#include "game/minigames/tilematch/MatchValues.h"

#include "engine/core/EventBus.h"
#include "engine/core/Numbers.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/RechargeStoreModule.h"

namespace game {
namespace {

constexpr GameModuleId kGame = GameModuleId::Match;

void Send(PlayDataAction action, int dataType, int64_t value) {
  PlayValues::SendChangeData(kGame, action, std::to_string(dataType), std::to_string(value));
}

}  // namespace

const ItemConfData* MatchValues::PropConf(int item) { return ItemInfo::GetItemConfById(item); }

void MatchValues::SendGetMatchData() {
  std::vector<std::string> keys;
  for (const int key :
       {Currentlevel, StarNum, balloonItemNum, hourItemGlassNum, roboticArmItemNum, loudSpeakerItemNum})
    keys.push_back(std::to_string(key));
  PlayValues::SendGetGameplayData(kGame, keys);
}

void MatchValues::OnGetMatchDataResp(const ws::PlayDataFindResp& reply) {
  SaveMatchSeverData(PlayValues::PairsOf(reply));
  matchChestList = PlayValues::ChestsOf(reply);
  matchStartTime = Low32(reply.seasonstarttime());
  matchEndTime = Low32(reply.seasonendtime());
  // Published last, so that whoever listens finds the new values, chests and season times in
  // place.
  Publish(MatchUI::RefreshActivityMatchDialog{});
}

void MatchValues::SaveMatchSeverData(const PlayPairs& values) { PlayValues::MergeInto(matchData, values); }

void MatchValues::ReportVictory(int stars) {
  // Both travel in one message, and both are counted in matchData before the reply.
  SendMatchDataChange({{Currentlevel, PlayDataAction::Incr, 1}, {StarNum, PlayDataAction::Incr, stars}});
}

void MatchValues::InitMatchSeverData() {
  auto& saves = Run::Get<AnimalMatch::SaveSystem>();
  AnimalMatch::UserData& user = saves.Instance();
  // Ties each key to its field in the save. A new value has to be listed here and in
  // SendGetMatchData, or it is not asked for or not copied.
  const std::pair<int, int*> fields[] = {{Currentlevel, &user.currentlevel},
                                         {StarNum, &user.starNum},
                                         {balloonItemNum, &user.allPropsItem.balloonNum},
                                         {hourItemGlassNum, &user.allPropsItem.hourGlassNum},
                                         {roboticArmItemNum, &user.allPropsItem.roboticArmNum},
                                         {loudSpeakerItemNum, &user.allPropsItem.loudSpeakerNum}};
  for (const auto& [key, field] : fields) {
    const std::string* value = PlayValues::Find(matchData, std::to_string(key));
    if (!value) continue;
    // Empty text counts as 0. A missing key, or text that is no number, leaves the field of the
    // save as it was.
    if (const std::optional<int> number = ParseNumber<int>(value->empty() ? "0" : *value)) *field = *number;
  }
  // Levels start at 1, so a 0 from the server, or empty text, becomes 1.
  user.currentlevel = std::max(user.currentlevel, 1);
  saves.SaveUserData();
}

void MatchValues::SendMatchIntDataAdd(int dataType, int value) {
  Send(PlayDataAction::Incr, dataType, value);
}
void MatchValues::SendMatchIntDataSet(int dataType, int value) { Send(PlayDataAction::Set, dataType, value); }
void MatchValues::SendMatchIntDataDel(int dataType, int value) { Send(PlayDataAction::Del, dataType, value); }
void MatchValues::SendMatchLongDataSet(int dataType, int64_t value) {
  Send(PlayDataAction::Set, dataType, value);
}

// With 3 stars known, an increment of 2 stores "5" at once. Set and Del are sent without touching
// matchData. All changes leave together after the loop, in the order given.
void MatchValues::SendMatchDataChange(const std::vector<MatchDataChangeModel>& changes) {
  std::vector<DataAction> actions;
  for (const MatchDataChangeModel& change : changes) {
    const std::string key = std::to_string(change.dataType);
    actions.push_back({change.action, key, std::to_string(change.value)});
    // The next level is offered before the server has answered.
    if (change.action == PlayDataAction::Incr)
      SaveMatchSeverData(
          {{key, std::to_string(PlayValues::GetGameDataByKeyAndData(matchData, key) + change.value)}});
  }
  PlayValues::SendChangeData(kGame, actions);
}

void MatchValues::SendGetMatchChestReward(int chestId) {
  PlayValues::SendGetGameplayChestReward(kGame, chestId);
  // The list of chests is replaced in OnGetMatchDataResp, so the values are asked for again to
  // bring it up to date after the claim.
  SendGetMatchData();
}

void MatchValues::SendBuyPropItem(MatchDataType prop) {
  // The prop is counted in these values too, or the next start of the game would take it away again.
  const std::string key = std::to_string(prop);
  const int owned = PlayValues::GetGameDataByKeyAndData(matchData, key);
  // Counted before the exchange is answered: 2 owned become 3 here. The save itself isn't written.
  SaveMatchSeverData({{key, std::to_string(owned + 1)}});
  RechargeStoreModule::SendExchange({{prop, 1}});
}

void MatchValues::RollBackMatchItemNumData(const std::vector<ItemConf>& props) {
  PlayPairs counts;
  // These are full counts and not differences: a prop given with 2 ends at 2, whatever was counted
  // before. InitMatchSeverData then brings them into the save.
  for (const ItemConf& prop : props) counts.emplace_back(std::to_string(prop.id), std::to_string(prop.num));
  SaveMatchSeverData(counts);
  InitMatchSeverData();
}

bool MatchValues::CheckMatchOpen() const {
  const int now = DateUtil::NewDate();
  // The start belongs to the season and the end doesn't; when both are equal, it isn't open at
  // all.
  return now >= matchStartTime && now < matchEndTime;
}

std::vector<ChestInfo> MatchValues::GetSortedMatchChestList() const {
  return PlayValues::NextOf(matchChestList);
}

}  // namespace game

/*
 * Chooses what people say over their heads and publishes it for their bubbles. GetNpcTipMessage
 * has three sources: default people get hints on tasks, idle buildings or their own character;
 * others at work or harvest get a line about the product; for the rest the server is asked, and
 * its reply comes through AcceptRequestForNpcTips. Texts are found by keys put together from
 * parts, and an empty key or phrase means there is nothing to say, so the next source is tried or
 * nothing is published.
 */
#include "game/npc/talk/NpcTips.h"

#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"

namespace game {
namespace {

constexpr int kCoolingTime = 300;  // seconds before a type of tasks is spoken of again
constexpr int kLimitLevel = 20;    // who has later buildings needs no hints

// Both ends count: Draw(1, 5) can give 5, because the upper end of Range is left out and one is
// added here.
int Draw(int from, int to) { return Run::Get<Random>().Range(from, to + 1); }
bool IsForBeginners(int unitId) { return BuildingInfo::GetBuildLevelById(unitId) <= kLimitLevel; }
std::string CharacterLine() { return fmt::format("npc_character_{}", char('a' + Draw(0, 3))); }

std::string GetTaskTip(const TaskCondition& condition) {
  using enum TaskType;
  switch (TaskType(condition.condtype())) {
    case ForFactoryBuilding:
    case ForTenementBuilding:
    case ForCommunityBuilding:
      return "npc_task_build";
    case ForBuildingFinish:
      return "npc_task_acom_build";
    case ForProductFinish:
      return "npc_task_acom_product_" + BuildingInfo::GetBuildNameById(condition.unitid());
    case ForPlaneFinish:
      return "npc_task_acom_tradingpost";
    case ForTrainFinish:
      return "npc_task_acom_harbor";
    case ForTrainReward:
      return "npc_task_reward_harbor";
    // No words for this type. GetDefaultNpcTipMessage skips empty keys.
    default:
      return "";
  }
}

// Half of the time about a building that has nothing to do.
std::string GetInteractionTip() {
  // 0 stands both for the half of the cases that don't ask and for no idle building; either way a
  // line of character follows.
  const Uid idle = Draw(0, 1) == 1 ? GameManager::BuildTimeManager().GetFreeStateProductBuild() : 0;
  if (idle == 0) return CharacterLine();
  const int unitId = Run::Get<BuildDataManager>().UniqueIdToUnitId(idle);
  return IsForBeginners(unitId) ? "npc_task_produce_" + BuildingInfo::GetBuildNameById(unitId) : "";
}

// Hints have types of their own for what people speak of.
TaskType SubjectOf(const TaskCondition& hint) {
  using enum TaskType;
  // Translates only the three hint types that differ; others already are what GetTaskTip knows.
  switch (TypeOf(hint)) {
    case NewBuild:
      return ForFactoryBuilding;
    case NewBuildComplete:
      return ForBuildingFinish;
    case NewProductComplete:
      return ForProductFinish;
    default:
      return TypeOf(hint);
  }
}

// What the player has to do of that type: a task that they have accepted, or a hint.
std::optional<TaskCondition> ToDo(TaskType type) {
  const TaskModule& tasks = GameManager::TaskModule();
  // Accepted tasks go before hints of the same type.
  for (const auto& [id, task] : tasks.TypeAcceptedTask)
    if (TypeOf(ConditionOf(task)) == type) return ConditionOf(task);
  // A copy on purpose: type and unit are rewritten below, and the module's own hint must stay as
  // it is.
  for (TaskCondition hint : tasks.TaskConditionInfos) {
    if (SubjectOf(hint) != type) continue;
    // GetTaskTip switches on this number and has no case for the hints' own types.
    hint.set_condtype(int(type));
    if (type == TaskType::ForProductFinish)  // the hint names the product
      hint.set_unitid(Run::Get<BuildDataManager>().UniqueIdToUnitId(hint.uniqueunitid()));
    return hint;
  }
  return {};
}

}  // namespace

std::string NpcTips::CheckTaskTipIsGet() {
  using enum TaskType;
  // Types in one group share a cooling time, kept under the first of them: a remark on a tenement
  // also silences factories and community buildings.
  std::vector<std::vector<TaskType>> subjects{{ForCommunityBuilding, ForTenementBuilding, ForFactoryBuilding},
                                              {ForBuildingFinish},
                                              {ForProductFinish},
                                              {ForPlaneFinish},
                                              {ForTrainFinish},
                                              {ForTrainReward}};
  // Otherwise the first group with something to do would win each time its cooling time is over.
  std::ranges::shuffle(subjects, Run::Get<Random>());
  for (const std::vector<TaskType>& subject : subjects) {
    // A reference, so that the new time below is stored. A group not spoken of yet starts at 0 and
    // isn't cooling.
    int& spokenAt = taskTipTime_[int(subject.front())];
    for (const TaskType type : subject) {
      const std::optional<TaskCondition> toDo = ToDo(type);
      // Spoken of at 1000, a group is still silent at 1300 and free again at 1301. The time is
      // checked inside the loop because a type before may just have set it.
      if (DateUtil::NewDate() - spokenAt <= kCoolingTime || !toDo) continue;
      spokenAt = DateUtil::NewDate();
      // For a building above level 20 the time has been set but nothing is said, and the search
      // goes on with the other groups.
      if (IsForBeginners(toDo->unitid())) return GetTaskTip(*toDo);
    }
  }
  return "";
}

Phrase NpcTips::GetDefaultNpcTipMessage(const std::string& npcId) {
  // Exactly one character from "1" to "4"; the length is checked because "12" would also lie
  // between them as a string.
  if (npcId.size() != 1 || npcId < "1" || npcId > "4") return {};
  // The id is appended to the key below: "npc_character_b" for person "3" is looked up as
  // "npc_character_b3".
  const std::string taskTip = CheckTaskTipIsGet();
  // What there is to do comes first, as it is spoken of only now and then. Not everybody has words for
  // everything: a chicken knows nothing of harbors.
  for (const std::string& key : {taskTip, GetInteractionTip(), CharacterLine()})
    if (!key.empty() && LanguageHelper::TextIsExist(key + npcId)) return LanguageHelper::Text(key + npcId);
  return {};
}

Phrase NpcTips::GetNpcInteractiveProductAndHarvestTip(int unitId, NpcActionStateType type) {
  const bool isHarvest = type == NpcActionStateType::Harvest;
  // Empty for any other state, which makes GetNpcTipMessage turn to the server.
  if (!isHarvest && type != NpcActionStateType::Productive) return {};
  return LanguageHelper::Format(
      fmt::format("npc_state_{}_chat{}", isHarvest ? "harvest" : "productive", Draw(1, 5)),
      NpcDevelopmentInfo::GetTargetName(unitId));
}

Phrase NpcTips::GetNpcInteractiveAngryLabel() {
  return LanguageHelper::Text(fmt::format("npc_bubble_angry{}", Draw(1, 5)));
}

NpcPose NpcTips::GetNpcInteractiveOnClickAction() {
  // The range drawn has to match the array: three poses, indexes 0 to 2. Change both together.
  return std::array{NpcPose::Wave, NpcPose::Scratch, NpcPose::Festivities}[size_t(Draw(0, 2))];
}

void NpcTips::GetNpcTipMessage(const std::string& npcId, int avatarId, NpcActionStateType type, int unitId) {
  // Default people are answered from local texts alone, and when there is no text they stay
  // silent; no request is sent for them.
  if (NpcModule::CheckNpcIsDefault(avatarId)) {
    if (Phrase tip = GetDefaultNpcTipMessage(npcId); !tip.empty())
      Publish(PushDefaultNpcTipMessages{npcId, tip});
  } else if (Phrase tip = GetNpcInteractiveProductAndHarvestTip(unitId, type); !tip.empty()) {
    PushNpcTipMessages(avatarId, tip, NpcTipKind::NpcTipCommon);
  } else {
    ws::GetNpcTipsReq request({.language = LanguageManager::CurrentLang()});
    request.mutable_lastevent()->set_npcid(avatarId);
    WebsocketClient::SendEvent("rpc.npc.tips", request);
  }
}

void NpcTips::AcceptRequestForNpcTips(const ws::GetNpcTipsResp& reply) {
  LogInfo("申请到Npc提示");
  PushNpcTipMessages(reply.npcid(), reply.tips(), NpcTipKind::NpcTipCommon);
}

void NpcTips::PushNpcTipMessages(int avatarId, Phrase tips, NpcTipKind type) {
  // An invitation carries no text, so only remarks are dropped for being empty. `game::` is needed
  // because this method's name hides the event's.
  if (type == NpcTipKind::NpcTipChat || !tips.empty())
    Publish(game::PushNpcTipMessages{avatarId, tips, type});
}

}  // namespace game

/*
 * Keeps the state of the player's workers (level, skills, present target) and answers what they
 * can do next and how they speed up production. Init builds npcs_ from the config, and the
 * server's messages fill in the player's state through Apply. The player's own steps send a
 * request and change npcs_ at once, without waiting for the reply; the next message that Apply
 * accepts replaces those values. Most questions are answered from npcs_ and NpcConf together, so
 * the levels in npcs_ must be up to date before red points are counted or events published.
 */
#include "game/npc/NpcDevelopmentModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/map/UserResourceManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/Payload.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// Upper limit for the rate that GetNpcBuff and HelpOf work with, whatever the config says.
constexpr int kMaxRate = 99;

// Serves both the present and the next value of a skill. Rate and PowerCount go by the worker's
// level, the other skills by their own level, so the caller passes both. A level without a power
// stage gives 0.
int ValueAt(int npcId, SkillType skill, int npcLevel, int skillLevel) {
  const NpcConf conf;
  if (skill == SkillType::Rate) return conf.GetRate(npcId, npcLevel);
  if (skill != SkillType::PowerCount) return conf.GetSkillPercent(npcId, skill, skillLevel);
  const LevelStage* stage = conf.GetNpcPowerLevelConfig(npcLevel);
  return stage ? stage->capacity : 0;
}

}  // namespace

void NpcDevelopmentModule::Init() {
  const NpcConf conf;
  npcs_.clear();
  targetToNpc_.clear();
  // Makes the next push count as the first one again, which OnGetNpcInfo treats differently.
  hasServersData_ = false;
  for (const NpcDetail& detail : conf.GetNpcAllInfo().npcInfo.npcDetail) {
    const std::string name = NpcDevelopmentInfo::GetNpcNameById(detail.id);
    const LevelConfig* first = conf.GetNpcLevelConfig(detail.id, 1);
    NpcInfoAllData npc{detail.id, name, name, NpcType(detail.npcType), first ? first->unlockLevel : 0};
    // Each skill the config knows gets an entry at level 0. Apply only updates entries that exist,
    // so a skill left out here would not appear later.
    for (const WorkerRules::Skill& skill : detail.detail.skillInfos)
      npc.skillInfos.push_back(MakeSkillInfo(SkillType(skill.skillType), 0));
    npcs_.push_back(std::move(npc));
    // The level in each pair is dropped, so this map tells who is meant for a target, not who
    // works there now. If two workers share a target, the later one in the config stands.
    for (const auto& [level, target] : conf.GetNpcBuffIdsAndLeveByIdAndLevel(detail.id))
      targetToNpc_[target] = detail.id;
  }
  subscriptions_ += Subscribe<ws::PushNpcInfo>([this](const auto& push) { OnGetNpcInfo(push); });
  subscriptions_ += Subscribe<ws::NPCChestResp>([this](const auto&) { GetNpcRedPointNum(); });
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const auto&) { GetNpcRedPointNum(); });
}

// --- Who there is ---

const NpcInfoAllData* NpcDevelopmentModule::GetNpcInfoData(int npcId) const {
  return FindRow(npcs_, &NpcInfoAllData::id, npcId);
}

// The cast is sound because this method isn't const and npcs_ belongs to the same object; it saves
// a second lookup. The pointer, like those of the const lookups, holds until Init rebuilds npcs_.
NpcInfoAllData* NpcDevelopmentModule::Edit(int npcId) {
  return const_cast<NpcInfoAllData*>(GetNpcInfoData(npcId));
}

std::vector<const NpcInfoAllData*> NpcDevelopmentModule::GetNpcInfoDatasByJobId(NpcType job) const {
  std::vector<const NpcInfoAllData*> found;
  for (const NpcInfoAllData& npc : npcs_)
    if (npc.jobId == job) found.push_back(&npc);
  return found;
}

std::vector<const NpcInfoAllData*> NpcDevelopmentModule::GetNpcBuffDataList() const {
  enum PriorityType { CanLevelUp = 998, CanUnlock = 999 };
  // Highest priority first, with equal ones in the order of npcs_. Those who can be hired (999)
  // lead, then those who can rise (998), then the hired by level, then the others by unlock level:
  // a worker of level 5 gets 5, and unhired ones that unlock at 12 and 30 get -12 and -30.
  std::multimap<int, const NpcInfoAllData*, std::greater<>> byPriority;
  for (const NpcInfoAllData& npc : npcs_) {
    const bool isHired = npc.currentLevel > 0;
    if (CheckNpcLevelup(npc.id))
      byPriority.emplace(isHired ? CanLevelUp : CanUnlock, &npc);
    else
      byPriority.emplace(isHired ? npc.currentLevel : -npc.unlockLevel, &npc);
  }
  std::vector<const NpcInfoAllData*> list;
  for (const auto& [priority, npc] : byPriority) list.push_back(npc);
  return list;
}

int NpcDevelopmentModule::GetNpcLevel(int npcId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(npcId);
  return npc ? npc->currentLevel : 0;
}

NpcType NpcDevelopmentModule::GetNpcType(int npcId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(npcId);
  return npc ? npc->jobId : NpcType::Normal;
}

bool NpcDevelopmentModule::PowerIsOpen() const {
  return std::ranges::any_of(npcs_, [](const NpcInfoAllData& npc) { return npc.currentLevel > 0; });
}

int NpcDevelopmentModule::CountNpcs(int job, int level) const {
  // At level 0 this counts the unhired too; ask for 1 or more to count only those at work.
  return int(std::ranges::count_if(
      npcs_, [&](const NpcInfoAllData& npc) { return int(npc.jobId) == job && npc.currentLevel >= level; }));
}

// --- The next level ---

bool NpcDevelopmentModule::CheckNpcUnlock(int npcId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(npcId);
  return npc && GameManager::PlayerData().Level() >= npc->unlockLevel;
}

const UpgradeCost* NpcDevelopmentModule::GetNpcNextLevelPiece(int npcId) const {
  // An unhired worker is at level 0, so this is then the price of hiring. Callers take null to
  // mean that there is no further level.
  return NpcConf().GetUpgradeCost(npcId, GetNpcLevel(npcId) + 1);
}

bool NpcDevelopmentModule::CheckNpcLevelUpByItem(int npcId) const {
  const UpgradeCost* next = GetNpcNextLevelPiece(npcId);
  return next && GameManager::PlayerData().CheckItemsIsEnough(next->costs);
}

int NpcDevelopmentModule::MissingBuilding(int npcId) const {
  // Gives the first required building of which none is finished. The answer 0 covers both nothing
  // missing and no next level.
  if (const UpgradeCost* next = GetNpcNextLevelPiece(npcId)) {
    for (const int unitId : next->reqBuildings)
      if (GameManager::UserResourceManager().GetBuildCompleteBuildNum(unitId, BuildState::BuildComplete) == 0)
        return unitId;
  }
  return 0;
}

int NpcDevelopmentModule::WhoNeeds(int unitId) const {
  for (const NpcInfoAllData& npc : npcs_)
    if (npc.currentLevel > 0 && MissingBuilding(npc.id) == unitId) return npc.id;
  return 0;
}

bool NpcDevelopmentModule::CheckNpcLevelup(int npcId) const {
  // The check of the items also fails when there is no next level, so a 0 from MissingBuilding can
  // only mean here that the buildings stand.
  return CheckNpcUnlock(npcId) && CheckNpcLevelUpByItem(npcId) && MissingBuilding(npcId) == 0;
}

int NpcDevelopmentModule::CardsForNext() const {
  // The first unhired worker whose unlock level is reached and whose price includes cards decides;
  // later ones aren't looked at.
  for (const NpcInfoAllData& npc : npcs_)
    if (npc.currentLevel == 0 && CheckNpcUnlock(npc.id))
      if (const ItemConf* cards = FindRow(GetNpcNextLevelPiece(npc.id)->costs, &ItemConf::id, kNpcCardKey))
        return cards->num;
  return 0;
}

int NpcDevelopmentModule::GetRedPointNum() const {
  return int(
      std::ranges::count_if(npcs_, [this](const NpcInfoAllData& npc) { return CheckNpcLevelup(npc.id); }));
}

void NpcDevelopmentModule::GetNpcRedPointNum() const {
  // Returns nothing: it counts anew and announces the task only when someone can be hired or
  // raised. Whatever changes levels should call it after the change, not before.
  if (GetRedPointNum() > 0) Publish(PushUpdateTask{{TaskType::NpcUnlock}});
}

// --- Skills ---

int NpcDevelopmentModule::GetSkillLevel(int npcId, SkillType skill) const {
  if (const NpcInfoAllData* npc = GetNpcInfoData(npcId))
    for (const ws::SkillInfo& own : npc->skillInfos)
      if (TypeOf(own) == skill) return own.skilllevel();
  // Also the answer for an unknown worker or a skill that the worker doesn't have, so 0 doesn't
  // prove that the skill can be learned.
  return 0;
}

int NpcDevelopmentModule::SkillPercent(int npcId, SkillType skill) const {
  return NpcConf().GetSkillPercent(npcId, skill, GetSkillLevel(npcId, skill));
}

int NpcDevelopmentModule::GetNpcSkillBuildId(int npcId) const {
  const LevelStageSkill* stage =
      NpcConf().GetSkillStage(npcId, SkillType::ReduceTime, GetSkillLevel(npcId, SkillType::ReduceTime));
  return stage ? stage->targetUnitId : 0;
}

int NpcDevelopmentModule::GetSkillValue(const NpcInfoAllData& npc, const ws::SkillInfo& skill) {
  return ValueAt(npc.id, TypeOf(skill), npc.currentLevel, skill.skilllevel());
}

int NpcDevelopmentModule::GetNpcNextSkillDesc(const NpcInfoAllData& npc, const ws::SkillInfo& skill) {
  // Raises both levels, and ValueAt uses the one that counts. For a worker at level 4 with a skill
  // at 2, Rate is read at level 5 and a percentage at skill level 3.
  return ValueAt(npc.id, TypeOf(skill), npc.currentLevel + 1, skill.skilllevel() + 1);
}

// --- Work ---

int NpcDevelopmentModule::UnitIdToNpcId(int targetId) const { return ValueOr(targetToNpc_, targetId); }

NpcBuffData NpcDevelopmentModule::GetNpcBuff(int targetId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(UnitIdToNpcId(targetId));
  // targetToNpc_ only names the candidate; without this comparison a worker busy elsewhere would
  // speed up this target as well.
  if (!npc || npc->targetId != targetId) return {};
  return {float(std::min(NpcConf().GetRate(npc->id, npc->currentLevel), kMaxRate)),
          float(GetProductReduceTime(npc->id))};
}

NpcHelp NpcDevelopmentModule::HelpOf(int npcId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(npcId);
  if (!npc) return {};
  const int target = NpcDevelopmentInfo::GetTargetId(*npc);
  // A crop is a target by itself but grows on plowland, so plowland is what the player must own.
  // For other targets it is the building itself.
  const bool isCrop = TypeOfItem(target) == ItemType::Product;
  if (GameManager::UserResourceManager().GetOwnBuildNum(isCrop ? kPlowland : target) == 0) return {};
  const std::vector<int> products = isCrop ? std::vector{target} : BuildingInfo::GetProductIdList(target);
  // The first product the player has unlocked serves as the example; with none there is nothing to
  // show.
  const auto known = std::ranges::find_if(products, [](int item) { return LevelInfo::IsUnLock(item); });
  if (known == products.end()) return {};
  const Pace pace = GameManager::BuffModule().GetPace();
  // An unhired worker is shown with the rate of level 1, so the player sees what hiring would
  // bring.
  const int rate = std::min(NpcConf().GetRate(npcId, std::max(npc->currentLevel, 1)), kMaxRate);
  return {*known, pace.Without(target).ProductTime(*known), pace.ProductTime(*known) * 100 / (100 + rate)};
}

bool NpcDevelopmentModule::CheckBuffObject(int itemId) const {
  // A product stands for the unit that NpcConf names for it, as workers are looked up by target.
  const int targetId = TypeOfItem(itemId) == ItemType::Product ? NpcConf::GetUnitIdByItemId(itemId) : itemId;
  const NpcInfoAllData* npc = GetNpcInfoData(UnitIdToNpcId(targetId));
  return npc && npc->currentLevel > 0 && npc->targetId == targetId;
}

bool NpcDevelopmentModule::CheckNpcToggleTarget(int npcId, int targetId) const {
  const NpcInfoAllData* npc = GetNpcInfoData(npcId);
  // The target must be among those that Apply noted for the worker's level. A worker whose present
  // target counts as a factory can't be moved at all.
  return npc && std::ranges::count(npc->buffTargetIds, targetId) > 0 &&
         !GameManager::BuildTimeManager().IsFactoryByItemId(npc->targetId);
}

int NpcDevelopmentModule::IfGetGlobalBuff() {
  const ProduceBuff& buff = GameManager::ConfigModule().newConfigTable.activityConfigData->GetBuffData();
  for (const std::string& text : buff.preGuideIds) {
    int guideId = 0;
    // Entries that don't start with a number are passed over and don't hold the boost back. A
    // listed guide that is still undone does, and the result is 0.
    const bool isNumber = std::from_chars(text.data(), text.data() + text.size(), guideId).ec == std::errc();
    if (isNumber && GameManager::GuideModule().IsGuideUnDo(guideId)) return 0;
  }
  return ProduceBuffPercent(buff, GameManager::PlayerData().Level(), DateUtil::NewDate());
}

void NpcDevelopmentModule::AddBoosts(Boosts& boosts) const {
  // Added to what is there already, while each worker's entry below is set under its target.
  // Workers who are unhired or have no target add nothing.
  boosts.everything += IfGetGlobalBuff();
  for (const NpcInfoAllData& npc : npcs_) {
    if (npc.currentLevel == 0 || npc.targetId == 0) continue;
    const NpcBuffData buff = GetNpcBuff(npc.targetId);
    boosts.workers[npc.targetId] = {npc.id, buff.buffReduceTimeEff, int(buff.rate),
                                    GameManager::NpcStaminaModule().GetNpcStaminaStartTime(npc.targetId)};
  }
}

// --- What the player does ---

void NpcDevelopmentModule::LevelUp(int npcId, const std::vector<ItemConf>& missing) {
  NpcInfoAllData* npc = Edit(npcId);
  // Fetched before the level is raised, since it depends on the present level. At level 3 the
  // price is that of level 4, the request asks for 4, and only then does the worker become 4.
  // Whether the player meets the conditions isn't checked here; CheckNpcLevelup tells.
  const UpgradeCost* next = GetNpcNextLevelPiece(npcId);
  if (!npc || !next) return;
  MissingResources::PayWhatIsThere(next->costs);
  ws::NpcLevelUpReq request({.npcid = npcId, .level = npc->currentLevel + 1});
  WriteItems(missing, *request.mutable_exchangeitem());
  WebsocketClient::SendEvent("npc.level.up.v2", request);

  ++npc->currentLevel;
  const ws::Npc* figure = GameManager::NPCModule().GetNpcConfig(npcId);
  // Without a figure the level still rises; only the new figure, the tip and the animation are
  // left out.
  if (!figure) return;
  // Reaching level 1 is the hiring, the one time that a figure has to be created.
  if (npc->currentLevel == 1) {
    GameManager::NPCModule().CreateNpcPrefab(*figure, true);
    EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("npc_goes_to_work", NpcDevelopmentInfo::GetNpcName(npcId)));
  }
  GameManager::NpcSkinModule().PlayUpAnim();
}

void NpcDevelopmentModule::UpNpcSkillLevel(int npcId, SkillType skill, const std::vector<ItemConf>& missing) {
  const SkillUpgrade* next = NpcConf().GetSkillUpgrade(skill, GetSkillLevel(npcId, skill) + 1);
  if (!next) return;
  if (const NpcInfoAllData* npc = Edit(npcId)) {
    // Has to be asked before the level is raised at the end, or no skill would count as the first.
    const bool isFirst =
        std::ranges::all_of(npc->skillInfos, [](const auto& own) { return own.skilllevel() == 0; });
    Celebration::Announce(
        {.text = isFirst ? LanguageHelper::Format("npc_first_skill", NpcDevelopmentInfo::GetNpcName(npcId),
                                                  NpcDevelopmentInfo::GetSkillName(*npc, skill))
                         : Phrase(),
         .picture = NpcDevelopmentInfo::GetSkillNpcIcon(npcId, MakeSkillInfo(skill, 1)),
         .size = Celebration::SizeOf(Celebration::Deed::Skill)});
  }
  MissingResources::PayWhatIsThere(next->costs);
  ws::NpcSkillLevelUpReq request({.npcid = npcId, .skillid = int(skill)});
  WriteItems(missing, *request.mutable_gemexchangeitem());
  WebsocketClient::SendEvent("npc.skill.level.up", request);
  // Raised without waiting for the reply; when the server sends this skill, Apply overwrites the
  // level.
  if (NpcInfoAllData* npc = Edit(npcId))
    for (ws::SkillInfo& own : npc->skillInfos)
      if (TypeOf(own) == skill) own.set_skilllevel(own.skilllevel() + 1);
}

void NpcDevelopmentModule::ChangeNpcTarget(int npcId, int targetId) {
  // Sends and sets the target as given. CheckNpcToggleTarget is the place to ask beforehand
  // whether the worker may go there.
  WebsocketClient::SendEvent("npc.change.target",
                             ws::ChangeNpcTargetReq({.npcid = npcId, .targetid = targetId}));
  if (NpcInfoAllData* npc = Edit(npcId)) npc->targetId = targetId;
}

void NpcDevelopmentModule::JumpNpcInfoPanel(int npcId, NpcInfoType type) const {
  std::vector<int> ids;
  // The dialog gets the workers in the same order as the list, those who can be hired or raised
  // first.
  for (const NpcInfoAllData* npc : GetNpcBuffDataList()) ids.push_back(npc->id);
  NpcInfoDialog::ShowDialog(npcId, std::move(ids), type);
}

// --- The server's word ---

void NpcDevelopmentModule::Apply(const ws::NpcInfo& info) {
  // A message that Underway doesn't call current is dropped whole, so what the player's own steps
  // have set stays.
  if (!Underway::IsCurrent()) return;
  NpcInfoAllData* npc = Edit(info.id());
  if (!npc) return LogError("NpcDevelopmentModule OnGetNpcInfo npcInfo.id {} is not exist", info.id());
  npc->currentLevel = info.level();
  npc->targetId = info.targetid();
  // The choice of targets depends on the level and is renewed here, not in LevelUp, so a raised
  // worker keeps the old choice until the server's message comes.
  npc->buffTargetIds = NpcConf().GetNpcBuffIdsByIdAndLevel(npc->id, info.level());
  for (ws::SkillInfo& own : npc->skillInfos) {
    // Matched by id, not by position. Skills that the message leaves out keep their level.
    const auto pushed = std::ranges::find(info.skillinfo(), own.skillid(), &ws::SkillInfo::skillid);
    if (pushed != info.skillinfo().end()) own = *pushed;
  }
  GameManager::NpcStaminaModule().UpdateNpcStaminaData(info);
}

void NpcDevelopmentModule::OnGetNpcInfo(const ws::PushNpcInfo& push) {
  // All workers are updated before the red points are counted, since the count goes through the
  // whole list.
  for (const ws::NpcInfo& info : push.npclist()) Apply(info);
  GetNpcRedPointNum();
  NpcModule& people = GameManager::NPCModule();
  // The first push after Init only releases the lock held for this module; later ones go on to the
  // figures and the dialog.
  if (!std::exchange(hasServersData_, true))
    return people.UnlockSynchronousLocks(NpcModule::Lock::NpcDevelopmentModule);
  // A hiring may have been refused, or its request lost.
  people.Reconnect();
  Publish(RefreshNpcInfoDialogEvent{});
}

void NpcDevelopmentModule::PushNpcLevelUpResp(const ws::Resp& resp) {
  const auto reply = ReadPayload<ws::NpcLevelUpResp>(resp);
  // A reply without a worker changes nothing here and is only passed on. Otherwise Apply comes
  // first, so that whoever hears the events below reads the new values.
  if (reply.has_npcinfo()) {
    Apply(reply.npcinfo());
    GameManager::NpcSkinModule().AcceptToUpdateNpcFashionData(reply.npcinfo());
    GetNpcRedPointNum();
    Publish(PushUpdataNpcInfoPanel{reply.npcinfo().id()});
    Publish(RefreshNpcInfoDialogEvent{});
  }
  Publish(reply);
}

}  // namespace game

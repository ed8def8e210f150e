/*
 * Keeps the clothes that the player owns, those that each worker wears, and those tried on in
 * front of a window. Trying on changes only `triedOn_` and the figure on `stage_`. Saving and
 * buying send requests, and `owned_` and `worn_` change when the server's messages arrive, through
 * Own and Wear. A successful purchase sends a save request in turn, so bought clothes are put on
 * by that second reply.
 */
#include "game/npc/NpcSkinModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/scene/World.h"
#include "game/art/Catalogue.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/skin/NpcInfoShowCtrl.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/Payload.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// Of two of one type the later counts; unknown ones don't.
template <class Ids>
Outfit OutfitOf(const Ids& fashionIds) {
  Outfit outfit;
  // The outfit has one place for each type, and IdsOf turns it back into the plain list that
  // requests and the figure take.
  for (const int id : fashionIds)
    if (const NpcFashionsData* fashion = NpcSkinModule::GetNpcFashionsData(id)) outfit[fashion->typeId] = id;
  return outfit;
}

void TellRefusal(std::string_view error) {
  LogError("{}", error);
  Toast("npc_skin_refused");
}

}  // namespace

std::vector<int> IdsOf(const Outfit& outfit) {
  std::vector<int> ids;
  for (const auto& [type, id] : outfit) ids.push_back(id);
  return ids;
}

void NpcSkinModule::Destroy() {
  // Only hidden: `stage_` is kept, and ShowCtrl uses it again.
  if (stage_) stage_->SetActive(false);
}

// --- What there is ---

const NpcFashionsData* NpcSkinModule::GetNpcFashionsData(int fashionId) {
  return NpcConf().GetFashion(fashionId);
}

std::vector<const NpcFashionsData*> NpcSkinModule::GetNpcFashionsDataList(int npcId,
                                                                          NpcFashionType type) const {
  std::vector<const NpcFashionsData*> list;
  for (const NpcFashionsData& fashion : NpcConf().GetNpcAllInfo().npcFashion.fashionList)
    if (fashion.npcId == npcId && fashion.typeId == type) list.push_back(&fashion);
  // From the greatest down: owned ones, then by urgency, rarity and id. Among those not owned, a
  // limited one on sale (1) precedes an unlimited one (0) of higher rarity, and a limited one off
  // sale (-1) comes last. Limited means that both times are set.
  std::ranges::sort(list, std::greater(), [this](const NpcFashionsData* fashion) {
    const bool isLimited = fashion->startTime != 0 && fashion->endTime != 0;
    const int urgency = !isLimited ? 0 : IsOnSale(*fashion, DateUtil::NewDate()) ? 1 : -1;
    return std::tuple(CheckNpcFashionUnlock(fashion->id), urgency, fashion->rarity, fashion->id);
  });
  return list;
}

std::vector<int> NpcSkinModule::GetLockNpcFashionList(int npcId) {
  const std::string& text = Run::Get<GameManager>().ClientExCfg("npcLockSkinList");
  std::map<int, std::vector<int>> presets;
  if (const std::string error = text.empty() ? "" : FromJson(text, presets, "npcLockSkinList");
      !error.empty())
    LogError("{}", error);
  // A worker without presets gets an empty list, and so does everybody when the setting is empty.
  return presets[npcId];
}

std::string NpcSkinModule::GetNpcFashionSprite(int fashionId) {
  const NpcFashionsData* fashion = GetNpcFashionsData(fashionId);
  // Unknown clothes, or clothes without a model, show the picture of wheat.
  return fashion && HasModel(fashion->path) ? fashion->path : ItemArt::GetItemSprite(kWheat);
}

// --- The player's ---

Outfit NpcSkinModule::GetNpcFashionData(int npcId) const {
  // An empty outfit counts as none. Then a hired worker has no clothes to list, while one who
  // isn't hired yet appears in the presets.
  if (const auto worn = worn_.find(npcId); worn != worn_.end() && !worn->second.empty()) return worn->second;
  return GameManager::NpcDevelopmentModule().CheckNpcInit(npcId) ? Outfit()
                                                                 : OutfitOf(GetLockNpcFashionList(npcId));
}

bool NpcSkinModule::CheckNpcFashionIsBuy(int fashionId) const {
  const NpcFashionsData* fashion = GetNpcFashionsData(fashionId);
  return fashion && !CheckNpcFashionUnlock(fashionId) && IsOnSale(*fashion, DateUtil::NewDate());
}

void NpcSkinModule::SendNpcFashionDataReq(int npcId, const std::vector<int>& fashionIds) {
  // `worn_` stays as it is until AcceptNpcSkinSaveResp.
  ws::NpcSkinSaveReq request({.npcid = npcId});
  request.mutable_skinlist()->Add(fashionIds.begin(), fashionIds.end());
  WebsocketClient::SendEvent("npc.skin.save", request);
}

void NpcSkinModule::SendBuyNpcFashionDataReq(int npcId, const std::vector<int>& fashionIds) const {
  ws::NpcBuySkinReq request({.npcid = npcId});
  // Owned pieces that are being tried on go along with the purchase, because the list in the reply
  // is then saved as the outfit. With 11 owned and 12 not, both tried on, buying 12 sends 11 and
  // 12.
  for (const int id : IdsOf(triedOn_))
    if (CheckNpcFashionUnlock(id)) request.add_skinlist(id);
  request.mutable_skinlist()->Add(fashionIds.begin(), fashionIds.end());
  WebsocketClient::SendEvent("npc.skin.buy", request);
}

// --- The figure that windows show ---

NpcInfoShowCtrl& NpcSkinModule::ShowCtrl() {
  if (!stage_) {
    // A stage that the world already has is preferred, so that no second one is made.
    const NpcInfoShowCtrl* loaded = Run::Get<World>().FindByType<NpcInfoShowCtrl>(true);
    stage_ = loaded ? loaded->object : NpcInfoShowCtrl::Create();
  }
  return *stage_->Get<NpcInfoShowCtrl>();
}

void NpcSkinModule::ShowNpcModel(bool isOn) {
  // Hiding never creates a stage just to switch it off.
  if (isOn || stage_) ShowCtrl().object->SetActive(isOn);
}

void NpcSkinModule::InitNpcModelShow(int npcId) {
  shownNpcId_ = npcId;
  // A copy, so what is tried on leaves `worn_` alone and is forgotten at the next call.
  triedOn_ = GetNpcFashionData(npcId);
  ShowCtrl().InitNpcModelShow(npcId, IdsOf(triedOn_));
}

void NpcSkinModule::UpdateShowNpcModelFashion(int npcId, int fashionId) {
  const NpcFashionsData* fashion = GetNpcFashionsData(fashionId);
  // Only the worker on the stage can try something on.
  if (!fashion || npcId != shownNpcId_) return;
  triedOn_[fashion->typeId] = fashionId;
  ShowCtrl().UpdateNpcModel(IdsOf(triedOn_));
}

void NpcSkinModule::RemoveShowNpcModelFashion(int npcId, int fashionId) {
  const NpcFashionsData* fashion = GetNpcFashionsData(fashionId);
  // Goes by type: whatever piece of that type is tried on comes off. The figure is redrawn only if
  // there was one.
  if (fashion && npcId == shownNpcId_ && triedOn_.erase(fashion->typeId))
    ShowCtrl().UpdateNpcModel(IdsOf(triedOn_));
}

void NpcSkinModule::PlayUpAnim() {
  if (stage_) ShowCtrl().PlayLevelUpState();
}

// --- The server's word ---

void NpcSkinModule::Wear(int npcId, Outfit outfit) {
  // Stored before the event, so that listeners already read the new outfit.
  worn_[npcId] = std::move(outfit);
  Publish(NpcFashionDataRefreshEvent{npcId});
}

// Adds only: clothes once owned stay in `owned_`, repeats change nothing, and ids that the
// configuration doesn't know are left out.
template <class Ids>
void NpcSkinModule::Own(const Ids& fashionIds) {
  for (const int id : fashionIds)
    if (GetNpcFashionsData(id)) owned_.insert(id);
}

void NpcSkinModule::AcceptToUpdateNpcFashionData(const ws::NpcInfo& info) {
  // Owned comes before worn, because Wear wakes listeners who may ask what is unlocked. A message
  // without worn clothes undresses nobody.
  Own(info.unlockskininfo());
  if (!info.skininfo().empty()) Wear(info.id(), OutfitOf(info.skininfo()));
}

void NpcSkinModule::PushPushNpcResInfo(const ws::Resp& resp) {
  const auto push = ReadPayload<ws::PushNpcInfo>(resp);
  for (const ws::NpcInfo& info : push.npclist()) AcceptToUpdateNpcFashionData(info);
  // Passed on last, so that whoever listens for the push finds the clothes up to date.
  Publish(push);
}

void NpcSkinModule::PushAcceptNpcLevelUpResp(const ws::Resp& resp) {
  // Only the clothes are taken from this reply.
  AcceptToUpdateNpcFashionData(ReadPayload<ws::NpcInfo>(resp));
}

void NpcSkinModule::AcceptNpcSkinSaveResp(const ws::Resp& resp) {
  // A refusal ends here, with `worn_` unchanged and the figure still in what was tried on.
  if (resp.pushdata().errcode() != 0) return TellRefusal("npc换装保存失败");
  const auto reply = ReadPayload<ws::NpcSkinSaveResp>(resp);
  Wear(reply.npcid(), OutfitOf(reply.skinlist()));
  Publish(RefreshNpcInfoDialogEvent{});
}

void NpcSkinModule::AcceptNpcBuySkinResp(const ws::Resp& resp) {
  if (resp.pushdata().errcode() != 0) return TellRefusal("npc换装购买失败");
  const auto reply = ReadPayload<ws::NpcBuySkinResp>(resp);
  Toast("npc_skin_buy_success");
  Own(reply.skinlist());
  // By now the clothes are owned; they are worn once this request is answered.
  SendNpcFashionDataReq(reply.npcid(), {reply.skinlist().begin(), reply.skinlist().end()});
}

}  // namespace game
